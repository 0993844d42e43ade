// Prevents the deletion of rows to which document types or bank accounts refer. Otherwise a sales type, for
// example, could lose its VAT account, and nobody would notice that the ledger counts the VAT as sales.
#pragma once

#include <vector>

#include "runtime/values/fault.h"

// Refuses to delete a row that is in use, and names what uses it. For `DataStore::before_deletion`.
Fault revisar_que_nadie_lo_use(const Text& tabla, const Value& llave);

// A field that refers to an account of a chart which is being replaced.
struct UsoDeCuenta {
  const char *tabla, *columna, *llave;
  Text id, nombre;  // the document type or bank account that contains the field
  Text cuenta, nombre_de_cuenta;
  Text nueva = null;  // the key of the account in the new chart

  bool es_el_mismo_que(const UsoDeCuenta& otro) const;
};
Fault leer_usos_de_cuentas(const Text& id_empresa, std::vector<UsoDeCuenta>& usos);
// Makes each field refer to its account in the new chart, `nueva`. The same transaction must have stored the
// new accounts before.
Fault pasar_a_las_nuevas(const std::vector<UsoDeCuenta>& usos);
