// Sorts rows by several columns. Equal rows keep their order. Nulls come first, in descending columns last.
#pragma once

#include <vector>

#include "runtime/datawindow/rows/cells.h"

struct SortColumn {
  const Cells& cells;
  std::vector<Cells::Cell> values;  // one for every row to sort, in their present order
  bool descending = false;
  bool by_number = false;  // texts by the number that they begin with: 99, 100, 100-A, A-1
};

// Returns the present indexes of the rows (from 0) in their new order.
std::vector<std::uint32_t> sorted_places(const std::vector<SortColumn>& columns);
