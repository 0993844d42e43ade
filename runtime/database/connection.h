// A connection to the database, with one transaction for everything that is written over it.
//
// Statements name their arguments (`:empresa`). Callers pass the values in the order in which the names first
// appear; they are always bound, never pasted into the text. After every operation fault() returns what went
// wrong, and sqlcode() is 100 if there was no row.
//
// The layers of this folder, each of which uses only those before it: client < statement < session < query <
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

  // Takes `ConnectString='<source>;USER=<user>;PASSWORD=<password>'`. The source is one of the computer's
  // data sources (odbc.ini) or the program's own database.
  [[nodiscard]] bool connect(const Text& connect_text);
  // `database` is a path or server:path.
  [[nodiscard]] bool open(const QString& database, const QString& user, const QString& password);
  bool disconnect();
  bool is_connected() const;

  Fault commit();  // after an error nothing is stored or locked any more, unless is_in_doubt()
  void rollback();
  // Whether the transaction has written or locked anything, so that others may be waiting for it.
  bool has_work() const;
  // Whether the connection broke during a commit, and the database can't be asked yet whether the data were
  // stored. commit() asks again, rollback() gives up.
  bool is_in_doubt() const;

  // A sweep removes what rolled back transactions have left in the tables. The database would start one by
  // itself while somebody works, and with large books this user would wait a minute. sweep_when_asked_only()
  // turns these automatic sweeps off for good, if the connection's user owns the database.
  void sweep_when_asked_only();
  Fault sweep();

  // Rolls back the current transaction and begins one during which nobody else can write into these tables.
  // Others wait, and get an error after ten seconds. Fails if somebody has written to them and not committed
  // yet.
  Fault reserve(const std::vector<Text>& tables);
  // Returns who else is connected to the database: "ana en la computadora caja". Empty if there is nobody
  // else; `second`, the program's other connection, doesn't count.
  Text others_than(const Connection& second);

  // Whether another connection may have written something that isn't committed yet. Also true while it reads
  // a report, and for some time after it was killed during a save.
  bool others_write();

  // Makes the database plan all statements anew, also those that ran before. Call it after another connection
  // has updated the statistics of the indexes, because faster plans may now be possible.
  void forget_plans();

  int sqlcode() const;
  Fault fault() const;  // the error of the last operation; finding no row isn't an error
  // What went wrong, first in the user's words, then in the database's own.
  const Text& sqlerrtext() const;
  // Whether the last operation failed because another workstation had locked a row. The same statement may
  // succeed a moment later.
  bool was_locked() const;
  // Whether the last operation failed because a rule of the data forbids it, for example because other rows
  // refer to the row to be deleted, or because the database's user lacks the right. The same statement would
  // fail again.
  bool was_refused() const;
  // Which rule of the data the last failed operation broke, also for missing and duplicate values, which
  // was_refused() doesn't report. Rule::None after any other error. This remains known after rollback().
  const Violation& violation() const;

  // Reads one row into variables:
  //
  //   bd.select("SELECT nombre FROM empresas WHERE id_empresa = :id", id).into(nombre);
  //
  // If there is no row, or an error, the variables keep their values. More than one row is an error.
  class Selection {
   public:
    // Returns whether a row was read.
    template <class... T>
    bool into(T&... targets) {
      if (row_.size() < sizeof...(T)) return false;
      std::size_t i = 0;
      ((targets = T(row_[i++])), ...);
      return true;
    }
    // Returns the row's first value, or `other` if there is no row.
    Value value_or(const Value& other) const { return row_.empty() ? other : row_.front(); }
    const std::vector<Value>& values() const { return row_; }  // one for each column of the query

   private:
    friend class Connection;
    std::vector<Value> row_;
  };
  template <class... A>
  Selection select(const QString& sql, const A&... arguments) {
    return select_row(sql, {Value(arguments)...});
  }

  // Like select(), but if somebody has written the row and not committed yet, waits until he commits or rolls
  // back. After one second this fails, and was_locked() is true. That also happens with rows that this
  // connection itself has written and not committed.
  template <class... A>
  Selection select_after_writers(const QString& sql, const A&... arguments) {
    return select_row_after_writers(sql, {Value(arguments)...});
  }

  // Runs an INSERT, UPDATE, DELETE or any other statement. Returns the number of rows that it touched, or -1
  // after an error.
  template <class... A>
  [[nodiscard]] int execute(const QString& sql, const A&... arguments) {
    return execute_with(sql, {Value(arguments)...});
  }
  [[nodiscard]] int execute_with(const QString& sql, const std::vector<Value>& arguments);
  // Runs the statement for many rows at once: `arguments` holds the values of the first row, then those of
  // the second, and so on. See Query.
  [[nodiscard]] int execute_all(const QString& sql, const std::vector<Value>& arguments);
  // Runs one statement and commits the whole transaction. After an error nothing of the transaction is
  // stored.
  template <class... A>
  Fault execute_and_commit(const QString& sql, const A&... arguments) {
    return stored(execute(sql, arguments...) >= 0);
  }

  // Reads rows one after the other:
  //
  //   for (auto c = bd.cursor(sql, x); c.fetch(cuenta, nombre);) ...
  //
  // When fetch() has returned false, fault() tells whether that was an error or the end of the rows.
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

  // While a Snapshot exists, everything read on the connection comes from the same moment, so that a report
  // never sees half of what another workstation is saving. Nothing can be written meanwhile. Rows that
  // select() has read are remembered: selecting them again doesn't ask the database. An error stays in
  // fault() until the end, so that a caller who reads many things needs to check only once.
  class Snapshot {
   public:
    explicit Snapshot(Connection& connection);
    ~Snapshot();
    Snapshot(const Snapshot&) = delete;

   private:
    Connection& connection_;
  };

  bool reads_snapshot() const;

  // Lets a Query be made from a Connection: Query(bd, sql).
  operator Session&() { return *session_; }

  // For tests (tests/support/failing_statement.h): `disturbance` is called before every statement and commit.
  // A fault that it returns is treated as the database's error.
  void disturb(std::function<Fault()> disturbance);
  // For tests (tests/driver/consultas.h): `listener` gets the text of each statement that is prepared.
  void listen(std::function<void(const QString& sql)> listener);

 private:
  Fault stored(bool executed);
  Selection select_row(const QString& sql, const std::vector<Value>& arguments);
  Selection read_row(const QString& sql, const std::vector<Value>& arguments);
  Selection select_row_after_writers(const QString& sql, const std::vector<Value>& arguments);
  Cursor open_cursor(const QString& sql, const std::vector<Value>& arguments);

  std::unique_ptr<Session> session_;
  // What select() has read in the current snapshot, by statement and arguments.
  QHash<std::pair<QString, ValueList>, Selection> known_;
};
