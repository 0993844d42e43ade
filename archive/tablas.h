// Queries for the rows and columns that the archives contain.
#pragma once

#include "runtime/values/value.h"

// Return a query for the columns in a table's file. Version 2 has all columns that the program knows, but
// none that an office has added to its tables. Version 1 has only those of the program's first version.
Text f_query_backup_version2(const Text& as_tabla);
Text f_query_backup_version1(const Text& as_tabla);

// Returns a query for the rows of one company; "" if its archive lacks the table. Parties (customers and
// suppliers) are included if a document of the company names them.
Text f_query_exportacion_version_2(const Text& as_id, const Text& as_tabla);
