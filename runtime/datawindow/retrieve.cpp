// Runs a definition's query, and fills the store with its rows.
#include <algorithm>

#include "runtime/database/faults.h"
#include "runtime/database/named_sql.h"
#include "runtime/datawindow/crosstab.h"
#include "runtime/datawindow/store_state.h"

namespace {

// Moves one column of each fetched row into its cells.
class Intake {
 public:
  // The way is chosen once per column, so the loop over the rows needn't compare types again. If
  // the places differ, the units can't be taken as they are: 1234 means 12.34 with two places, but
  // 1.234 with three.
  Intake(Cells& cells, const Query& query, int column) : cells_(cells), query_(query), column_(column) {
    const ColumnType& type = query.columns()[std::size_t(column)].type;
    if (type.kind != cells.type().kind || type.places != cells.type().places) return;
    if (type.kind == Value::Kind::Text) way_ = Way::Text;
    if (type.kind == Value::Kind::Date || type.kind == Value::Kind::DateTime ||
        (type.kind == Value::Kind::Number && type.places >= 0))
      way_ = Way::Integer;
  }

  // Appends exactly one cell, for a null too, because the cells of a row are found in every column
  // by the same slot.
  void take() {
    if (query_.is_null(column_)) return cells_.append(Cells::null);
    switch (way_) {
      case Way::Text: return cells_.append(cells_.cell(query_.text(column_)));
      // The integer must already have the cell's unit: days since 01/01/1970 for a date,
      // milliseconds since then for a date with a time, units of the last place for a number.
      case Way::Integer: return cells_.append(query_.integer(column_));
      case Way::Value: return cells_.append(cells_.cell(query_.value(column_)));
    }
  }

 private:
  enum class Way { Text, Integer, Value };  // Text and Integer: stored as fetched, without a conversion

  Cells& cells_;
  const Query& query_;
  int column_;
  Way way_ = Way::Value;
};

bool is_read(const Definition& definition, const Definition::Argument& argument) {
  const NamedSql query(definition.select);
  return std::ranges::find(query.names(), argument.name.toLower()) != query.names().end();
}

}  // namespace

// Returns the number of rows in view, or -1 after a failure. If the definition can't be completed,
// the old rows stay; a query that fails leaves none of its rows.
int DataStore::retrieve_with(const std::vector<Value>& arguments, bool is_shown) {
  if (definition().select.isEmpty() || state_->is_query_mode) return row_count();
  if (const Fault fault = complete_definition()) {
    report_fault("Error de base de datos", fault.text());
    return -1;
  }
  const std::vector<Definition::Argument>& declared = definition().arguments;
  // Arguments that the caller leaves out keep their earlier values. With three declared and one
  // passed, this checks indexes 1 and 2; a null matters only if the SELECT names that argument.
  for (std::size_t i = arguments.size(); i < declared.size(); ++i) {
    if (!state_->calculator->arguments[i].is_null() || !is_read(definition(), declared[i])) continue;
    reset();
    report_program_mistake("no se puede leer sin su argumento " + declared[i].name);
    return -1;
  }
  if (is_shown) forget_database_results();
  // Follows the check, so a refused call stores none of its arguments. Surplus ones are ignored.
  for (std::size_t i = 0; i < std::min(declared.size(), arguments.size()); ++i)
    state_->calculator->arguments[i] = arguments[i].as(declared[i].type);

  // An earlier show_matrix() has put the matrix's definition in place of the design. The query
  // needs the design's columns again, before the row set is made from them.
  if (state_->design) state_->definition = state_->design;
  state_->take_rows(std::make_unique<RowSet>(definition().columns));
  const Fault fault = fetch();
  // A query that broke off midway may have delivered some rows already, and a part must not pass
  // for the whole.
  if (fault) state_->rows->clear();
  // Comes after the fetch, which fills the design's columns, and before the filter and the sort,
  // which apply to the matrix.
  if (state_->design) show_matrix();
  filter_rows(*state_->rows);
  sort_rows(*state_->rows);

  state_->calculator->current_row = std::min(row_count(), 1);
  rows_differ();
  row_focus_changed(row());
  if (!fault) return row_count();
  const bool others_wait = state_->connection && state_->connection->has_work();
  (others_wait ? report_fault_soon : report_fault)("Error de base de datos", fault.text());
  return -1;
}

Fault DataStore::fetch() {
  if (!state_->connection)
    return "No se pueden leer los datos de " + definition().name + ": falta la conexión";
  // The arguments may come from a failed read. Then the query would find the wrong rows.
  if (const Fault unchecked = unchecked_error_to_show()) return unchecked;
  // Declared before the query, so that it is destroyed after it and lasts for the whole read.
  std::optional<Connection::Snapshot> snapshot;
  Connection& connection = *state_->connection;
  if (state_->reads_snapshot) snapshot.emplace(connection);

  RowSet& rows = *state_->rows;
  Query query(connection, with_criteria(definition().select, rows.column_count(), state_->query_criteria));
  if (query.open(query_arguments(query))) {
    std::vector<Intake> intakes;
    // Columns are matched by position: the query's first column fills the definition's first,
    // whatever their names.
    for (int column = 0; column < rows.column_count(); ++column)
      intakes.emplace_back(rows.column(column), query, column);
    // Ends after the last row and on a failure alike; connection.fault() below tells which it was.
    while (query.fetch()) {
      for (Intake& intake : intakes) intake.take();
      const int row = rows.add(0, RowStatus::Stored);
      if (on_row_retrieved) on_row_retrieved(row);
      if (on_passing) on_passing(Passing::RowRead);
    }
  }
  rows.clear_flags();  // values that on_row_retrieved has set aren't changes to save
  return connection.fault();
}

// Returns one value for each name, in the query's order. A name that belongs to a criterion gets
// the value to compare with; the others are the store's own arguments.
std::vector<Value> DataStore::query_arguments(const Query& query) const {
  std::vector<Value> values;
  for (const QString& name : query.argument_names()) {
    const auto is_meant = [&](const QueryCriterion& criterion) { return criterion.argument() == name; };
    const auto& criteria = state_->query_criteria;
    const auto criterion = std::find_if(criteria.begin(), criteria.end(), is_meant);
    values.push_back(criterion == criteria.end() ? argument(name) : criterion->comparison.value());
  }
  return values;
}

// Replaces the retrieved rows by the matrix that a crosstab shows.
void DataStore::show_matrix() {
  // cross() evaluates expressions through the store, so it must finish before the definition and
  // the rows are replaced below.
  Crosstab matrix = cross(*state_->design, *state_->rows, [this](const Expression& expression, int row) {
    return evaluate(expression, row);
  });
  const QString filter = filter_text(), sort = sort_text();
  state_->definition = std::move(matrix.definition);
  state_->crosstab_keys = std::move(matrix.keys);
  state_->take_rows(std::move(matrix.rows));
  set_criteria(filter, sort);
}

// ---- query mode

bool DataStore::is_query_mode() const { return state_->is_query_mode; }

// Switching on replaces the rows by a single row of texts to type in. Switching off turns these
// into criteria and leaves the store empty until the next retrieval, which applies them.
void DataStore::set_query_mode(bool on) {
  if (on == is_query_mode() || !definition().is_complete) return;
  std::vector<Definition::Column> columns = definition().columns;
  if (on) {
    // The user types criteria such as ">5" into the fields, so all columns hold texts.
    for (Definition::Column& column : columns) column.type = {Value::Kind::Text};
    // Only the row set gets text columns. The definition keeps its types, which criterion_of()
    // needs to recognise a date with a time.
    state_->take_rows(std::make_unique<RowSet>(columns));
    state_->query_criteria.clear();
    for (int column = 0; column < state_->rows->column_count(); ++column)
      state_->rows->column(column).append(Cells::null);
    state_->rows->add(0, RowStatus::New);
  } else {
    for (int column = 0; column < state_->rows->column_count(); ++column) {
      const QString typed = state_->rows->value(1, column).text().trimmed();
      const auto criterion = typed.isEmpty() ? std::nullopt : criterion_of(column, typed);
      if (criterion) state_->query_criteria.push_back(*criterion);
    }
    state_->take_rows(std::make_unique<RowSet>(columns));
  }
  state_->is_query_mode = on;
  // This is 1 in query mode, for the row to type in, and 0 after it.
  state_->calculator->current_row = row_count();
  rows_differ();
  row_focus_changed(row());
}

// A date with a time says when something was done, never a later day than today. So if the user leaves out
// its year, the latest such date up to today is meant, whatever set_dates_meant() says.
std::optional<QueryCriterion> DataStore::criterion_of(int column, const QString& typed) const {
  const QDate today = QDate::currentDate();
  const DatesMeant up_to_now{today, today};
  const bool is_moment = definition().columns[std::size_t(column)].type.kind == Value::Kind::DateTime;
  return read_criterion(typed, definition(), column,
                        is_moment ? up_to_now : state_->dates_meant.value_or(up_to_now));
}

bool DataStore::is_criterion(const Name& name, const Text& typed) const {
  const int column = state_->column(name);
  return column >= 0 && criterion_of(column, typed.text());
}

// Joins the title, sign and value of each criterion with " y ", Spanish for "and". Empty if there
// are no criteria.
QString DataStore::criteria() const {
  QStringList said;
  for (const auto& [column, comparison] : state_->query_criteria)
    said += definition().title_of(column) + ' ' + comparison.sign() + ' ' + comparison.said();
  return said.join(" y ");
}
