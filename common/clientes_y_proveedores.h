// What the register of customers and suppliers, shared by all companies, knows about a NIT. A NIT is sought
// exactly as it is stored; where nothing else is said, one that isn't registered gives "", and so does an
// error.
#pragma once

#include "runtime/values/fault.h"

// Finds one that was typed in other letters, too, and puts it as it is stored.
bool f_existe_cliente_y_proveedor(Text& as_nit);
// Whether documents may be booked under it. It stays registered as long as their month is locked, since
// whoever deletes one locks all months: half of an office's sales are "CF", and nobody waits there for
// others.
Fault revisar_nit(const Text& as_nit);
Text f_razon_social_proveedor(const Text& as_nit);
Text f_nombre_comercial_proveedor(const Text& as_nit);
Number f_porcentaje_retencion_proveedor(const Text& as_nit);  // 0 when it isn't registered
Text f_es_pequeno_contribuyente(const Text& as_nit);          // "S" or "N"
