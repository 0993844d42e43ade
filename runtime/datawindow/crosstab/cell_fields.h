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

// Returns the expression that a cell sums, such as `cantidad`. For a row's total, `crosstabsum(1)`, returns
// the constant 1: the total adds up the sums of the first cell.
const Expression& operand(const DrawingObject& field);

}  // namespace crosstab
