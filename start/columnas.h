// Whether a database has what the program works with.
#pragma once

#include <QStringList>

#include "runtime/values/fault.h"

class Connection;

// Those that the program knows of a table, in the order in which archives carry them.
QStringList columnas_de(const Text& tabla);
// "documentos.zona": what an office has added to these tables for itself.
QStringList columnas_ajenas(Connection& bd);

// Adds the tables, columns and indexes that came into the program after the database was made, and names
// those that can't be added. Somebody else's books lack what there has always been: it names everything and
// adds nothing. What a database has beyond the program's columns does no harm.
Fault completar_tablas(Connection& bd);
