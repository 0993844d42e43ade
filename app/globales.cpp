// Defines the only global variable whose value must be read from the system.
#include "app/globales.h"

#include "runtime/files/files.h"
#include "runtime/values/functions.h"

// The time of the program's file. Unlike __DATE__, it is right even if this source wasn't compiled again.
const Text gs_compilacion = string(file_time("/proc/self/exe"), "dd/mm/yyyy hh:mm");
