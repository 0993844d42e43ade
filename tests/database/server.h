// A Firebird server of a test's own, as an office with several workstations has one. It serves a copy of the
// ready database, or of another one, to the user SYSDBA with the password "a';b=c" and stands in this
// machine's data sources as "oficina".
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
  void stand_still(bool still = true);  // its machine goes on
  int port() const { return port_; }
  // Of its database, through whatever leads to it from this port.
  QString address(int port) const {
    return QString("localhost/%1:%2").arg(port).arg(folder_.filePath("libros.fdb"));
  }
  // As the program writes it for a profile.
  QString connect_text(const QString& password = "a';b=c", const QString& source = "oficina") const;

 private:
  QString address() const { return address(port_); }
  void make_user();

  QTemporaryDir folder_;
  int port_ = 0;
  QProcess process_;
};
