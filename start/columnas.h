// Whether a database has what the program works with.
#pragma once

#include <QStringList>

#include "runtime/values/fault.h"

class Connection;

// Names the tables and columns that a database of another version lacks. What it has beyond them does no
// harm.
Fault revisar_columnas(Connection& bd);

// The statements that make the indexes which it lacks, since they came into the program after it was made. An
// index changes no data: whoever finds one missing may add it.
QStringList indices_que_faltan(Connection& bd);
