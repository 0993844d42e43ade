// Creates databases with the program's tables, as schema/schema.sql defines them.
#pragma once

#include <functional>

#include "runtime/database/connection.h"

// Returns the statements of schema/schema.sql in their order, without comments. Each begins with its verb,
// such as "CREATE TABLE notas (".
const QStringList& schema_statements();

// Creates a database with the program's tables, all empty. Returns "", or why it failed.
[[nodiscard]] QString create_database(const QString& path);

// Creates a database faster, for benchmarks and tests, which can create the file again at any time: commits
// don't wait for the disk, and `fill` writes its many rows before the tables get their keys.
[[nodiscard]] QString create_passing_database(const QString& path,
                                              const std::function<bool(Connection&)>& fill);
