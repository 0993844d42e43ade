// Makes the matrix of a crosstab, such as accounts by months: a row for each account, a column for each
// month, and the sums of the source rows in the cells.
//
// The matrix is an ordinary table, so filters, sorting, searching, selecting and saving need no special code.
// A store keeps the design (the definition as its file states it) beside the matrix that it shows:
//
//   Crosstab matrix = cross(*design, source_rows, evaluate);  // after each retrieval
//   definition = matrix.definition;
//   rows = std::move(matrix.rows);                            // then filtered and sorted as usual
//   definition = crosstab_definition(*design, matrix.keys);   // again when the design has changed
//
// Before the first retrieval the months aren't known, so their columns are missing.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "runtime/datawindow/definition.h"
#include "runtime/datawindow/rows/row_set.h"

struct Crosstab {
  std::vector<QString> keys;  // the values that have columns of their own, such as months; ascending
  std::shared_ptr<const Definition> definition;
  std::unique_ptr<RowSet> rows;
};

// Sums the source rows that are in view. `design` must be complete; `evaluate` returns an expression's value
// in a source row.
Crosstab cross(const Definition& design, const RowSet& source,
               const std::function<Value(const Expression&, int row)>& evaluate);

// Returns the definition of a crosstab's matrix. It repeats the cells and their titles for each key, such as
// a month, and moves the objects at their right. Cells and row totals are ordinary columns in it. It is
// complete, and sorts by `crosstab_rows`.
std::shared_ptr<const Definition> crosstab_definition(const Definition& design,
                                                      const std::vector<QString>& keys);
