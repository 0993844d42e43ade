// What older versions and other programs leave in the books.
#pragma once

#include "runtime/values/fault.h"

class Connection;

// Mends it, all or nothing, and commits. In order already, it costs no more than a look.
Fault f_correcciones_datos_bd(Connection& bd);
