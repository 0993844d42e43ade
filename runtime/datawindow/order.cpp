// Sorts, filters and searches the rows of a DataWindow.
#include <algorithm>

#include "runtime/datawindow/rows/sorting.h"
#include "runtime/datawindow/store_state.h"

// Keeps the criteria for filtering and sorting in `state_` and applies them to the view, in which
// rows are numbered from 1, while a slot stands for the same row in any view. Setting criteria
// changes no rows: filter() and sort() do that through reorder(), as search() does, so that the
// current row and those who depend on the view follow. Functions that need hidden rows show them
// for a while and then restore the view from flags counted by slot. Criteria that can't be bound
// are refused, and the former ones stay.
bool DataStore::set_filter(const QString& expression) {
  const Expression filter = bound(expression);
  if (filter.is_empty() && !expression.trimmed().isEmpty()) return false;
  state_->filter = filter;
  return true;
}

QString DataStore::filter_text() const { return state_->filter.source(); }

void DataStore::filter() {
  reorder([this](RowSet& rows) { filter_rows(rows); });
}

// The ratings are computed before the view changes. They are counted by slot, as are the flags for
// keep(), so they still fit when best_rated() goes through the new rows.
int DataStore::search(const std::vector<Name>& names, const Text& typed) {
  const auto ratings = search_texts(names).ratings(typed.text(), SearchTexts::Reach::AnyColumns);
  reorder([&](RowSet& rows) {
    std::vector<bool> named;
    for (const MatchRating rating : ratings) named.push_back(rating.kind != MatchRating::None);
    rows.keep(named);
  });
  return preferred(best_rated(ratings, names, typed));
}

// Unlike search(), this leaves the view as it is and returns all the best rows instead of one.
std::vector<int> DataStore::named(const std::vector<Name>& names, const Text& typed, int empty) {
  auto ratings = search_texts(names).ratings(typed.text(), SearchTexts::Reach::OneColumn);
  // Must happen before best_rated() compares the ratings. has() is asked first because slot()
  // needs a row that is in view.
  if (state_->rows->has(empty))
    if (MatchRating& rating = ratings[state_->rows->slot(empty)]; rating.is_later)
      rating.kind = MatchRating::Within;
  return best_rated(ratings, names, typed);
}

// Keeps the texts for the names asked last. The result refers to this cache, so a call with other
// names replaces what an earlier caller got.
const SearchTexts& DataStore::search_texts(const std::vector<Name>& names) {
  std::optional<SearchTexts>& texts = state_->search_texts;
  if (texts && texts->names() == names) return *texts;
  RowSet& rows = *state_->rows;
  const std::vector<bool> in_view = rows.in_view();
  show_all(rows);  // so that the computed fields of hidden rows are searched, too
  // Owns the cells of computed expressions, to which `columns` points, so it has to live until the
  // texts are built. Its growth moves the pointers, not the cells.
  std::vector<std::unique_ptr<Cells>> computed;
  std::vector<const Cells*> columns;
  for (const Name& name : names)
    if (definition().resolve(name))
      columns.push_back(&cells_of(bound(name.folded()), computed));
    else
      report_unknown_name(name);
  texts.emplace(rows, names, columns);
  // Undoes show_all(). The calculator must hear of it again, because the row numbers now mean
  // other rows.
  rows.keep(in_view);
  state_->calculator->rows_changed();
  return *texts;
}

std::vector<int> DataStore::best_rated(const std::vector<MatchRating>& ratings,
                                       const std::vector<Name>& names, const Text& typed) const {
  MatchRating best;
  std::vector<int> found;
  for (int row = 1; row <= row_count(); ++row) {
    const MatchRating rating = ratings[state_->rows->slot(row)];
    // The smaller rating is the better one. If four rows rate B, A, B, A and A is better, `found`
    // becomes 1, then 2, stays so at the third row and ends as 2, 4.
    if (rating.kind == MatchRating::None || rating > best) continue;
    if (rating < best) found.clear();
    best = rating;
    found.push_back(row);
  }
  // Two keys may differ only in letter case. Then the one that is spelt like the typed text counts.
  const auto is_spelt_so = [&, letters = typed.text().trimmed()](int row) {
    return get(row, names[best.column]).text() == letters;
  };
  if (best.kind == MatchRating::Equal && std::ranges::any_of(found, is_spelt_so))
    std::erase_if(found, std::not_fn(is_spelt_so));
  return found;
}

// Returns 0 if nothing was found, and the first row if the definition prefers no column. Otherwise
// a date column leaves the choice to the dates meant, and another column decides by its smallest
// value, the first row winning a tie.
int DataStore::preferred(const std::vector<int>& found) const {
  const QString& column = definition().preferred;
  if (found.empty() || column.isEmpty()) return found.empty() ? 0 : found.front();
  const int index = definition().column_index(column);
  if (index >= 0 && definition().columns[std::size_t(index)].type.kind == Value::Kind::Date) {
    std::vector<QDate> months;
    for (const int row : found) months.push_back(get(row, column).date());
    // `months` has the order of `found`, so the chosen index fits both.
    return found[dates_meant().value_or(DatesMeant::up_to(QDate::currentDate())).choose(months)];
  }
  return *std::ranges::min_element(found,
                                   [&](int one, int other) { return get(one, column) < get(other, column); });
}

// Stores the keys only after every one has been bound, so a failure leaves the former sort intact.
// Empty criteria are accepted and mean no sorting.
bool DataStore::set_sort(const QString& criteria) {
  Expression::Fault fault;
  std::vector<SortKey> keys = parse_sort(criteria, &fault);
  if (keys.empty() && !criteria.trimmed().isEmpty()) return false;
  for (SortKey& key : keys) {
    key.expression = bound(key.expression.source());
    if (key.expression.is_empty()) return false;
  }
  state_->sort = std::move(keys);
  return true;
}

QString DataStore::sort_text() const { return sort_criteria(state_->sort); }

void DataStore::sort() {
  reorder([this](RowSet& rows) { sort_rows(rows); });
}

bool DataStore::has_own_filter() const { return filter_text() != definition().filter.source(); }

bool DataStore::has_own_sort() const { return sort_text() != sort_criteria(definition().sort); }

// Sorts or filters the rows. The current row remains current if it is still in view.
void DataStore::reorder(const std::function<void(RowSet&)>& arrange) {
  RowSet& rows = *state_->rows;
  const int former = row();
  // Remembers the slot, because the number of the row may change when the rows are arranged.
  const std::optional<Slot> current = rows.has(former) ? std::optional(rows.slot(former)) : std::nullopt;
  arrange(rows);
  int& row = state_->calculator->current_row;
  row = current ? rows.row_of(*current, former) : 0;
  // If the current row is gone, the one at its former number takes over, or the last: 7 becomes 4
  // if four rows remain. Without rows the result is 0.
  if (row == 0) row = std::min(std::max(former, 1), rows.count());
  state_->calculator->rows_changed();
  rows_changed();
  if (row != former) row_focus_changed(row);
}

void DataStore::show_all(RowSet& rows) {
  rows.show_all();
  state_->calculator->rows_changed();
}

void DataStore::filter_rows(RowSet& rows) {
  // Starts from all rows, so a new filter replaces the former one instead of narrowing it.
  show_all(rows);
  if (state_->filter.is_empty()) return;
  std::vector<bool> kept = rows.in_view();
  for (int row = 1; row <= rows.count(); ++row)
    if (!evaluate(state_->filter, row).is_true()) kept[rows.slot(row)] = false;
  // Applied at once after the loop, because evaluate() and slot() count by the view, which must
  // not change meanwhile.
  rows.keep(kept);
}

void DataStore::sort_rows(RowSet& rows) {
  // Hidden rows are sorted, too, so that they reappear in the right place.
  const std::vector<bool> in_view = rows.held_back() > 0 ? rows.in_view() : std::vector<bool>();
  show_all(rows);
  // The order before the definition's sort, from which the user's sort starts further down.
  const std::vector<Slot> former = rows.view();
  rows.return_to_own_order();
  rows.arrange(sorted(rows, definition().sort));
  state_->calculator->rows_changed();
  if (has_own_sort() && !state_->sort.empty()) {
    rows.arrange_for_user(former);  // rows that are equal by the user's criteria keep their order
    rows.arrange_for_user(sorted(rows, is_looked_at() ? as_read(state_->sort) : state_->sort));
  }
  if (!in_view.empty()) rows.keep(in_view);
}

// Works on a copy, so the stored keys remain as they were set. sorted() heeds the flag for text
// only.
std::vector<SortKey> DataStore::as_read(std::vector<SortKey> keys) const {
  for (SortKey& key : keys) key.by_number = !definition().is_code(key.expression.source().trimmed());
  return keys;
}

std::vector<Slot> DataStore::sorted(const RowSet& rows, const std::vector<SortKey>& keys) const {
  if (keys.empty()) return rows.view();
  std::vector<std::unique_ptr<Cells>> computed;
  std::vector<SortColumn> columns;
  for (const SortKey& key : keys) {
    const Cells& cells = cells_of(key.expression, computed);
    const bool by_number = key.by_number && cells.type().kind == Value::Kind::Text;
    SortColumn& sorted = columns.emplace_back(SortColumn{cells, {}, key.descending, by_number});
    sorted.values.reserve(std::size_t(rows.count()));
    // Values are collected by place in the view. The places that come back count from 0, so place
    // 2 means row 3, whose slot is then looked up.
    for (int row = 1; row <= rows.count(); ++row) sorted.values.push_back(cells[rows.slot(row)]);
  }
  std::vector<Slot> order;
  order.reserve(std::size_t(rows.count()));
  for (const std::uint32_t place : sorted_places(columns)) order.push_back(rows.slot(int(place) + 1));
  return order;
}

// Returns an expression's values for all rows in view: the column itself if the expression is just its name,
// else new cells that are added to `computed`.
const Cells& DataStore::cells_of(const Expression& expression,
                                 std::vector<std::unique_ptr<Cells>>& computed) const {
  const RowSet& rows = *state_->rows;
  if (const int column = state_->column(expression.source().trimmed()); column >= 0)
    return rows.column(column);

  // Has an entry for every slot, but computes just the rows in view. Callers that need hidden rows
  // must show them first.
  std::vector<Value> values(rows.slot_count());
  ColumnType type{expression.type()};
  for (int row = 1; row <= rows.count(); ++row) {
    Value& value = values[rows.slot(row)] = evaluate(expression, row);
    // An expression without a type of its own takes the kind of its first value that isn't null.
    // The cells are therefore made after this loop.
    if (type.kind == Value::Kind::Null) type.kind = value.kind();
  }
  Cells& cells = *computed.emplace_back(std::make_unique<Cells>(type));
  for (const Value& value : values) cells.append(cells.cell(value));
  return cells;
}

// Takes the criteria as text, because the columns of a crosstab, such as months, differ after each retrieval.
// If the text names a column that is gone, the definition's own criteria apply.
void DataStore::set_criteria(const QString& filter, const QString& sort) {
  if (!set_filter(filter)) state_->filter = definition().filter;
  if (!set_sort(sort)) state_->sort = definition().sort;
}

// Saves the user's criteria as text and returns to the definition's while this object lives. The
// store must outlive it, because the destructor uses it again.
DataStore::SuspendedUserOrder::SuspendedUserOrder(DataStore& store)
    : store_(store), filter_(store.filter_text()), sort_(store.sort_text()) {
  const Definition& definition = store.definition();
  if (filter_ != definition.filter.source()) {
    store.state_->filter = definition.filter;
    store.filter();
  }
  if (sort_ != sort_criteria(definition.sort)) {
    store.state_->sort = definition.sort;
    store.sort();
  }
}

DataStore::SuspendedUserOrder::~SuspendedUserOrder() {
  store_.set_criteria(filter_, sort_);
  // Filters and sorts in one reorder(), so the change of rows is reported once.
  store_.reorder([this](RowSet& rows) {
    store_.filter_rows(rows);
    store_.sort_rows(rows);
  });
}
