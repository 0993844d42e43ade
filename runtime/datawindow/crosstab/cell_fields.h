// Finds the computed fields that make a crosstab: its cells, `sum(cantidad for crosstab)`, which are repeated
// for every key (such as a month), and each row's totals, `crosstabsum(1)`.
#pragma once

#include <vector>

#include "runtime/datawindow/definition.h"

namespace crosstab {

bool is_cell(const DrawingObject& object);
bool is_total(const DrawingObject& object);
std::vector<const DrawingObject*> cells(const Definition& design);
std::vector<const DrawingObject*> totals(const Definition& design);

// Returns the argument of a field's aggregate. For the cell `sum(cantidad for crosstab)` this is `cantidad`,
// for a row's total `crosstabsum(1)` the number of the cell that it adds up.
const Expression& operand(const DrawingObject& field);

}  // namespace crosstab
