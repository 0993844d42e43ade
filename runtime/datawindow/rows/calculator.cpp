// Rows as expressions see them, and the sums over many rows.
#include "runtime/datawindow/rows/calculator.h"

#include <algorithm>

// One row in view. It remembers its computed fields, since many build on the same ones.
class Calculator::Row final : public RowContext {
 public:
  explicit Row(const Calculator& calculator) : calculator_(calculator) {}

  void move_to(int row, int page = 1, int page_count = 1) {
    row_ = row;
    page_ = page;
    page_count_ = page_count;
    ++visit_;
  }

  // A report without rows in view has its headings all the same: they show what a row that the filter holds
  // back says, or what a new row would hold.
  Value column(int index) const override {
    if (exists()) return rows().value(row_, index);
    const Definition& definition = *calculator_.definition_;
    if (definition.kind != Definition::Kind::Report || row_count() > 0) return {};
    if (rows().held_back() == 0) return definition.columns[std::size_t(index)].initial_value();
    const Cells& cells = rows().column(index);
    return cells.value(cells[rows().living().front()]);
  }
  Value compute(int index) const override {
    computed_.resize(calculator_.definition_->objects.size());
    Computed& computed = computed_[std::size_t(index)];
    if (computed.visit != visit_) {
      const Value value = calculator_.definition_->objects[std::size_t(index)].expression.evaluate(*this);
      computed = {visit_, value};
    }
    return computed.value;
  }
  Value argument(int index) const override { return calculator_.arguments[std::size_t(index)]; }
  Value aggregate(const Aggregate& aggregate) const override { return calculator_.total(aggregate, row_); }
  int row() const override { return row_; }
  int row_count() const override { return rows().count(); }
  int current_row() const override { return calculator_.current_row; }
  bool is_row_new() const override { return exists() && is_new(rows().status(rows().slot(row_))); }
  bool is_selected() const override { return exists() && rows().is_selected(rows().slot(row_)); }
  int page() const override { return page_; }
  int page_count() const override { return page_count_; }

 private:
  struct Computed {
    unsigned visit = 0;
    Value value;
  };

  const RowSet& rows() const { return calculator_.rows_; }
  bool exists() const { return rows().has(row_); }

  const Calculator& calculator_;
  int row_ = 0, page_ = 1, page_count_ = 1;
  unsigned visit_ = 0;
  mutable std::vector<Computed> computed_;  // by object
};

Calculator::Calculator(const std::shared_ptr<const Definition>& definition, const RowSet& rows)
    : arguments(definition->arguments.size()),
      definition_(definition),
      rows_(rows),
      changes_(definition->columns.size()),
      shown_(std::make_unique<Row>(*this)),
      asked_(std::make_unique<Row>(*this)) {}

Calculator::~Calculator() = default;

Value Calculator::evaluate(const Expression& expression, int row) const {
  asked_->move_to(row);
  return expression.evaluate(*asked_);
}

Value Calculator::computed(int object, int row) const {
  asked_->move_to(row);
  return asked_->compute(object);
}

const RowContext& Calculator::context(int row, int page, int page_count) const {
  shown_->move_to(row, page, page_count);
  return *shown_;
}

bool Calculator::is_current(Kept& kept) const {
  if (kept.time == clock_) return true;
  const bool current = kept.time >= rows_change_ &&
                       std::all_of(kept.columns.begin(), kept.columns.end(),
                                   [&](int column) { return kept.time >= changes_[std::size_t(column)]; });
  kept.time = clock_;
  return current;
}

const std::vector<int>& Calculator::blocks(int group) const {
  Blocks& blocks = blocks_[std::size_t(group - 1)];
  if (is_current(blocks)) return blocks.rows;
  blocks.columns.clear();
  blocks.rows.clear();
  std::vector<Reference> keys;
  // A block of group 1 ends those of group 2 too.
  for (int outer = 0; outer < group; ++outer) {
    const auto key = definition_->resolve(definition_->groups[std::size_t(outer)]);
    if (!key) continue;
    keys.push_back(*key);
    if (key->kind == Reference::Kind::Column) blocks.columns.push_back(key->index);
    if (key->kind != Reference::Kind::Compute) continue;
    const auto behind = definition_->columns_behind(definition_->objects[std::size_t(key->index)].expression);
    blocks.columns.insert(blocks.columns.end(), behind.begin(), behind.end());
  }
  Row at(*this);
  const auto begins_block = [&](int row) {
    return row == 1 ||
           std::any_of(keys.begin(), keys.end(), [&](const Reference& key) { return changes(key, row, at); });
  };
  for (int row = 1; row <= rows_.count(); ++row)
    if (begins_block(row)) blocks.rows.push_back(row);
  return blocks.rows;
}

// Whether a value differs from the one in the row above.
bool Calculator::changes(const Reference& key, int row, Row& at) const {
  if (key.kind == Reference::Kind::Column)
    return !rows_.column(key.index).same(rows_.cell(row - 1, key.index), rows_.cell(row, key.index));
  if (key.kind != Reference::Kind::Compute) return false;
  at.move_to(row - 1);
  const Value above = at.compute(key.index);
  at.move_to(row);
  return !above.same_as(at.compute(key.index));
}

// Without any value a sum is 0, never null.
Value Calculator::total(const Aggregate& aggregate, int row) const {
  const int group = aggregate.range == Aggregate::Range::Group1   ? 1
                    : aggregate.range == Aggregate::Range::Group2 ? 2
                                                                  : 0;
  Total& total = totals_[aggregate.id];
  if (!is_current(total)) {
    total.sums.clear();
    total.columns = definition_->columns_behind(*aggregate.operand);
    if (group) {
      blocks(group);
      const std::vector<int>& keys = blocks_[std::size_t(group - 1)].columns;
      total.columns.insert(total.columns.end(), keys.begin(), keys.end());
    }
  }
  if (aggregate.function == Aggregate::Function::CumulativeSum) {
    if (!rows_.has(row)) return 0;
    extend_running(total, *aggregate.operand, group, row);
    return total.sums[std::size_t(row - 1)];
  }
  if (!group) {
    if (total.sums.empty()) total.sums = {sum(*aggregate.operand, 1, rows_.count())};
    return total.sums.front();
  }
  if (!rows_.has(row)) return 0;
  const std::vector<int>& starts = blocks(group);
  const auto next = std::upper_bound(starts.begin(), starts.end(), row);
  const auto block = std::size_t(next - starts.begin()) - 1;
  total.sums.resize(starts.size());
  if (total.sums[block].is_null())
    total.sums[block] =
        sum(*aggregate.operand, starts[block], next == starts.end() ? rows_.count() : *next - 1);
  return total.sums[block];
}

Value Calculator::sum(const Expression& expression, int from, int to) const {
  Decimal total = 0;
  Row at(*this);
  for (int row = from; row <= to; ++row) {
    at.move_to(row);
    if (const Value value = expression.evaluate(at); !value.is_null()) total = total + value.number();
  }
  return total;
}

void Calculator::extend_running(Total& total, const Expression& operand, int group, int row) const {
  static const std::vector<int> one_block = {1};
  const std::vector<int>& starts = group ? blocks(group) : one_block;
  Row at(*this);
  for (int next = int(total.sums.size()) + 1; next <= row; ++next) {
    at.move_to(next);
    const Value value = operand.evaluate(at);
    const bool restarts = std::binary_search(starts.begin(), starts.end(), next);
    const Decimal before = restarts ? 0 : total.sums.back().number();
    total.sums.push_back(value.is_null() ? before : before + value.number());
  }
}
