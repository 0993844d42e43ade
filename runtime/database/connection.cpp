// Connections: single rows, statements and loops on top of Query.
#include "runtime/database/connection.h"

#include "runtime/database/faults.h"
#include "runtime/database/query.h"
#include "runtime/database/session.h"
#include "runtime/database/sources.h"

Connection::Connection() : session_(new Session) {}
// Defined here, where Session is a complete type: the header only declares it, and a unique_ptr
// can't delete an incomplete type.
Connection::~Connection() = default;

bool Connection::connect(const Text& connect_text) {
  const DataSource source = read_connect_text(connect_text.text());
  if (source.database.isEmpty()) {
    session_->note(-1, "No existe el origen de datos \"" + source.text +
                           "\" en esta computadora. Debe decir \"DSN=\" y el nombre de una sección de "
                           "/etc/odbc.ini o de ~/.odbc.ini que tenga la línea \"Database=\".");
    return false;
  }
  if (!open(source.database, source.user, source.password)) return false;
  // The query is neither executed nor fetched; it only has to be valid here. A database where it
  // isn't, for instance because it has no such table, is closed again and counts as not connected.
  if (Query(*this, "SELECT id FROM parametros").is_valid()) return true;
  session_->detach();
  return false;
}

bool Connection::open(const QString& database, const QString& user, const QString& password) {
  if (session_->attempt([&] { session_->attach(database, user, password); })) return true;
  session_->detach();
  return false;
}

bool Connection::disconnect() {
  if (!is_connected()) {
    session_->note(-1, "No conectado");
    return false;
  }
  session_->detach();
  // Comes last, so that a successful disconnect leaves code 0 and not the code of an earlier
  // operation.
  session_->note(0);
  return true;
}

bool Connection::is_connected() const { return session_->is_attached(); }

// While a commit is in doubt, the check for unchecked errors is skipped, because a rollback would
// give up the question whether the data were stored.
Fault Connection::commit() {
  // The data to be committed may depend on a read that failed.
  if (const Fault unchecked = is_in_doubt() ? Fault() : take_unchecked_error()) {
    rollback();
    // Noted after the rollback, which is an operation of its own and may change the session's code
    // and text. The caller must find the error of the failed read here.
    session_->note(-1, unchecked.text());
    return unchecked;
  }
  return session_->attempt([&] { session_->commit(); }) ? Fault() : Fault(sqlerrtext());
}

void Connection::rollback() {
  session_->attempt([&] { session_->rollback(); });
}

Fault Connection::stored(bool executed) {
  // The error text is taken before the rollback below, which may replace it. A failed commit is
  // rolled back as well.
  const Fault fault = executed ? commit() : Fault(sqlerrtext());
  if (fault) rollback();
  return fault;
}

bool Connection::has_work() const { return session_->has_work(); }

bool Connection::is_in_doubt() const { return session_->is_in_doubt(); }

void Connection::sweep_when_asked_only() {
  session_->attempt([&] { session_->sweep_when_asked_only(); });
}

Fault Connection::sweep() {
  return session_->attempt([&] { session_->sweep(); }) ? Fault() : Fault(sqlerrtext());
}

Fault Connection::reserve(const std::vector<Text>& tables) {
  return session_->attempt([&] { session_->reserve(tables); }) ? Fault() : Fault(sqlerrtext());
}

Text Connection::others_than(const Connection& second) {
  QString others;
  session_->attempt([&] { others = session_->others_than(*second.session_); });
  return others;
}

bool Connection::others_write() {
  // Stays true if the question fails, so that an error counts as somebody writing.
  bool they_do = true;
  session_->attempt([&] { they_do = session_->others_write(); });
  return they_do;
}

void Connection::forget_plans() { session_->forget_plans(); }

// A caller that asks for the error handles it, so it needn't be shown later: see keep_unchecked_error().
int Connection::sqlcode() const {
  // Only negative codes are errors. With 0 or 100, an unchecked error of an earlier statement
  // stays noted, and commit() still finds it.
  if (session_->sqlcode() < 0) forget_unchecked_error();
  return session_->sqlcode();
}
Fault Connection::fault() const { return sqlcode() < 0 ? Fault(session_->sqlerrtext()) : Fault(); }
const Text& Connection::sqlerrtext() const {
  (void)sqlcode();
  return session_->sqlerrtext();
}
bool Connection::was_locked() const { return sqlcode() < 0 && session_->was_locked(); }
// Unlike was_locked(), this and violation() don't go through sqlcode(), so asking them alone
// doesn't count as having checked the error.
bool Connection::was_refused() const { return session_->was_refused(); }
const Violation& Connection::violation() const { return session_->violation(); }

void Connection::disturb(std::function<Fault()> disturbance) {
  session_->disturbance = std::move(disturbance);
}

void Connection::listen(std::function<void(const QString& sql)> listener) {
  session_->listener = std::move(listener);
}

int Connection::execute_with(const QString& sql, const std::vector<Value>& arguments) {
  return Query(*this, sql).execute(arguments);
}

int Connection::execute_all(const QString& sql, const std::vector<Value>& arguments) {
  return Query(*this, sql).execute_all(arguments);
}

Connection::Selection Connection::select_row(const QString& sql, const std::vector<Value>& arguments) {
  if (!reads_snapshot()) return read_row(sql, arguments);
  const std::pair question(sql, ValueList{arguments});
  if (const auto known = known_.constFind(question); known != known_.cend()) {
    // A question that found no row is remembered too, as an empty selection. The code is set as
    // the first read left it: 100 without a row, otherwise 0.
    session_->note(known->row_.empty() ? 100 : 0);
    return *known;
  }
  const Selection selection = read_row(sql, arguments);
  if (session_->sqlcode() >= 0) known_.insert(question, selection);
  return selection;
}

// A second fetch proves that the row is the only one. With one row it ends in 100, which becomes
// 0, and the row is handed over. With two rows the code becomes -1, and if the second fetch itself
// fails, its error stays; both times the selection is empty.
Connection::Selection Connection::read_row(const QString& sql, const std::vector<Value>& arguments) {
  Selection selection;
  Query query(*this, sql);
  if (!query.open(arguments) || !query.fetch()) return selection;
  std::vector<Value> row;
  for (int i = 0; i < int(query.columns().size()); ++i) row.push_back(query.value(i));
  if (query.fetch())
    session_->note(-1, "La consulta debía dar un solo registro y dio varios.");
  else if (session_->sqlcode() == 100) {
    session_->note(0);
    selection.row_ = std::move(row);
  }
  return selection;
}

Connection::Selection Connection::select_row_after_writers(const QString& sql,
                                                           const std::vector<Value>& arguments) {
  // The waiting is a setting of the session, not of one statement, so it is switched off again
  // right after the read.
  session_->wait_for_writers(true);
  Selection selection = select_row(sql, arguments);
  session_->wait_for_writers(false);
  return selection;
}

Connection::Cursor Connection::open_cursor(const QString& sql, const std::vector<Value>& arguments) {
  auto query = std::make_unique<Query>(*this, sql);
  query->open(arguments);
  return Cursor(std::move(query));
}

Connection::Cursor::Cursor(std::unique_ptr<Query> query) : query_(std::move(query)) {}
Connection::Cursor::Cursor(Cursor&&) noexcept = default;
Connection::Cursor::~Cursor() = default;
bool Connection::Cursor::next() { return query_->fetch(); }
Value Connection::Cursor::value(int column) const { return query_->value(column); }

bool Connection::reads_snapshot() const { return session_->is_in_snapshot(); }

Connection::Snapshot::Snapshot(Connection& connection) : connection_(connection) {
  connection.session_->enter_snapshot();
}

Connection::Snapshot::~Snapshot() {
  connection_.session_->leave_snapshot();
  // Asked after leaving: if an outer Snapshot still exists, the remembered rows remain valid.
  // After the last one they must go, because the data may change from then on.
  if (!connection_.reads_snapshot()) connection_.known_.clear();
}
