// Makes the matrix of a crosstab: one row for each combination of its row columns, one column for each text
// that its column expression gives, and the sums of the source rows in the cells.
//
// The matrix is a table like any other: filter, sort, find, marks and saving know nothing of where it came
// from. A store keeps the design, as its file states it, beside the matrix that it shows:
//
//   Crosstab matrix = cross(*design, source_rows, evaluate);  // after each retrieval
//   definition = matrix.definition;
//   rows = std::move(matrix.rows);                            // then filtered and sorted as usual
//   definition = crosstab_definition(*design, matrix.keys);   // again when the design has changed
//
// Before the first retrieval there are no keys: titles and fixed headings remain.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "runtime/datawindow/definition.h"
#include "runtime/datawindow/rows/row_set.h"

struct Crosstab {
  std::vector<QString> keys;  // what the column expression gave, ascending
  std::shared_ptr<const Definition> definition;
  std::unique_ptr<RowSet> rows;
};

// One pass over the rows in view. `design` is complete; `evaluate` gives an expression's value in a source
// row.
Crosstab cross(const Definition& design, const RowSet& source,
               const std::function<Value(const Expression&, int row)>& evaluate);

// The design with its repeated objects written out for each key, those behind them moved to the right, and
// the cells and row totals as columns. It is complete and sorts by the row columns.
std::shared_ptr<const Definition> crosstab_definition(const Definition& design,
                                                      const std::vector<QString>& keys);
