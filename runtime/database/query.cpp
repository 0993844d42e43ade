// Queries borrow their prepared statement from the connection and give it back at the end.
#include "runtime/database/query.h"

#include <optional>
#include <utility>

#include "runtime/database/faults.h"
#include "runtime/database/session.h"

// Keeps one statement from its preparation to its return to the session, and passes each use of it
// through the session, which reports failure as false. Rows are read by open(), then fetch() until
// it returns false. Failed reads are also kept as unchecked errors, whereas failed writes are only
// reported as -1.
struct Query::State {
  Session& session;
  QString sql;
  std::unique_ptr<Statement> statement = nullptr;
  bool is_open = false;
  int failed_row = 0;
  std::optional<bool> has_first_row = std::nullopt;  // set by open(), which already fetches the first row
};

Query::Query(Session& session, const QString& sql) : state_(new State{.session = session, .sql = sql}) {
  session.attempt_again([&] { state_->statement = session.take(sql); });
}

Query::~Query() {
  if (is_valid()) state_->session.give_back(state_->sql, std::move(state_->statement));
}

bool Query::is_valid() const { return state_->statement != nullptr; }

const std::vector<Query::Column>& Query::columns() const {
  static const std::vector<Column> none;
  return is_valid() ? state_->statement->columns() : none;
}

const std::vector<QString>& Query::argument_names() const {
  static const std::vector<QString> none;
  return is_valid() ? state_->statement->argument_names() : none;
}

int Query::execute(const std::vector<Value>& arguments) {
  // Stays -1 if the statement is invalid or fails before it yields a count.
  int touched = -1;
  if (is_valid())
    state_->session.attempt([&] { touched = state_->session.execute(*state_->statement, arguments); });
  return touched;
}

int Query::execute_all(const std::vector<Value>& arguments) {
  if (!is_valid()) return -1;
  Statement& statement = *state_->statement;
  // Both count values, not rows: with 3 arguments and most_rows() of 100, 250 rows go out as 300,
  // 300 and 150 values. `arguments` must hold whole rows; an empty list runs nothing and returns
  // 0.
  const auto each = std::ptrdiff_t(argument_names().size()), most = statement.most_rows() * each;
  int touched = 0;
  for (auto row = arguments.begin(); row != arguments.end();) {
    const auto end = row + std::min(most, arguments.end() - row);
    const bool done = state_->session.attempt([&] {
      touched += state_->session.execute(statement, {row, end}, int((end - row) / each));
    });
    if (!done) {
      // The statement counts from the start of its batch, so the rows of earlier batches are
      // added: 300 / 3 + 4 = 104.
      state_->failed_row = int((row - arguments.begin()) / each) + statement.failed_row();
      return -1;
    }
    row = end;
  }
  return touched;
}

int Query::failed_row() const { return state_->failed_row; }

bool Query::open(const std::vector<Value>& arguments) {
  state_->is_open = is_valid() && state_->session.attempt_again([&] {
    state_->has_first_row = state_->session.open(*state_->statement, arguments);
  });
  if (!state_->is_open) keep_unchecked_error(state_->session.sqlerrtext());
  return state_->is_open;
}

bool Query::fetch() {
  if (!state_->is_open) return false;
  bool has_row = false;
  // Taken out so that it counts for one call only; later calls must ask the statement for the next
  // row.
  const std::optional<bool> first = std::exchange(state_->has_first_row, std::nullopt);
  const bool done = state_->session.attempt([&] { has_row = first ? *first : state_->statement->fetch(); });
  if (has_row) return true;
  if (done)
    state_->session.note(100);
  else
    keep_unchecked_error(state_->session.sqlerrtext());
  close();
  return false;
}

void Query::close() {
  // fetch() has already closed the query after the last row or an error, so a further call does
  // nothing.
  if (!state_->is_open) return;
  state_->is_open = false;
  state_->statement->close();
}

// These four don't check for a statement, so call them only after fetch() has returned true.
bool Query::is_null(int column) const { return state_->statement->is_null(column); }
std::string_view Query::text(int column) const { return state_->statement->text(column); }
qint64 Query::integer(int column) const { return state_->statement->integer(column); }
Value Query::value(int column) const { return state_->statement->value(column); }
