// The computed fields that make a crosstab: its cells, `sum(cantidad for crosstab)`, repeated for every key,
// and the totals of a row, `crosstabsum(1)`, behind them.
#pragma once

#include <vector>

#include "runtime/datawindow/definition.h"

namespace crosstab {

bool is_cell(const DrawingObject& object);
bool is_total(const DrawingObject& object);
std::vector<const DrawingObject*> cells(const Definition& design);
std::vector<const DrawingObject*> totals(const Definition& design);

// What a cell sums, or the constant that names the cell a total adds up.
const Expression& operand(const DrawingObject& field);

}  // namespace crosstab
