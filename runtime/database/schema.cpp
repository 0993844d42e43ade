// Creates databases from schema/schema.sql, which is built into the program.
#include "runtime/database/schema.h"

#include <QFile>
#include <QRegularExpression>

#include "runtime/database/session.h"

namespace {

// Stops at the first statement that fails, so that the connection still holds that error for
// create(). The commit makes the tables visible to whatever runs next.
bool run(Connection& connection, const QStringList& statements) {
  for (const QString& statement : statements)
    if (connection.execute(statement) < 0) return false;
  return !connection.commit();
}

using Fill = std::function<bool(Connection&)>;

bool make(Connection& connection, const QString& path, const Fill& fill) {
  const QStringList& statements = schema_statements();
  const QStringList tables = statements.filter("CREATE TABLE ");
  const bool is_temporary = fill != nullptr;
  Session& session = connection;
  // mid() skips as many statements as there are tables, so schema.sql must list all its CREATE
  // TABLE statements first: with 3 tables, the second run starts at index 3.
  return session.attempt([&] { session.create(path, is_temporary); }) && run(connection, tables) &&
         (!fill || fill(connection)) && run(connection, statements.mid(tables.size()));
}

// The file gets its name only when it is complete, so that an interrupted start leaves no unfinished
// database.
QString create(const QString& path, const Fill& fill) {
  const QString unfinished = path + ".new";
  QFile::remove(unfinished);
  QString error;
  {
    // Lives only in this block, because the database must be closed before its file is renamed or
    // removed.
    Connection connection;
    if (!make(connection, unfinished, fill)) error = connection.sqlerrtext().text();
  }
  // QFile::rename() doesn't overwrite, so a database that already exists at `path` stays untouched
  // and the new one is removed.
  if (error.isEmpty() && !QFile::rename(unfinished, path)) error = "No se puede escribir \"" + path + "\".";
  if (!error.isEmpty()) QFile::remove(unfinished);
  return error;
}

}  // namespace

const QStringList& schema_statements() {
  static const QStringList statements = [] {
    QFile schema(":/schema/schema.sql");
    if (!schema.open(QFile::ReadOnly)) qFatal("%s isn't built in", qUtf8Printable(schema.fileName()));
    // Matches empty lines and whole-line comments only; a comment behind code stays in its
    // statement.
    const QRegularExpression comments("^(--.*)?\n", QRegularExpression::MultilineOption);
    return QString::fromUtf8(schema.readAll()).remove(comments).split(";\n", Qt::SkipEmptyParts);
  }();
  return statements;
}

QString create_database(const QString& path) { return create(path, nullptr); }

QString create_passing_database(const QString& path, const Fill& fill) { return create(path, fill); }
