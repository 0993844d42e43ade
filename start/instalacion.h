// What belongs to this installation: the program's own database, and the settings beside it.
#pragma once

#include "runtime/values/value.h"

// Makes ready the database engine and, at the first start, the settings and the database, unless the profiles
// lead elsewhere. The first password of "admin" is chosen with it, told in the terminal, and stays in the
// settings. The answer is "", or what went wrong.
//
// To be called before anything touches a database.
Text preparar_instalacion();
