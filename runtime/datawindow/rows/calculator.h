// Evaluates expressions over the rows of a DataWindow and keeps the sums that they ask for until a value, the
// order or the filter changes.
#pragma once

#include <array>
#include <memory>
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
  // The first rows of a group's blocks, in order.
  const std::vector<int>& blocks(int group) const;

  void value_changed(int column) { changes_[std::size_t(column)] = ++clock_; }
  void rows_changed() { rows_change_ = ++clock_; }

 private:
  class Row;
  using Clock = std::uint64_t;
  // Something computed once, and what it was computed from.
  struct Kept {
    std::vector<int> columns;
    Clock time = 0;
  };
  struct Total : Kept {
    std::vector<Value> sums;  // of all rows, of each block, or up to each row: as far as they were asked for
  };
  struct Blocks : Kept {
    std::vector<int> rows;
  };

  bool is_current(Kept& kept) const;
  bool changes(const Reference& key, int row, Row& at) const;
  Value total(const Aggregate& aggregate, int row) const;
  Value sum(const Expression& expression, int from, int to) const;
  void extend_running(Total& total, const Expression& operand, int group, int row) const;

  const std::shared_ptr<const Definition>& definition_;
  const RowSet& rows_;
  Clock clock_ = 1, rows_change_ = 1;
  std::vector<Clock> changes_;                     // by column
  mutable std::unordered_map<int, Total> totals_;  // by the aggregate's id
  mutable std::array<Blocks, 2> blocks_;
  std::unique_ptr<Row> shown_, asked_;  // the row being drawn, and the one that the program asks about
};
