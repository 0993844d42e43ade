// The archives that the program writes: the whole database, and one company. Each asks all that it needs, and
// answers 1 once its archive is complete, else -1.
#pragma once

#include "runtime/values/value.h"

int f_backup_v2();
int f_exportar_datos_empresa();
int f_exportar_backup_completo(const Text& as_id_empresa);  // exports that company without asking which
