// Finds the rows that hold a value by hashing one column. It lives as long as rows keep their numbers:
// through appended rows and changed values.
#pragma once

#include <cstdint>
#include <vector>

#include "runtime/datawindow/rows/cells.h"

class CellIndex {
 public:
  CellIndex(const Cells& cells, const std::vector<Slot>& view);

  // The first row from `from` on that holds the cell; 0 when there is none.
  int find(Cells::Cell sought, int from) const;
  void add(int row);     // after its cell was filled
  void remove(int row);  // before its cell changes

 private:
  using Row = std::uint32_t;
  struct Chain {
    Row first = 0, last = 0;
  };
  struct Links {
    Row previous = 0, next = 0;
  };

  Cells::Cell cell(Row row) const { return cells_[view_[row - 1]]; }
  void spread(std::size_t chains);  // over that many, a power of two
  std::size_t bucket(Cells::Cell cell) const { return cells_.hash(cell) & (chains_.size() - 1); }

  const Cells& cells_;
  const std::vector<Slot>& view_;
  std::vector<Chain> chains_;  // rows of equal hash, ascending
  std::vector<Links> links_;   // by row
};
