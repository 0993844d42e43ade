// Makes new databases after schema/schema.sql, which is built into the program.
#include "runtime/database/schema.h"

#include <QFile>

#include "runtime/database/session.h"

namespace {

QStringList statements() {
  QFile file(":/schema/schema.sql");
  if (!file.open(QFile::ReadOnly)) return {};
  return QString::fromUtf8(file.readAll()).split(";\n", Qt::SkipEmptyParts);
}

QString fill(const QString& path) {
  Connection connection;
  attempt(connection, [&](Connection::Session& session) { session.create(path); });
  for (const QString& statement : statements())
    if (connection.sqlcode() == 0) connection.execute(statement);
  if (connection.sqlcode() == 0) connection.commit();
  return connection.sqlerrtext().text();
}

}  // namespace

// The file takes its name when it is complete: an interrupted start leaves no half database.
QString create_database(const QString& path) {
  const QString unfinished = path + ".new";
  QFile::remove(unfinished);
  if (const QString error = fill(unfinished); !error.isEmpty()) {
    QFile::remove(unfinished);
    return error;
  }
  return QFile::rename(unfinished, path) ? "" : "Ya existe el archivo \"" + path + "\".";
}
