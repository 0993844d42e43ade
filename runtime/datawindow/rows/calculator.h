// Evaluates expressions over the rows of a DataWindow, and caches the sums in them until a value, the order
// or the filter changes.
//
// A sum counts only the rows that the filter shows. A balance counts all rows in the definition's own order,
// whatever the user has filtered or sorted, so a row always shows the same balance.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "runtime/datawindow/rows/row_set.h"

class Calculator {
 public:
  Calculator(const std::shared_ptr<const Definition>& definition, const RowSet& rows);
  ~Calculator();

  std::vector<Value> arguments;
  int current_row = 0;

  Value evaluate(const Expression& expression, int row) const;
  Value computed(int object, int row) const;
  // One row as expressions see it, valid until the next call.
  const RowContext& context(int row, int page, int page_count) const;
  // Returns the first row of each block of a group, in order. A block ends where the group's column changes.
  const std::vector<int>& blocks(int group) const { return blocks(in_view_, group); }
  bool is_of_one_block() const {
    return definition_->has_balances && !definition_->groups[0].isEmpty() && blocks(all_, 1).size() == 1;
  }

  void value_changed(int column) { changes_[std::size_t(column)] = ++clock_; }
  void rows_changed() { rows_change_ = ++clock_; }

 private:
  class Row;
  using Clock = std::uint64_t;
  // The columns that a cached result depends on, and when it was last valid.
  struct Kept {
    std::vector<int> columns;
    Clock time = 0;
  };
  struct Total : Kept {
    // The sums computed so far: one for all rows, or one for each block, or a running sum for each row.
    std::vector<Value> sums;
    std::optional<int> closed_group;
  };
  struct Places : Kept {
    std::vector<int> list;
  };
  // The rows that are summed, in order. Each has a place among them, from 1.
  struct Sequence {
    const std::vector<Slot>& (RowSet::*rows)() const;
    std::array<Places, 2> blocks;  // the places where the blocks of each group begin
    Places places;                 // the place of each row, by its slot
  };
  struct Block {
    std::size_t index;
    int first, last;
  };

  bool is_current(Kept& kept) const;
  const std::vector<Slot>& rows_of(const Sequence& sequence) const { return (rows_.*sequence.rows)(); }
  int place_of(Sequence& sequence, const Row& row) const;
  const std::vector<int>& blocks(Sequence& sequence, int group) const;
  bool changes(const Reference& key, Slot above, Slot below, Row& at) const;
  Block block_of(Sequence& sequence, int group, int place) const;
  std::optional<int> group_closed_by(const Aggregate& aggregate) const;
  Total& kept_total(const Aggregate& aggregate, Sequence& sequence, int group) const;
  Value total(const Aggregate& aggregate, const Row& row) const;
  Value sum(const Sequence& sequence, const Expression& expression, int from, int to) const;
  void extend_running(Sequence& sequence, Total& total, const Expression& operand, int group, int to) const;

  const std::shared_ptr<const Definition>& definition_;
  const RowSet& rows_;
  Clock clock_ = 1, rows_change_ = 1;
  std::vector<Clock> changes_;                     // when each column last changed
  mutable std::unordered_map<int, Total> totals_;  // by the aggregate's id
  mutable Sequence in_view_{&RowSet::view, {}, {}}, all_{&RowSet::own, {}, {}};
  // evaluate() and computed() use `asked_`, because the caller of context() may still be drawing `shown_`.
  std::unique_ptr<Row> shown_, asked_;
};
