// Sorts rows by several columns: stable, nulls first, descending ones turned round.
#pragma once

#include <vector>

#include "runtime/datawindow/rows/cells.h"

struct SortColumn {
  const Cells& cells;
  std::vector<Cells::Cell> values;  // one for every row to sort, in their present order
  bool descending = false;
  bool by_number = false;  // texts: 99, 100, 100-A, A-1
};

// The places (from 0) at which the rows stand now, in their new order.
std::vector<std::uint32_t> sorted_places(const std::vector<SortColumn>& columns);
