// Queries for the rows and columns that the archives contain.
#pragma once

#include "runtime/values/value.h"

// Return a query for the columns of a table that a backup contains. Columns that an office has added to its
// tables are left out. Version 1 contains only the columns of the program's first version.
Text f_query_backup_version2(const Text& as_tabla);
Text f_query_backup_version1(const Text& as_tabla);

// Returns a query for the rows of one company; "" if its archive lacks the table. Parties (customers and
// suppliers) are included if a document of the company names them.
Text f_query_exportacion_version_2(const Text& as_id, const Text& as_tabla);
