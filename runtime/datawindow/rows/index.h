// A hash index of one column, which finds the rows that hold a value. It stays valid when rows are appended
// or values change, but not when rows get other numbers.
#pragma once

#include <cstdint>
#include <vector>

#include "runtime/datawindow/rows/cells.h"

class CellIndex {
 public:
  CellIndex(const Cells& cells, const std::vector<Slot>& view);

  // The first row from `from` on that holds the cell; 0 when there is none.
  int find(Cells::Cell sought, int from) const;
  void add(int row);     // call this after the row's cell was filled
  void remove(int row);  // call this before the row's cell changes

 private:
  using Row = std::uint32_t;
  struct Chain {
    Row first = 0, last = 0;
  };
  struct Links {
    Row previous = 0, next = 0;
  };

  Cells::Cell cell(Row row) const { return cells_[view_[row - 1]]; }
  // Builds the index anew with this number of hash chains, which must be a power of two.
  void spread(std::size_t chains);
  std::size_t bucket(Cells::Cell cell) const { return cells_.hash(cell) & (chains_.size() - 1); }

  const Cells& cells_;
  const std::vector<Slot>& view_;
  std::vector<Chain> chains_;  // rows of equal hash, ascending
  std::vector<Links> links_;   // for each row, the previous and next one with the same hash
};
