// What the register of customers and suppliers, shared by all companies, knows about a NIT. A NIT is sought
// exactly as it is stored; where nothing else is said, one that isn't registered gives "", and so does an
// error.
#pragma once

#include "runtime/values/fault.h"

// Finds one that was typed in other letters, too, and puts it as it is stored.
bool f_existe_cliente_y_proveedor(Text& as_nit);
// Finds it too, and keeps it registered until the transaction of the main connection ends: whoever books
// documents under it, or deletes it, does this once he has locked their months.
Fault bloquear_nit(const Text& as_nit);
Text f_razon_social_proveedor(const Text& as_nit);
Text f_nombre_comercial_proveedor(const Text& as_nit);
Number f_porcentaje_retencion_proveedor(const Text& as_nit);  // 0 when it isn't registered
Text f_es_pequeno_contribuyente(const Text& as_nit);          // "S" or "N"
