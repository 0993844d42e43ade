// What document types and bank accounts name stays: they would work on without it, and nobody would notice.
#pragma once

#include <vector>

#include "runtime/values/fault.h"

// Why a row can't be deleted: who names it. For `before_deletion`.
Fault revisar_que_nadie_lo_use(const Text& tabla, const Value& llave);

// A field that names an account, which it finds again by its code.
struct UsoDeCuenta {
  const char *tabla, *columna, *llave;
  Text id, nombre, cuenta;
};
// For a chart that takes the place of another one in the same transaction.
Fault leer_usos_de_cuentas(const Text& id_empresa, std::vector<UsoDeCuenta>& usos);
Fault devolver_usos_de_cuentas(const Text& id_empresa, const std::vector<UsoDeCuenta>& usos);
