// Write archives: of the whole database, or of one company. Each function asks the user for what it needs,
// and returns 1 if the archive is complete, else -1.
#pragma once

#include "runtime/values/value.h"

int f_backup_v2();
int f_exportar_datos_empresa();
int f_exportar_backup_completo(const Text& as_id_empresa);  // exports the company with this id
