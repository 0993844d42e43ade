// Which rows and columns of the tables the archives carry.
#pragma once

#include "runtime/values/value.h"

// The statements whose columns are those of a table's file: all that the program knows, whatever an office
// has added to its own, or the first ones, which the first version knew.
Text f_query_backup_version2(const Text& as_tabla);
Text f_query_backup_version1(const Text& as_tabla);

// The rows of one company; "" for a table that its archive doesn't carry. Customers and suppliers go along
// when one of its documents names them.
Text f_query_exportacion_version_2(const Text& as_id, const Text& as_tabla);
