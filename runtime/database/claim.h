// Keeps a database file from those who don't share this program's locks.
#pragma once

#include <QTemporaryFile>

// The engine keeps its locks in the memory of one computer, for the programs of one user. Whoever opens the
// same file with others writes over pages that somebody has just stored, and nobody is told. The system ends
// a claim with its program. It can't tell other computers, which may reach the folder over the network: a
// file beside the database does.
class Claim {
 public:
  // To be made before the database is opened, and held until it is closed. Where another user or computer has
  // it, throws a client::Error that says who. A database on a server needs no claim, and gets none.
  explicit Claim(const QString& database);
  Claim(const QString& database, bool is_on_the_network);  // for tests, which have no such disk

 private:
  void refuse_other_users() const;
  // And other users, who may reach the same disk by another way.
  void refuse_other_computers(bool is_on_the_network);

  QFile file_;
  QTemporaryFile mark_;  // where other computers see it
};
