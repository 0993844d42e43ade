// What a Connection holds of the client library: its attachment (the library's word for a connection), its
// transactions and its prepared statements. Also remembers how the last operation ended.
//
// The next statement opens a lost connection again. But if its transaction had written or locked anything,
// that is gone, and all statements fail until the program ends the transaction with commit() or rollback().
// Otherwise the second half of a save could be committed without the first.
#pragma once

#include <QDeadlineTimer>
#include <functional>
#include <optional>
#include <unordered_map>

#include "runtime/database/claim.h"
#include "runtime/database/engine.h"
#include "runtime/database/line.h"
#include "runtime/database/statement.h"
#include "runtime/values/fault.h"

class Session {
 public:
  ~Session() { detach(); }

  // Runs `work`. Returns false if it throws a database error; sqlcode(), sqlerrtext() and violation() then
  // describe it.
  template <class Work>
  bool attempt(Work&& work) {
    const Line::Wait wait(line_);
    try {
      work();
      note(0);
      return true;
    } catch (const client::Error& error) {
      note(error);
      return false;
    }
  }
  // Like attempt(), but for work that can be repeated: if the connection is broken, runs `work` again over a
  // new one. If written rows or a snapshot were lost, `work` isn't repeated.
  template <class Work>
  bool attempt_again(Work&& work) {
    return attempt(work) || (was_lost_ && !has_lost_work_ && !is_in_snapshot() && attempt(work));
  }
  // See the functions of the same names in Connection.
  int sqlcode() const { return sqlcode_; }
  const Text& sqlerrtext() const { return sqlerrtext_; }
  void note(int sqlcode, const Text& message);
  void note(int sqlcode) {
    // Within a snapshot a success doesn't clear an earlier error, so that the caller can ask once, at the
    // end, whether everything was read.
    if (sqlcode_ < 0 && is_in_snapshot()) return;
    if (sqlcode_ < 0) sqlerrtext_ = Text();
    sqlcode_ = sqlcode;
  }
  bool was_locked() const { return sqlcode_ < 0 && was_locked_; }
  bool was_refused() const { return sqlcode_ < 0 && was_refused_; }
  const Violation& violation() const { return violation_; }

  void attach(const QString& database, const QString& user, const QString& password);
  // Creates a new, empty database file. If `is_temporary`, as for tests and benchmarks, commits don't wait
  // until the disk has written.
  void create(const QString& database, bool is_temporary);
  void detach() noexcept;
  bool is_attached() const { return attachment_ != nullptr; }

  void sweep_when_asked_only();
  void sweep() const { open_apart(As::Swept); }

  void reserve(const std::vector<Text>& tables);
  void commit();
  void rollback();
  bool has_work() const { return work_ != nullptr; }
  bool is_in_doubt() const { return !in_doubt_.isEmpty(); }
  void enter_snapshot() {
    if (!is_in_snapshot()) note(0);
    ++snapshots_;
  }
  bool is_in_snapshot() const { return snapshots_ > 0; }
  void leave_snapshot() noexcept;

  // Sets whether reads wait for rows that others have written but not yet committed or rolled back.
  void wait_for_writers(bool wait) { waits_for_writers_ = wait; }

  // Returns a prepared statement. The caller gives it back after reading its rows.
  std::unique_ptr<Statement> take(const QString& sql);
  void give_back(const QString& sql, std::unique_ptr<Statement> statement);
  void forget_plans() { idle_.clear(); }
  QString others_than(const Session& second);
  bool others_write();

  int execute(Statement& statement, const std::vector<Value>& arguments, int rows = 1);
  // Runs a query and fetches its first row, because only then does the library ask the server and notice
  // errors. Returns false if there is no row.
  bool open(Statement& statement, const std::vector<Value>& arguments);

  // For tests: called before each statement and commit. A fault that it returns is treated as the database's
  // error.
  std::function<Fault()> disturbance;
  std::function<void(const QString& sql)> listener;  // for tests: gets each new statement

 private:
  // How open() opens the database. Unswept: turns automatic sweeps off for good (see
  // sweep_when_asked_only()). Swept: sweeps it first. New and Temporary: creates it (see create()).
  enum class As { Existing, Unswept, Swept, New, Temporary };
  void open(As as);
  void open_apart(As as) const;
  void attach();
  void reopen();
  void end(const QByteArray& attachment);
  bool is_file() const;
  Firebird::ITransaction& transaction(bool only_reads);
  Firebird::ITransaction& transaction_for(Statement& statement);
  using Kind = std::vector<unsigned char>;
  void begin_work(const Kind& reserved = {});
  client::Handle<Firebird::ITransaction> begin(const Kind& kind, unsigned char patience);
  // The same as begin(), but doesn't open a lost connection again.
  client::Handle<Firebird::ITransaction> start(const Kind& kind, unsigned char patience);
  void undo() noexcept;
  void settle_doubt(const client::Error& unless_stored);
  bool is_committed(const QByteArray& transaction);
  void disturb() const;
  void drop() noexcept;
  void note(const client::Error& error);
  QString who_keeps_it(const QString& transaction);
  QString who(const QString& attachments, const std::vector<Value>& arguments);

  int sqlcode_ = 0;
  Text sqlerrtext_;
  bool was_locked_ = false;   // the last operation failed because another connection had locked a row
  bool was_refused_ = false;  // the last operation broke a rule of the data, and would do so again
  bool was_lost_ = false;     // the last operation failed because the connection was lost
  Violation violation_;

  client::Status status_;
  QString database_, user_, password_;
  Line line_;
  RoomToGrow room_;
  std::unique_ptr<Claim> claim_;
  client::Handle<Firebird::IAttachment> attachment_;
  // The number that the database has given to this connection. It is kept when the connection breaks, because
  // attach() then needs it to end the broken connection on the server.
  QByteArray number_;
  // The open transactions. `work_` has written or locked rows; if the connection breaks, the database undoes
  // this. `snapshot_` runs all queries while a Snapshot exists. `waiting_` runs queries that wait for
  // writers, and `reading_` all others until `work_` begins. Both may stay open for weeks, because the
  // database needn't keep old versions of rows for them.
  client::Handle<Firebird::ITransaction> work_, snapshot_, reading_, waiting_;
  std::unordered_multimap<QString, std::unique_ptr<Statement>> idle_;
  int snapshots_ = 0;
  bool waits_for_writers_ = false;            // whether reads wait for uncommitted rows
  bool has_lost_work_ = false;                // work_ was lost; statements fail until commit() or rollback()
  std::optional<client::Error> unreachable_;  // why the last attempt to reconnect failed
  QDeadlineTimer rest_;                       // until this ends, no attempt to reconnect is made
  QByteArray work_number_;                    // the number that the database has given to work_
  QByteArray in_doubt_;                       // the number of a transaction whose commit wasn't answered
};
