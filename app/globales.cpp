// The one global that isn't known before the program runs.
#include "app/globales.h"

#include "runtime/files/files.h"
#include "runtime/values/functions.h"

// The program's own file is as old as its build, however few sources that compiled.
const Text gs_compilacion = string(file_time("/proc/self/exe"), "dd/mm/yyyy hh:mm");
