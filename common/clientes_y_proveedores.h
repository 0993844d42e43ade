// What the register of customers and suppliers, shared by all companies, knows about a NIT. A NIT is sought
// exactly as it is stored; where nothing else is said, one that isn't registered gives "", and so does an
// error.
#pragma once

#include <vector>

#include "runtime/values/fault.h"

// Finds one that was typed in other letters, or without its dash, too, and puts it as it is stored.
bool f_existe_cliente_y_proveedor(Text& as_nit);
// Before one that isn't found is registered. While another workstation imports a company, which may take
// minutes, its NITs can be neither seen nor added.
Fault revisar_que_nadie_lo_registre(const Text& as_nit);
// Whether the documents that the transaction has just written under it may stay. Half of an office's sales
// are "CF", so nobody locks it: he writes first and then looks whether it is still registered, waiting for
// whoever is deleting it. That one locks it first and then looks for documents, those that aren't committed
// too. So one of them always sees the other.
Fault revisar_nit(const Text& as_nit);
// The other half of it, for all that are to be deleted, before the transaction writes documents. Whoever is
// just booking under one of them may wait for it: so it is soon refused, and can be repeated after a
// rollback.
Fault reservar_nits(const std::vector<Text>& nits);
Text f_razon_social_proveedor(const Text& as_nit);
Text f_nombre_comercial_proveedor(const Text& as_nit);
Number f_porcentaje_retencion_proveedor(const Text& as_nit);  // 0 when it isn't registered
Text f_es_pequeno_contribuyente(const Text& as_nit);          // "S" or "N"
