// What document types and bank accounts name stays: they would work on without it, and nobody would notice.
#pragma once

#include <vector>

#include "runtime/values/fault.h"

// Why a row can't be deleted: who names it. For `before_deletion`.
Fault revisar_que_nadie_lo_use(const Text& tabla, const Value& llave);

// A field that names an account of a chart whose place another one takes.
struct UsoDeCuenta {
  const char *tabla, *columna, *llave;
  Text id, nombre;  // of the document type or bank account
  Text cuenta, nombre_de_cuenta;
  Text nueva = null;  // the key of the account that it will name

  bool es_el_mismo_que(const UsoDeCuenta& otro) const;
};
Fault leer_usos_de_cuentas(const Text& id_empresa, std::vector<UsoDeCuenta>& usos);
// Once the new chart is written, in the same transaction.
Fault pasar_a_las_nuevas(const std::vector<UsoDeCuenta>& usos);
