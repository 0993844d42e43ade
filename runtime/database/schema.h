// New databases.
#pragma once

#include <QString>

// Makes a database with the program's empty tables. The answer is empty, or tells why there is none.
QString create_database(const QString& path);
