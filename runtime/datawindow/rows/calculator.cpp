// Evaluates expressions for one row, and sums them over many.
#include "runtime/datawindow/rows/calculator.h"

#include <algorithm>

// One row, hidden or not. It caches its computed fields, because many are computed from the same others.
class Calculator::Row final : public RowContext {
 public:
  explicit Row(const Calculator& calculator) : calculator_(calculator) {}

  void move_to(int row, int page = 1, int page_count = 1) {
    move_to(rows().has(row) ? rows().slot(row) : no_slot, row);
    page_ = page;
    page_count_ = page_count;
  }
  void move_to(Slot slot, int row) {
    slot_ = slot;
    row_ = row;
    ++visit_;
  }
  bool exists() const { return slot_ != no_slot; }
  Slot slot() const { return slot_; }

  // A report shows its headings even if no row is in view. The headings then take their values from a hidden
  // row or, if there is none, from the initial values of a new one.
  Value column(int index) const override {
    const Cells& cells = rows().column(index);
    if (exists()) return cells.value(cells[slot_]);
    const Definition& definition = *calculator_.definition_;
    if (definition.kind != Definition::Kind::Report || row_count() > 0) return {};
    if (rows().held_back() == 0) return definition.columns[std::size_t(index)].initial_value();
    return cells.value(cells[rows().shown_and_hidden().front()]);
  }
  Value original(int column) const override {
    return exists() ? rows().column(column).value(rows().original(slot_, column)) : Value();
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
  Value aggregate(const Aggregate& aggregate) const override { return calculator_.total(aggregate, *this); }
  int row() const override { return row_; }
  int row_count() const override { return rows().count(); }
  int current_row() const override { return calculator_.current_row; }
  bool is_row_new() const override { return exists() && is_new(rows().status(slot_)); }
  bool is_selected() const override { return exists() && rows().is_selected(slot_); }
  bool continues_block(int group) const override {
    return exists() && !std::ranges::binary_search(calculator_.blocks(group), row_);
  }
  int page() const override { return page_; }
  int page_count() const override { return page_count_; }

 private:
  struct Computed {
    unsigned visit = 0;
    Value value;
  };
  static constexpr Slot no_slot = ~Slot(0);

  const RowSet& rows() const { return calculator_.rows_; }

  const Calculator& calculator_;
  Slot slot_ = no_slot;
  int row_ = 0, page_ = 1, page_count_ = 1;
  unsigned visit_ = 0;
  mutable std::vector<Computed> computed_;  // by the index of the computed field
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

const std::vector<int>& Calculator::blocks(Sequence& sequence, int group) const {
  Places& blocks = sequence.blocks[std::size_t(group - 1)];
  if (is_current(blocks)) return blocks.list;
  blocks.columns.clear();
  blocks.list.clear();
  std::vector<Reference> keys;
  // A new block of group 1 also begins a new one of group 2.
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
  const std::vector<Slot>& rows = rows_of(sequence);
  for (std::size_t i = 0; i < rows.size(); ++i)
    if (i == 0 || std::any_of(keys.begin(), keys.end(),
                              [&](const Reference& key) { return changes(key, rows[i - 1], rows[i], at); }))
      blocks.list.push_back(int(i) + 1);
  return blocks.list;
}

// Whether a value differs from the one in the row above.
bool Calculator::changes(const Reference& key, Slot above, Slot below, Row& at) const {
  if (key.kind == Reference::Kind::Column) {
    const Cells& cells = rows_.column(key.index);
    return !cells.same(cells[above], cells[below]);
  }
  if (key.kind != Reference::Kind::Compute) return false;
  at.move_to(above, 0);
  const Value former = at.compute(key.index);
  at.move_to(below, 0);
  return !former.same_as(at.compute(key.index));
}

// Returns the row's place among the summed rows, from 1; 0 if it isn't one of them.
int Calculator::place_of(Sequence& sequence, const Row& row) const {
  if (!row.exists()) return 0;
  const std::vector<Slot>& rows = rows_of(sequence);
  // Usually no row is hidden or moved. Then the row's number is also its place among the summed rows.
  if (row.row() >= 1 && row.row() <= int(rows.size()) && rows[std::size_t(row.row()) - 1] == row.slot())
    return row.row();
  if (!is_current(sequence.places)) {
    sequence.places.list.assign(rows_.slot_count(), 0);
    for (std::size_t i = 0; i < rows.size(); ++i) sequence.places.list[rows[i]] = int(i) + 1;
  }
  return sequence.places.list[row.slot()];
}

// Returns the block of a group that contains the row at `place`. Group 0 means all rows, as a single block.
Calculator::Block Calculator::block_of(Sequence& sequence, int group, int place) const {
  const int count = int(rows_of(sequence).size());
  if (group == 0) return {0, 1, count};
  const std::vector<int>& starts = blocks(sequence, group);
  const auto next = std::ranges::upper_bound(starts, place);
  return {std::size_t(next - starts.begin()) - 1, *(next - 1), next == starts.end() ? count : *next - 1};
}

// Returns where a running sum is printed: below the lines of group 1 or 2, below all lines (0), or beside
// each line (nothing). Below a group, it shows the sum up to the last line, even if that line is hidden.
std::optional<int> Calculator::group_closed_by(const Aggregate& aggregate) const {
  for (const DrawingObject& object : definition_->objects)
    for (const auto& other : object.expression.aggregates())
      if (other->id == aggregate.id) {
        if (object.band == Band::Group2Trailer) return 2;
        if (object.band == Band::Group1Trailer) return 1;
        if (object.band == Band::Summary) return 0;
      }
  return std::nullopt;
}

Calculator::Total& Calculator::kept_total(const Aggregate& aggregate, Sequence& sequence, int group) const {
  const auto [found, is_new] = totals_.try_emplace(aggregate.id);
  Total& total = found->second;
  if (is_new && aggregate.function == Aggregate::Function::CumulativeSum)
    total.closed_group = group_closed_by(aggregate);
  if (is_current(total)) return total;
  total.sums.clear();
  total.columns = definition_->columns_behind(*aggregate.operand);
  if (group) {
    blocks(sequence, group);
    const std::vector<int>& keys = sequence.blocks[std::size_t(group - 1)].columns;
    total.columns.insert(total.columns.end(), keys.begin(), keys.end());
  }
  return total;
}

// If there are no values, a sum is 0, not null.
Value Calculator::total(const Aggregate& aggregate, const Row& row) const {
  const int group = aggregate.range == Aggregate::Range::Group1   ? 1
                    : aggregate.range == Aggregate::Range::Group2 ? 2
                                                                  : 0;
  const bool runs_on = aggregate.function == Aggregate::Function::CumulativeSum;
  Sequence& sequence = runs_on || definition_->has_balances ? all_ : in_view_;
  Total& total = kept_total(aggregate, sequence, group);

  int place = group || runs_on ? place_of(sequence, row) : 1;
  if (total.closed_group && (place > 0 || *total.closed_group == 0))
    place = block_of(sequence, *total.closed_group, place).last;
  if (place == 0) return 0;
  if (runs_on) {
    extend_running(sequence, total, *aggregate.operand, group, place);
    return total.sums[std::size_t(place) - 1];
  }
  const Block block = block_of(sequence, group, place);
  if (total.sums.size() <= block.index) total.sums.resize(block.index + 1);
  Value& result = total.sums[block.index];
  if (result.is_null()) result = sum(sequence, *aggregate.operand, block.first, block.last);
  return result;
}

Value Calculator::sum(const Sequence& sequence, const Expression& expression, int from, int to) const {
  Decimal total = 0;
  Row at(*this);
  const std::vector<Slot>& rows = rows_of(sequence);
  for (int place = from; place <= to; ++place) {
    at.move_to(rows[std::size_t(place) - 1], place);
    if (const Value value = expression.evaluate(at); !value.is_null()) total = total + value.number();
  }
  return total;
}

void Calculator::extend_running(Sequence& sequence, Total& total, const Expression& operand, int group,
                                int to) const {
  static const std::vector<int> one_block = {1};
  const std::vector<int>& starts = group ? blocks(sequence, group) : one_block;
  const std::vector<Slot>& rows = rows_of(sequence);
  Row at(*this);
  for (int next = int(total.sums.size()) + 1; next <= to; ++next) {
    at.move_to(rows[std::size_t(next) - 1], next);
    const Value value = operand.evaluate(at);
    const bool restarts = std::binary_search(starts.begin(), starts.end(), next);
    const Decimal before = restarts ? 0 : total.sums.back().number();
    total.sums.push_back(value.is_null() ? before : before + value.number());
  }
}
