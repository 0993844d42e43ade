// Checks whether a database has the tables, columns and indexes that the program needs.
#pragma once

#include <QStringList>

#include "runtime/values/fault.h"

class Connection;

// The columns that the program's schema gives to a table, in the order of the archives.
QStringList columnas_de(const Text& tabla);
// The columns that an office has added to the program's tables for itself, such as "documentos.zona".
QStringList columnas_ajenas(Connection& bd);

// Adds the tables, columns and indexes that came into the program after the database was made. The fault
// names those that can't be added. If the database lacks a table that the program has always had, it belongs
// to another program: then nothing is added, and the fault names all that is missing. Columns that only the
// database has do no harm.
Fault completar_tablas(Connection& bd);
