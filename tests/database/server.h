// A Firebird server for tests, as in an office with several workstations. It serves a copy of a test database
// to the user SYSDBA with the password "a';b=c". Its data source is called "oficina".
#pragma once

#include <QProcess>
#include <QTemporaryDir>

#include "tests/support/database.h"

class Server {
 public:
  explicit Server(const QString& database = TestDatabase().path());
  ~Server() { stop(); }

  void start();
  void stop();
  void stand_still(bool still = true);  // the server answers no more, but its computer does
  int port() const { return port_; }
  // With a Cable's port, programs connect through the cable.
  QString address(int port) const {
    return QString("localhost/%1:%2").arg(port).arg(folder_.filePath("libros.fdb"));
  }
  // Returns the text with which a profile connects to the server.
  QString connect_text(const QString& password = "a';b=c", const QString& source = "oficina") const;

 private:
  QString address() const { return address(port_); }
  void make_user();

  QTemporaryDir folder_;
  int port_ = 0;
  QProcess process_;
};
