// One connection to the database with its shared transaction, and the statements that run on it.
//
// Arguments are named in the statement (`:empresa`) and given in the order in which the names first appear;
// they are always bound, never pasted. After every operation fault() tells what went wrong, sqlcode() 100
// when there was no row.
//
// The folder's highest floor but for the making of new databases: client < statement < session < query <
// connection < schema.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "runtime/database/violation.h"
#include "runtime/values/fault.h"
#include "runtime/values/value_list.h"

class Query;
class Session;

class Connection {
 public:
  Connection();
  ~Connection();
  Connection(const Connection&) = delete;

  // `ConnectString='<source>;USER=<user>;PASSWORD=<password>'`; the source is looked up in the machine's
  // data sources, or names the program's own database.
  [[nodiscard]] bool connect(const Text& connect_text);
  // A database by its path or server:path.
  [[nodiscard]] bool open(const QString& database, const QString& user, const QString& password);
  bool disconnect();
  bool is_connected() const;

  Fault commit();  // after an error nothing is stored or locked any more, unless it is in doubt
  void rollback();
  // Something was written or locked, and others may wait for it.
  bool has_work() const;
  // The connection broke while it committed, and the database can't be asked yet whether the data arrived.
  // commit() asks again, rollback() gives up.
  bool is_in_doubt() const;

  // What transactions that were undone have left in the tables goes with a sweep. By itself the database
  // would begin it in the middle of somebody's work, who waits a minute when the books are large: it does so
  // no more once its owner has said so here.
  void sweep_when_asked_only();
  Fault sweep();

  // Begins work during which nobody else writes into these tables, up to its commit or rollback: others wait,
  // and are told so after ten seconds. Refused while somebody has written there and not committed yet.
  Fault reserve(const std::vector<Text>& tables);
  // Who else is connected to the database: "ana en la computadora caja". Empty when that is only `second`,
  // the program's other connection.
  Text others_than(const Connection& second);

  // Once another connection has measured the indexes: statements that ran before look for a new way to their
  // rows.
  void forget_plans();

  int sqlcode() const;
  Fault fault() const;  // of the last operation; finding no row is none
  // What went wrong, first in the user's words, then in the database's own.
  const Text& sqlerrtext() const;
  // Whether that was a row that another workstation kept locked: the same statement may work a moment later.
  bool was_locked() const;
  // Whether a rule of the data forbade it: others use the row. The same statement would be refused again.
  bool was_refused() const;
  // Which rule that was, or another one that names a column or table.
  const Violation& violation() const;

  // Reads one row into variables: bd.select("SELECT nombre FROM empresas WHERE id_empresa = :id",
  // id).into(nombre). Without a row, or on an error, they keep what they held. More than one row is an error.
  class Selection {
   public:
    // True when a row was read.
    template <class... T>
    bool into(T&... targets) {
      if (row_.size() < sizeof...(T)) return false;
      std::size_t i = 0;
      ((targets = T(row_[i++])), ...);
      return true;
    }
    // The row's first value, or the other one without a row.
    Value value_or(const Value& other) const { return row_.empty() ? other : row_.front(); }
    const std::vector<Value>& values() const { return row_; }  // of all its columns

   private:
    friend class Connection;
    std::vector<Value> row_;
  };
  template <class... A>
  Selection select(const QString& sql, const A&... arguments) {
    return select_row(sql, {Value(arguments)...});
  }

  // The same, but a row that others have written is waited for until they have committed it or undone it.
  // After a second that ends as with a locked one. What this connection itself has written is in its way,
  // too.
  template <class... A>
  Selection select_settled(const QString& sql, const A&... arguments) {
    return select_settled_row(sql, {Value(arguments)...});
  }

  // Runs an INSERT, UPDATE, DELETE or any other statement; the number of rows it touched, -1 on an error.
  template <class... A>
  [[nodiscard]] int execute(const QString& sql, const A&... arguments) {
    return execute_with(sql, {Value(arguments)...});
  }
  [[nodiscard]] int execute_with(const QString& sql, const std::vector<Value>& arguments);
  // The same for each of many rows, whose arguments stand one behind the other: see Query.
  [[nodiscard]] int execute_all(const QString& sql, const std::vector<Value>& arguments);
  // The same, stored at once with what the transaction holds already. After an error nothing of it is.
  template <class... A>
  Fault execute_and_commit(const QString& sql, const A&... arguments) {
    return stored(execute(sql, arguments...) >= 0);
  }

  // Rows one after the other: for (auto c = bd.cursor(sql, x); c.fetch(cuenta, nombre);) ...
  // After the last fetch fault() tells an error from the end of the rows.
  class Cursor {
   public:
    template <class... T>
    bool fetch(T&... targets) {
      if (!next()) return false;
      int i = 0;
      ((targets = T(value(i++))), ...);
      return true;
    }
    Cursor(Cursor&&) noexcept;
    ~Cursor();

   private:
    friend class Connection;
    explicit Cursor(std::unique_ptr<Query> query);
    bool next();
    Value value(int column) const;
    std::unique_ptr<Query> query_;
  };
  template <class... A>
  Cursor cursor(const QString& sql, const A&... arguments) {
    return open_cursor(sql, {Value(arguments)...});
  }

  // While one exists, everything read on the connection comes from one read-only snapshot, so that a report
  // never sees half of what another workstation is saving. Nothing can be written meanwhile. A row that was
  // selected is known until the end: selecting it again asks nobody. An error stays in fault() as long:
  // whoever has read many things asks once.
  class Snapshot {
   public:
    explicit Snapshot(Connection& connection);
    ~Snapshot();
    Snapshot(const Snapshot&) = delete;

   private:
    Connection& connection_;
  };

  bool reads_snapshot() const;

  // Queries run on it: Query(bd, sql).
  operator Session&() { return *session_; }

  // For tests (tests/support/failing_statement.h): asked before every statement and commit, and what it
  // answers is taken for the database's error.
  void disturb(std::function<Fault()> disturbance);
  // For tests (tests/driver/consultas.h): hears the text of each statement that is prepared.
  void listen(std::function<void(const QString& sql)> listener);

 private:
  Fault stored(bool executed);
  Selection select_row(const QString& sql, const std::vector<Value>& arguments);
  Selection read_row(const QString& sql, const std::vector<Value>& arguments);
  Selection select_settled_row(const QString& sql, const std::vector<Value>& arguments);
  Cursor open_cursor(const QString& sql, const std::vector<Value>& arguments);

  std::unique_ptr<Session> session_;
  QHash<std::pair<QString, ValueList>, Selection> known_;  // of a snapshot, by statement and arguments
};
