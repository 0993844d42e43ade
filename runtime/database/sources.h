// Where a connect text leads: to the program's own database or to a data source of this machine.
#pragma once

#include <QString>

struct DataSource {
  QString database;  // a path or server:path; empty when the source is unknown
  QString text;      // the connect text up to the user
  QString user, password;
};

// Reads `ConnectString='<key>=<source>...;USER=<user>;PASSWORD=<password>'`.
DataSource read_connect_text(const QString& connect_text);

// The file that stands behind the data source of this name, instead of an entry in the machine's own list.
void set_own_database(const QString& source_name, const QString& path);
