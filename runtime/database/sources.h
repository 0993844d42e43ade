// Finds the database that a connect text names: the program's own or a data source of this computer.
#pragma once

#include <QString>

struct DataSource {
  QString database;  // a path or server:path; empty when the source is unknown
  QString text;      // the part of the connect text before ";USER="
  QString user, password;
};

// Reads `ConnectString='<key>=<source>...;USER=<user>;PASSWORD=<password>'`.
DataSource read_connect_text(const QString& connect_text);

// Sets the file that a data source of this name stands for, whatever the computer's own list of sources says.
void set_own_database(const QString& source_name, const QString& path);
