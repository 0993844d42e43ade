// Sets up this installation: the program's own database, and the settings beside it.
#pragma once

#include "runtime/values/value.h"

// Sets up the database engine. The first start also creates the settings and the program's own database,
// unless the connection profiles offer only other databases. It chooses the first password of "admin" for
// this database, shows it in the terminal and keeps it in the settings. Returns "", or what went wrong.
//
// Call this before anything uses a database.
Text preparar_instalacion();
