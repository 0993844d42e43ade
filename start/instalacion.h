// Sets up this installation: the program's own database, and the settings beside it.
#pragma once

#include "runtime/values/value.h"

// Sets up the database engine. Call this before anything uses a database. Returns "", or what went wrong.
//
// The first start also creates the settings and the program's own database, and shows the first password of
// "admin" in the terminal. If the connection profiles offer only other databases, it creates none.
Text preparar_instalacion();
