// Whether a database has what the program works with.
#pragma once

#include "runtime/values/fault.h"

class Connection;

// Names the tables and columns that a database of another version lacks. What it has beyond them does no
// harm.
Fault revisar_columnas(Connection& bd);
