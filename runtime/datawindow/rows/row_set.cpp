// Changes the rows' order, flags and original values. The cells never move.
#include "runtime/datawindow/rows/row_set.h"

#include <algorithm>

namespace {

// Three lists of slots describe the rows: `view_` holds the numbered ones, `all_` is filled only
// while a filter hides some, `own_` only while the user's sorting replaces the definition's.
// Adding and removing rows updates those that are filled, while filtering and sorting move whole
// lists between them. Statuses, original values and selection are kept by slot and survive any
// reordering. The search indexes go by row number, so a change that renumbers rows ends in
// renumbered(), which drops them.
constexpr int few_rows = 32;  // so few rows are searched more quickly without an index

}  // namespace

RowSet::RowSet(const std::vector<Definition::Column>& columns) : searches_(columns.size()) {
  // Indexes keep references to these elements, so `columns_` must not grow or shrink later.
  for (const Definition::Column& column : columns) columns_.emplace_back(column.type);
}

RowSet::Cell RowSet::original(Slot slot, int column) const {
  const auto found = originals_.find(place(slot, column));
  return found == originals_.end() ? this->column(column)[slot] : found->second;
}

int RowSet::row_of(Slot slot, int likely) const {
  if (has(likely) && this->slot(likely) == slot) return likely;
  const auto found = std::find(view_.begin(), view_.end(), slot);
  return found == view_.end() ? 0 : int(found - view_.begin()) + 1;
}

void RowSet::set_original(Slot slot, int column, const Value& stored) {
  // Replaces an original that set() has noted, whereas set() itself never overwrites one.
  originals_.insert_or_assign(place(slot, column), this->column(column).cell(stored));
}

void RowSet::add_stored(const RowSet& read, int row) {
  // Goes through a Value because a text cell is only a position in its own column's store. Each
  // column must get its cell before add() takes the next slot.
  for (int column = 0; column < column_count(); ++column)
    this->column(column).append(this->column(column).cell(read.value(row, column)));
  add(0, RowStatus::Stored);
}

void RowSet::show_stored(Slot slot, const RowSet& read, int row) {
  for (int column = 0; column < column_count(); ++column) {
    Cells& cells = this->column(column);
    const Value stored = read.value(row, column);
    if (originals_.contains(place(slot, column)) || stored.same_as(cells.value(cells[slot]))) continue;
    cells.put(slot, cells.cell(stored));
    // Only the slot is known here, not the row number that the index would need for an update, so
    // the column's index is dropped.
    searches_[std::size_t(column)] = {};
  }
}

bool RowSet::is_new_conflict(Slot slot, int column, const Value& stored) {
  const Cells& cells = this->column(column);
  return told_.emplace(column, cells.value(cells[slot]).text(), stored.text()).second;
}

bool RowSet::set(int row, int column, const Value& value) {
  Cells& cells = this->column(column);
  const Slot slot = this->slot(row);
  const RowStatus status = this->status(slot);
  if (status == RowStatus::New) set_status(slot, RowStatus::NewModified);

  // Compares after conversion: with two decimal places, 5.001 entered over 5.00 is no change.
  const Cell cell = cells.cell(value), former = cells[slot];
  if (cells.same(cell, former)) return false;
  if (status == RowStatus::Stored || status == RowStatus::StoredModified) {
    // Keeps the first original: after 5 is changed to 6 and then to 7, it is still 5.
    originals_.try_emplace(place(slot, column), former);
    set_status(slot, RowStatus::StoredModified);
  }
  CellIndex* index = searches_[std::size_t(column)].index.get();
  // The index finds the row's chain by the hash of the cell that the column still holds, so this
  // must precede put().
  if (index) index->remove(row);
  cells.put(slot, cell);
  if (index) index->add(row);
  return true;
}

int RowSet::add(int before, RowStatus status) {
  const Slot slot = slots_++;
  if (status != RowStatus::Stored) set_status(slot, status);
  return put_in_view(slot, before);
}

int RowSet::put_in_view(Slot slot, int before) {
  const auto put_into = [&](std::vector<Slot>& order) {
    if (!order.empty())
      order.insert(has(before) ? std::ranges::find(order, this->slot(before)) : order.end(), slot);
  };
  // Both lists look up the slot of row `before` in `view_`, so they must be updated before `view_`
  // is. An empty list stays empty, as that means it doesn't differ.
  put_into(all_);
  put_into(own_);
  if (!has(before)) {
    view_.push_back(slot);
    // Appending changes no row's number, so the indexes can be extended instead of dropped.
    for (Search& search : searches_)
      if (search.index) search.index->add(count());
    return count();
  }
  view_.insert(view_.begin() + (before - 1), slot);
  renumbered();
  return before;
}

void RowSet::remove(const std::vector<int>& rows) {
  std::vector<bool> gone(slots_);
  // Goes backwards so that return_refused(), which reads `deleted_` from its end, inserts the
  // lowest number first. If rows 2 and 4 are removed, 4 is noted before 2; later 2 goes back to
  // its place, and then 4 is right again.
  for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
    const Slot slot = this->slot(*row);
    const RowStatus status = this->status(slot);
    if (status == RowStatus::Stored || status == RowStatus::StoredModified) deleted_.push_back({slot, *row});
    gone[slot] = true;
  }
  for (std::vector<Slot>* kept : {&view_, &all_, &own_})
    std::erase_if(*kept, [&](Slot slot) { return gone[slot]; });
  renumbered();
}

std::vector<Slot> RowSet::deleted() const {
  std::vector<Slot> gone;
  for (const Deleted& deleted : deleted_) gone.push_back(deleted.slot);
  std::ranges::sort(gone);
  return gone;
}

void RowSet::refuse(Slot slot) {
  for (Deleted& deleted : deleted_)
    if (deleted.slot == slot) deleted.refused = true;
}

// Returns all deleted rows, the last deleted one first: only then are the numbers right that they had when
// they were deleted. Then deletes those again that weren't refused.
int RowSet::return_refused() {
  const auto first = std::ranges::find(deleted_, true, &Deleted::refused);
  if (first == deleted_.end()) return 0;
  const Slot refused = first->slot;
  const std::vector<Deleted> deleted = std::exchange(deleted_, {});
  // The slots still have their cells, statuses and originals, so only their places in the order
  // are restored.
  for (auto row = deleted.rbegin(); row != deleted.rend(); ++row) put_in_view(row->slot, row->row);
  std::vector<int> others;
  for (const Deleted& row : deleted)
    if (!row.refused) others.push_back(row_of(row.slot, row.row));
  std::ranges::sort(others);
  // Notes the other rows in `deleted_` again, so deleted() still returns them.
  remove(others);
  return row_of(refused, 0);
}

void RowSet::clear() {
  for (Cells& cells : columns_) cells = Cells(cells.type());
  slots_ = 0;
  view_.clear();
  all_.clear();
  own_.clear();
  selected_.clear();
  pinned_.clear();
  section_starts_.clear();
  // Must come before clear_flags(), which would keep the status New for slots that are about to be
  // reused.
  statuses_.clear();
  clear_flags();
  renumbered();
}

void RowSet::set_status(Slot slot, RowStatus status) {
  if (slot >= statuses_.size()) statuses_.resize(slot + 1, RowStatus::Stored);
  statuses_[slot] = status;
  // Only a row with this status needs its originals; with any other, the cells themselves count as
  // the original values.
  if (status == RowStatus::StoredModified) return;
  for (int column = 0; !originals_.empty() && column < column_count(); ++column)
    originals_.erase(place(slot, column));
}

void RowSet::clear_flags() {
  // A new row that nobody has touched wasn't written: it stays new.
  std::ranges::replace_if(
      statuses_, [](RowStatus status) { return status != RowStatus::New; }, RowStatus::Stored);
  originals_.clear();
  told_.clear();
  deleted_.clear();
}

void RowSet::select(Slot slot, bool selected) {
  if (slot >= selected_.size()) selected_.resize(slots_);
  selected_[slot] = selected;
}

void RowSet::show_all() {
  if (all_.empty()) return;
  view_ = std::exchange(all_, {});
  renumbered();
}

std::vector<bool> RowSet::in_view() const {
  std::vector<bool> marked(slots_);
  for (Slot slot : view_) marked[slot] = true;
  return marked;
}

void RowSet::keep(std::vector<bool> marked) {
  // Pinned rows are marked first, so that they also keep the start of their section in view.
  for (Slot slot : pinned_) marked[slot] = true;
  if (!section_starts_.empty()) keep_section_starts(marked);
  show_all();
  std::vector<Slot> kept;
  std::copy_if(view_.begin(), view_.end(), std::back_inserter(kept), [&](Slot slot) { return marked[slot]; });
  if (kept.size() == view_.size()) return;
  all_ = std::exchange(view_, std::move(kept));
  renumbered();
}

void RowSet::keep_section_starts(std::vector<bool>& marked) const {
  std::vector<bool> opens(slots_);
  for (Slot slot : section_starts_) opens[slot] = true;
  bool is_followed = false;
  // Walks backwards to know at each start whether a row of its section stays. With the order S1,
  // a, b, S2, c and only b marked, S2 finds nothing behind it, but b carries over a to S1, which
  // gets marked.
  for (auto slot = own().rbegin(); slot != own().rend(); ++slot) {
    if (is_followed && opens[*slot]) marked[*slot] = true;
    is_followed = !opens[*slot] && (is_followed || marked[*slot]);
  }
}

void RowSet::arrange(std::vector<Slot> order) {
  own_.clear();
  view_ = std::move(order);
  renumbered();
}

void RowSet::arrange_for_user(std::vector<Slot> order) {
  // Only the first sorting saves the order; a second one would otherwise save the user's previous
  // choice as the definition's.
  if (own_.empty()) own_ = std::move(view_);
  view_ = std::move(order);
  renumbered();
}

void RowSet::return_to_own_order() {
  if (!own_.empty()) arrange(std::exchange(own_, {}));
}

int RowSet::find(int column, const Value& value, int from) const {
  const Cells& cells = this->column(column);
  const Cell sought = cells.probe(value);
  // Converting the value to the column's type may change it: 5.001 becomes 5.00, a text becomes 0. Then no
  // row holds the value.
  if (sought == Cells::null || cells.value(sought) != value) return 0;
  from = std::max(from, 1);
  Search& search = searches_[std::size_t(column)];
  // With 33 rows, the first search only sets `repeated` and goes row by row; the second builds the
  // index. With 32 or fewer, `repeated` isn't even set.
  if (!search.index && count() > few_rows && std::exchange(search.repeated, true))
    search.index = std::make_unique<CellIndex>(cells, view_);
  if (search.index) return search.index->find(sought, from);
  for (int row = from; row <= count(); ++row)
    if (cells.same(cell(row, column), sought)) return row;
  return 0;
}

// The rows have other numbers now, so the indexes are no longer valid.
void RowSet::renumbered() {
  // Also resets `repeated`, so an index is built again only at the second search after this.
  for (Search& search : searches_) search = {};
}
