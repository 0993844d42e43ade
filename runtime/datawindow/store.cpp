// Rows and their values: inserted, changed, removed, found.
#include "runtime/datawindow/store.h"

#include <algorithm>

#include "runtime/database/faults.h"
#include "runtime/datawindow/crosstab.h"
#include "runtime/datawindow/store_state.h"
#include "runtime/values/functions.h"

namespace {

// Stands in until a store gets a definition, so that `definition` can be read without a check for
// null. It counts as complete, so complete_definition() doesn't ask a connection for its columns.
std::shared_ptr<const Definition> no_definition() {
  static const auto empty = [] {
    auto definition = std::make_shared<Definition>();
    definition->is_complete = true;
    return definition;
  }();
  return empty;
}

// Returns the position of the argument, which is also its index in the calculator's `arguments`,
// or -1 if there is none of that name.
int argument_index(const Definition& definition, const Name& name) {
  const auto& arguments = definition.arguments;
  const auto is_meant = [&](const Definition::Argument& argument) { return Name(argument.name) == name; };
  const auto found = std::ranges::find_if(arguments, is_meant);
  return found == arguments.end() ? -1 : int(found - arguments.begin());
}

}  // namespace

// Filter and sort order go back to those of the new definition, and the rows are replaced by an
// empty set.
void DataStore::State::take_definition(std::shared_ptr<const Definition> new_definition) {
  definition = std::move(new_definition);
  filter = definition->filter;
  sort = definition->sort;
  // A definition with a query has no columns until it gets a connection.
  take_rows(std::make_unique<RowSet>(definition->is_complete ? definition->columns
                                                             : std::vector<Definition::Column>()));
}

// `definition` must already be the one that belongs to the new rows, because the calculator is
// built from both. The argument values move to the new calculator by position, cut or filled up to
// the number that the definition declares. The current row isn't carried over.
void DataStore::State::take_rows(std::unique_ptr<RowSet> new_rows) {
  std::vector<Value> arguments = calculator ? std::move(calculator->arguments) : std::vector<Value>();
  arguments.resize(definition->arguments.size());
  calculator.reset();
  rows = std::move(new_rows);
  calculator = std::make_unique<Calculator>(definition, *rows);
  calculator->arguments = std::move(arguments);
  // They were prepared from the former rows.
  search_texts.reset();
}

// ---- definition and connection

DataStore::DataStore() : state_(std::make_unique<State>(no_definition())) {}
// The default constructor runs first, because set_definition() reads settings from an existing
// state.
DataStore::DataStore(const QString& definition) : DataStore() { DataStore::set_definition(definition); }
DataStore::~DataStore() = default;

const Definition& DataStore::definition() const { return *state_->definition; }

void DataStore::set_definition(const QString& name) { set_definition(Definition::named(name)); }

// Starts with a fresh state and takes over just the two settings below. The connection, the
// argument values and the names already reported are not copied, so set_transaction() and
// set_argument() have to come after this call.
void DataStore::set_definition(std::shared_ptr<const Definition> definition) {
  const bool reads_snapshot = state_->reads_snapshot;
  const auto dates_meant = state_->dates_meant;
  state_ = std::make_unique<State>(std::move(definition));
  state_->reads_snapshot = reads_snapshot;
  state_->dates_meant = dates_meant;
  if (this->definition().is_complete) show_design();
  // Comes last, so that whoever reacts to it finds a crosstab already in its design form.
  definition_changed();
}

void DataStore::set_transaction(Connection& connection) {
  // Only the address is kept, so the connection must live for as long as the store uses it.
  state_->connection = &connection;
  // An error of the database isn't reported here: retrieve() tries the same again, and then reports it.
  if (const Fault fault = complete_definition(); fault && !connection.fault())
    report_fault("Error en la definición de datos", fault.text());
}

Connection* DataStore::transaction() const { return state_->connection; }

// Gets the columns from the database if the definition still lacks them. An empty fault doesn't
// prove that it is complete now: it is also returned without a connection, so callers that need
// columns must check `is_complete` themselves, as insert() does.
Fault DataStore::complete_definition() {
  if (definition().is_complete || !state_->connection) return {};
  QString fault;
  const auto complete = Definition::completed(state_->definition, *state_->connection, &fault);
  if (!complete) {
    // An error of the connection takes precedence over the text in `fault`, which
    // set_transaction() relies on to tell a database error from a mistake in the definition.
    const Fault error = state_->connection->fault();
    return error ? error : Fault(fault);
  }
  state_->take_definition(complete);
  show_design();
  definition_changed();
  return {};
}

void DataStore::set_snapshot(bool on) { state_->reads_snapshot = on; }

void DataStore::set_dates_meant(const DatesMeant& meant) { state_->dates_meant = meant; }
const std::optional<DatesMeant>& DataStore::dates_meant() const { return state_->dates_meant; }

// Shows a crosstab without its repeated columns, such as months: only a retrieval finds out which there are.
void DataStore::show_design() {
  if (definition().kind != Definition::Kind::Crosstab) return;
  // The full definition is kept in `design` before take_definition() replaces it with the reduced
  // one.
  state_->design = state_->definition;
  state_->take_definition(crosstab_definition(*state_->design, {}));
}

void DataStore::set_argument(const Name& name, const Value& value) {
  const int index = argument_index(definition(), name);
  if (index < 0) return report_unknown_name(name);
  // The value is converted to the declared type, so a text given for a number argument is stored
  // as a number.
  state_->calculator->arguments[std::size_t(index)] =
      value.as(definition().arguments[std::size_t(index)].type);
  // Computed values may depend on the argument, so the calculator is told as if the rows had
  // changed. The rows themselves stay, and so does the current row.
  state_->calculator->rows_changed();
  look_changed();
}

Value DataStore::argument(const Name& name) const {
  const int index = argument_index(definition(), name);
  if (index < 0) report_unknown_name(name);
  return index < 0 ? null : state_->calculator->arguments[std::size_t(index)];
}

// ---- rows

int DataStore::row_count() const { return state_->rows->count(); }
int DataStore::filtered_count() const { return state_->rows->held_back(); }
int DataStore::deleted_count() const { return state_->rows->deleted_count(); }

// Counts hidden rows too. Rows that were inserted but not changed since have the status New and
// don't count, nor do deleted rows.
int DataStore::modified_count() const {
  const std::vector<Slot>& rows = state_->rows->shown_and_hidden();
  return int(std::count_if(rows.begin(), rows.end(), [&](Slot slot) {
    const RowStatus status = state_->rows->status(slot);
    return status == RowStatus::NewModified || status == RowStatus::StoredModified;
  }));
}

// Inserts nothing if the database can't be reached: without columns, the row couldn't store what the user
// types.
int DataStore::insert(int before) {
  if (const Fault fault = complete_definition()) {
    report_fault("Error de base de datos", fault.text());
    return 0;
  }
  if (!definition().is_complete) return 0;  // without a connection, the columns are unknown
  RowSet& rows = *state_->rows;
  // Every column gets its cell before the row is added, so that the new slot has one in each of
  // them.
  for (int column = 0; column < rows.column_count(); ++column) {
    Cells& cells = rows.column(column);
    cells.append(cells.cell(definition().columns[std::size_t(column)].initial_value()));
  }
  const int row = rows.add(before, RowStatus::New);
  rows_added(row, 1);
  return row;
}

// Keeps the same row current although its number changes: with row 3 current, two rows added at 2
// make it row 5. If no row was current, the first one becomes so. The focus event follows whenever
// the number differs, and only after the rows' own event.
void DataStore::rows_added(int first, int count) {
  int& current = state_->calculator->current_row;
  const int former = current;
  if (current >= first) current += count;
  if (current == 0 && row_count() > 0) current = 1;
  rows_differ();
  if (current != former) row_focus_changed(current);
}

void DataStore::remove(int row) {
  // 0 stands for the current row.
  if (row == 0) row = this->row();
  if (state_->rows->has(row)) remove(std::vector{row});
}

// `rows` must be ascending and without duplicates, because the binary search below takes the
// position found as the number of removed rows before the current one.
void DataStore::remove(const std::vector<int>& rows) {
  if (rows.empty()) return;
  int& current = state_->calculator->current_row;
  // With row 5 current, removing 2 and 5 gives 4, the row that followed the removed one. If the
  // last row goes, the minimum below moves to the new last row, or to 0 when none is left.
  current -= int(std::ranges::lower_bound(rows, current) - rows.begin());
  state_->rows->remove(rows);
  current = std::min(current, row_count());
  rows_differ();
  // Sent even if the number is the same, because another row may now have it.
  row_focus_changed(current);
}

void DataStore::reset() {
  state_->rows->clear();
  state_->calculator->current_row = 0;
  rows_differ();
  row_focus_changed(0);
}

// Copies the rows `from` to `to`, cut to those that exist, and returns how many. Columns are
// matched by position, not by name: those that the source lacks become null, and surplus ones are
// left out.
int DataStore::copy_rows(int from, int to, DataStore& target, int before) const {
  const RowSet& source = *state_->rows;
  RowSet& rows = *target.state_->rows;
  // The slots are collected before anything is inserted, because `target` may be this same store,
  // where each insertion can shift the row numbers.
  std::vector<Slot> copied;
  for (int row = std::max(from, 1); row <= std::min(to, source.count()); ++row)
    copied.push_back(source.slot(row));
  const int first = rows.has(before) ? before : rows.count() + 1;
  for (std::size_t i = 0; i < copied.size(); ++i) {
    for (int column = 0; column < rows.column_count(); ++column) {
      const Value value = column < source.column_count()
                              ? source.column(column).value(source.column(column)[copied[i]])
                              : null;
      rows.column(column).append(rows.column(column).cell(value));
    }
    rows.add(first + int(i), RowStatus::NewModified);
  }
  // Called once for the whole block, so the current row shifts by the full count and the events
  // aren't repeated for each row.
  if (!copied.empty()) target.rows_added(first, int(copied.size()));
  return int(copied.size());
}

RowStatus DataStore::status(int row) const {
  return state_->rows->has(row) ? state_->rows->status(state_->rows->slot(row)) : RowStatus::Stored;
}

void DataStore::set_status(int row, RowStatus status) {
  if (!state_->rows->has(row)) return;
  state_->rows->set_status(state_->rows->slot(row), status);
  look_changed();
}

void DataStore::clear_flags() {
  state_->rows->clear_flags();
  look_changed();
}

// What was derived from the rows is discarded before the event, so that its handlers don't read
// outdated values.
void DataStore::rows_differ() {
  state_->calculator->rows_changed();
  state_->search_texts.reset();
  rows_changed();
}

// ---- values

// During a test, this makes the test fail.
void DataStore::report_program_mistake(const QString& mistake) const {
  report_fault("Error en la definición de datos", definition().name + " " + mistake);
}

// Reports a name only once, because a loop over many rows would show a message for each. Until the database
// has been reached, there are no columns, so an unknown name is no mistake.
void DataStore::report_unknown_name(const Name& name) const {
  if (!definition().is_complete) return;
  // insert() tells whether the folded name is new. The set belongs to the state, so a new
  // definition starts with nothing reported.
  if (state_->reported_names.insert(name.folded()).second)
    report_program_mistake("no tiene \"" + name.folded() + "\"");
}

// An unknown name is reported even if the row doesn't exist. Arguments give null here, as they
// belong to no row: argument() reads them.
Value DataStore::get(int row, const Name& name) const {
  const auto reference = definition().resolve(name);
  if (!reference) report_unknown_name(name);
  if (!reference || !state_->rows->has(row)) return null;
  switch (reference->kind) {
    case Reference::Kind::Column: return state_->rows->value(row, reference->index);
    case Reference::Kind::Compute: return state_->calculator->computed(reference->index, row);
    case Reference::Kind::Argument: break;
  }
  return null;
}

Value DataStore::original(int row, const Name& name) const {
  const int column = state_->column(name);
  if (column < 0) report_unknown_name(name);
  if (column < 0 || !state_->rows->has(row)) return null;
  return state_->rows->column(column).value(state_->rows->original(state_->rows->slot(row), column));
}

// Gives the original values of all rows that didn't originate here: first the deleted ones, then
// the shown and hidden ones that aren't new. Each inner vector follows the order of `names`, and
// an unknown name fills its place with null so that the others keep theirs.
std::vector<std::vector<Value>> DataStore::originals(const std::vector<Name>& names) const {
  const RowSet& rows = *state_->rows;
  std::vector<Slot> stored = rows.deleted();
  std::ranges::copy_if(rows.shown_and_hidden(), std::back_inserter(stored),
                       [&](Slot slot) { return !is_new(rows.status(slot)); });
  std::vector<std::vector<Value>> originals(stored.size());
  for (const Name& name : names) {
    const int column = state_->column(name);
    if (column < 0) report_unknown_name(name);
    for (std::size_t i = 0; i < stored.size(); ++i)
      originals[i].push_back(column < 0 ? null : rows.column(column).value(rows.original(stored[i], column)));
  }
  return originals;
}

void DataStore::set(int row, const Name& name, const Value& value) {
  const int column = state_->column(name);
  if (column < 0) report_unknown_name(name);
  if (column < 0 || !state_->rows->has(row)) return;
  // Checked before anything is changed, so a refused amount leaves the old value in place and
  // sends no event.
  if (state_->rows->column(column).is_too_large(value))
    return report_fault(
        "Error", "La cantidad " + value.text() + " no cabe en \"" + definition().title_of(name) + "\".");
  if (!state_->rows->set(row, column, value)) return;
  // Both caches are updated before value_changed(), whose handlers may read computed values or
  // search.
  state_->calculator->value_changed(column);
  state_->search_texts.reset();
  value_changed(row, column);
}

// Takes over a value as the new original without losing what was typed. With an original of 5 and
// 5 shown, a 7 replaces both; if 6 is shown, the 6 stays and only the original becomes 7.
void DataStore::set_stored(int row, const Name& name, const Value& value) {
  const Value before = original(row, name);
  if (!state_->rows->has(row) || value.same_as(before)) return;
  // This comparison needs the former original, so set_original() has to come after it.
  if (get(row, name).same_as(before)) set(row, name, value);
  state_->rows->set_original(state_->rows->slot(row), state_->column(name), value);
}

// Returns the first matching row from `from` on, or 0. A `to` of 0 or less means up to the last
// row.
int DataStore::find(const Name& name, const Value& value, int from, int to) const {
  const auto reference = definition().resolve(name);
  if (!reference) report_unknown_name(name);
  if (!reference || reference->kind == Reference::Kind::Argument) return 0;
  const int last = to > 0 ? std::min(to, row_count()) : row_count();
  if (reference->kind == Reference::Kind::Column) {
    const int found = state_->rows->find(reference->index, value, from);
    // The search in the column knows no upper limit, so a hit beyond `last` is dropped here.
    return found <= last ? found : 0;
  }
  for (int row = std::max(from, 1); row <= last; ++row)
    if (state_->calculator->computed(reference->index, row) == value) return row;
  return 0;
}

// Returns -1 if the condition gives an empty expression, unlike 0, which means that no row fulfils
// it. The condition is parsed once and then evaluated row by row.
int DataStore::find_where(const QString& condition, int from, int to) const {
  const Expression expression = bound(condition);
  if (expression.is_empty()) return -1;
  const int last = to > 0 ? std::min(to, row_count()) : row_count();
  for (int row = std::max(from, 1); row <= last; ++row)
    if (evaluate(expression, row).is_true()) return row;
  return 0;
}

std::vector<int> DataStore::find_all(const Name& column, const Value& value) const {
  std::vector<int> rows;
  // Going on at `row + 1` avoids finding the same row again, and lists the rows in the ascending
  // order that remove() needs.
  for (int row = find(column, value); row > 0; row = find(column, value, row + 1)) rows.push_back(row);
  return rows;
}

Expression DataStore::bound(const QString& source) const {
  // Names are resolved against the present definition, so an expression has to be bound again when
  // that is replaced.
  return Expression::parse(source).bound([this](const Name& name) { return definition().resolve(name); });
}

Value DataStore::evaluate(const Expression& expression, int row) const {
  return state_->calculator->evaluate(expression, row);
}

const RowContext& DataStore::context(int row, int page, int page_count) const {
  return state_->calculator->context(row, page, page_count);
}

const std::vector<int>& DataStore::blocks(int group) const { return state_->calculator->blocks(group); }
bool DataStore::is_of_one_block() const { return state_->calculator->is_of_one_block(); }

void DataStore::pin(int row) {
  // The mark is set by slot, since a row number changes when rows before it are added or removed.
  if (state_->rows->has(row)) state_->rows->pin(state_->rows->slot(row));
}

void DataStore::mark_section_start(int row) {
  if (state_->rows->has(row)) state_->rows->mark_section_start(state_->rows->slot(row));
}

// ---- current row and selection

int DataStore::row() const { return state_->calculator->current_row; }

bool DataStore::set_row(int row) {
  if (!state_->rows->has(row)) return false;
  // Choosing the current row again succeeds but sends no events.
  if (row == this->row()) return true;
  state_->calculator->current_row = row;
  look_changed();
  row_focus_changed(row);
  return true;
}

void DataStore::select(int row, bool selected) {
  RowSet& rows = *state_->rows;
  // 0 stands for all rows: the selection is emptied first, and the loop then runs only if
  // `selected` is true, so select(0, false) just clears it.
  if (row == 0) {
    rows.select_none();
    for (int each = 1; selected && each <= rows.count(); ++each) rows.select(rows.slot(each), true);
  } else if (rows.has(row)) {
    rows.select(rows.slot(row), selected);
  }
  look_changed();
}

bool DataStore::is_selected(int row) const {
  return state_->rows->has(row) && state_->rows->is_selected(state_->rows->slot(row));
}

// To go through the whole selection, call this again with the last result plus 1 until it returns
// 0.
int DataStore::first_selected(int from) const {
  for (int row = std::max(from, 1); row <= row_count(); ++row)
    if (is_selected(row)) return row;
  return 0;
}
