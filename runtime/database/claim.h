// Prevents two programs that don't share their locks from opening the same database file.
#pragma once

#include <QTemporaryFile>

// The engine keeps its locks in memory that only the programs of one user on one computer share. If another
// user or computer opened the same file, each would overwrite pages that the other has just stored, and
// nobody would notice. On this computer a claim is a lock on the file, which the system releases when the
// program ends, even by a crash. Other computers, which may reach the folder over the network, don't always
// see that lock, so a claim also puts a file beside the database.
class Claim {
 public:
  // Create it before the database is opened, and keep it until the database is closed. Throws a client::Error
  // that names the other user or computer if one has the file open. Does nothing for a database on a server,
  // which needs no claim.
  explicit Claim(const QString& database);
  Claim(const QString& database, bool is_on_the_network);  // for tests, which have no network disk

  bool is_shared() const;  // whether another program on this computer has the database open

 private:
  QList<QByteArray> users() const;
  void refuse_other_users() const;
  // Also refuses users of this computer who have mounted the same disk in another way: refuse_other_users()
  // may not see their locks.
  void refuse_other_computers(bool is_on_the_network);

  QFile file_;
  QTemporaryFile mark_;  // the file beside the database that tells other computers who uses it
};
