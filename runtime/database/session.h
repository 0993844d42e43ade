// The client library's side of a connection: its attachment, its transactions and its prepared statements.
//
// A lost connection is opened again by the next statement. What the lost transaction had written is gone, and
// nothing else is accepted until the program ends that transaction, so that no half of a save is ever
// committed.
#pragma once

#include <unordered_map>

#include "runtime/database/connection.h"
#include "runtime/database/statement.h"

class Connection::Session {
 public:
  ~Session() { detach(); }

  void attach(const QString& database, const QString& user, const QString& password);
  // A new and empty file. One for passing use leaves it to the system when its pages reach the disk.
  void create(const QString& database, bool is_passing);
  void detach() noexcept;
  bool is_attached() const { return attachment_ != nullptr; }

  void commit();
  void rollback();
  void enter_snapshot() { ++snapshots_; }
  bool is_in_snapshot() const { return snapshots_ > 0; }
  void leave_snapshot() noexcept;

  // A prepared statement, to be given back when nobody reads from it any more.
  std::unique_ptr<Statement> take(const QString& sql);
  void give_back(const QString& sql, std::unique_ptr<Statement> statement);
  void forget_plans() { idle_.clear(); }

  int execute(Statement& statement, const std::vector<Value>& arguments);
  void open(Statement& statement, const std::vector<Value>& arguments);

  // Whether the last error was a row that another connection kept locked.
  bool was_locked() const { return was_locked_; }
  void note(const client::Error& error);

 private:
  enum class As { Existing, New, Passing };
  void open(As as);
  Firebird::ITransaction& transaction();
  Firebird::ITransaction& transaction_for(const Statement& statement);
  client::Handle<Firebird::ITransaction> begin(std::initializer_list<unsigned char> kind);
  void drop() noexcept;

  client::Status status_;
  QString database_, user_, password_;
  client::Handle<Firebird::IAttachment> attachment_;
  client::Handle<Firebird::ITransaction> work_, snapshot_;
  std::unordered_multimap<QString, std::unique_ptr<Statement>> idle_;
  int snapshots_ = 0;
  bool has_written_ = false;    // in the present transaction
  bool has_lost_work_ = false;  // with a connection that broke
  bool was_locked_ = false;
};

// Runs what may fail; an error becomes the connection's.
template <class Work>
bool attempt(Connection& connection, Work&& work) {
  try {
    work(connection.session());
    connection.note(0);
    return true;
  } catch (const client::Error& error) {
    connection.session().note(error);
    connection.note(-1, error.message());
    return false;
  }
}
