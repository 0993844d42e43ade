// The program's tables, after schema/schema.sql, and new databases with them.
#pragma once

#include <functional>

#include "runtime/database/connection.h"

// What makes them, in its order and without the comments. Each begins with its verb: "CREATE TABLE notas (".
const QStringList& schema_statements();

// Makes a database with the program's empty tables. The answer is empty, or tells why there is none.
[[nodiscard]] QString create_database(const QString& path);

// The same for measures and tests, which can make it again at any time: `fill` writes rows in great number
// before the tables get their keys, and commits don't wait for the disk.
[[nodiscard]] QString create_passing_database(const QString& path,
                                              const std::function<bool(Connection&)>& fill);
