// What a connection holds of the client library: its attachment, its transactions and its prepared
// statements, and how the last operation ended.
//
// A lost connection is opened again by the next statement. What the lost transaction had written is gone, and
// nothing else is accepted until the program ends that transaction, so that no half of a save is ever
// committed.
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

  // Runs what may fail; false after an error, which is noted.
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
  // The same for what can be begun again: where it finds the connection broken and nothing is lost with it,
  // it goes on over a new one.
  template <class Work>
  bool attempt_again(Work&& work) {
    return attempt(work) || (was_lost_ && !has_lost_work_ && !is_in_snapshot() && attempt(work));
  }
  // As Connection tells them.
  int sqlcode() const { return sqlcode_; }
  const Text& sqlerrtext() const { return sqlerrtext_; }
  void note(int sqlcode, const Text& message);
  void note(int sqlcode) {
    if (sqlcode_ < 0 && is_in_snapshot()) return;  // what is read there is whole or it isn't
    if (sqlcode_ < 0) sqlerrtext_ = Text();
    sqlcode_ = sqlcode;
  }
  bool was_locked() const { return sqlcode_ < 0 && was_locked_; }
  bool was_refused() const { return sqlcode_ < 0 && was_refused_; }
  const Violation& violation() const { return violation_; }

  void attach(const QString& database, const QString& user, const QString& password);
  // A new and empty file. One for passing use leaves it to the system when its pages reach the disk.
  void create(const QString& database, bool is_passing);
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

  // From now on reads wait for what others are writing, or no longer.
  void wait_for_writers(bool wait) { waits_for_writers_ = wait; }

  // A prepared statement, to be given back when nobody reads from it any more.
  std::unique_ptr<Statement> take(const QString& sql);
  void give_back(const QString& sql, std::unique_ptr<Statement> statement);
  void forget_plans() { idle_.clear(); }
  QString others_than(const Session& second);

  int execute(Statement& statement, const std::vector<Value>& arguments, int rows = 1);
  // Up to its first row, for only then the library asks the server; false without one.
  bool open(Statement& statement, const std::vector<Value>& arguments);

  // For tests: an error that it tells before a statement runs or a transaction is committed is the
  // database's.
  std::function<Fault()> disturbance;
  std::function<void(const QString& sql)> listener;  // for tests, too: of what is prepared

 private:
  // Unswept: from now on the database doesn't sweep by itself. Swept: it does so now, before it opens.
  enum class As { Existing, Unswept, Swept, New, Passing };
  void open(As as);
  void open_apart(As as) const;
  void attach();
  void reopen();
  void end(const QByteArray& attachment);
  Firebird::ITransaction& transaction(bool only_reads);
  Firebird::ITransaction& transaction_for(Statement& statement);
  using Kind = std::vector<unsigned char>;
  void begin_work(const Kind& reserved = {});
  client::Handle<Firebird::ITransaction> begin(const Kind& kind, unsigned char patience);
  client::Handle<Firebird::ITransaction> start(const Kind& kind,
                                               unsigned char patience);  // on this connection only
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
  bool was_locked_ = false;   // the last error was a row that another connection kept
  bool was_refused_ = false;  // or a rule of the data, which the same statement would break again
  bool was_lost_ = false;     // or the end of the connection
  Violation violation_;

  client::Status status_;
  QString database_, user_, password_;
  Line line_;
  RoomToGrow room_;
  std::unique_ptr<Claim> claim_;
  client::Handle<Firebird::IAttachment> attachment_;
  QByteArray number_;  // of the attachment, also when it broke
  // Work is what was written or locked, and is lost with the connection. What is only read while there is
  // none has a transaction of its own. It may stay open for weeks: the database needn't keep for it what
  // others replace.
  client::Handle<Firebird::ITransaction> work_, snapshot_, reading_, waiting_;
  std::unordered_multimap<QString, std::unique_ptr<Statement>> idle_;
  int snapshots_ = 0;
  bool waits_for_writers_ = false;            // who reads, until they commit or undo it
  bool has_lost_work_ = false;                // with a connection that broke
  std::optional<client::Error> unreachable_;  // how the last reopening failed
  QDeadlineTimer rest_;                       // until the next one
  QByteArray work_number_;                    // by which the database knows the present transaction
  QByteArray in_doubt_;                       // and one whose commit was never answered
};
