// Prevents the deletion of rows to which document types or bank accounts refer. These would go on working
// without the deleted row, and nobody would notice.
#pragma once

#include <vector>

#include "runtime/values/fault.h"

// Refuses to delete a row that is in use, and names what uses it. For `DataStore::before_deletion`.
Fault revisar_que_nadie_lo_use(const Text& tabla, const Value& llave);

// A field that refers to an account of a chart which is being replaced.
struct UsoDeCuenta {
  const char *tabla, *columna, *llave;
  Text id, nombre;  // of the document type or bank account
  Text cuenta, nombre_de_cuenta;
  Text nueva = null;  // the key of the account that replaces it

  bool es_el_mismo_que(const UsoDeCuenta& otro) const;
};
Fault leer_usos_de_cuentas(const Text& id_empresa, std::vector<UsoDeCuenta>& usos);
// Changes the fields to the new accounts, which the same transaction has written before.
Fault pasar_a_las_nuevas(const std::vector<UsoDeCuenta>& usos);
