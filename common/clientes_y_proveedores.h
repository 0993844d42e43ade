// The register of customers and suppliers, which all companies share. Its key is the NIT, the tax number.
// Unless a comment says otherwise, functions look for a NIT exactly as it is stored, and return "" if it
// isn't registered or after an error.
#pragma once

#include <vector>

#include "runtime/values/fault.h"

// Whether a NIT is registered. Ignores letter case, dashes and blanks, and sets `as_nit` to the stored form.
bool f_existe_cliente_y_proveedor(Text& as_nit);
// The NIT in capitals, without dashes and blanks. Two NITs of the same party differ only in these.
Text sin_guiones(const Text& nit);
// Call this before registering a new NIT. Refuses if another workstation has registered the same one and not
// committed yet, which may take minutes if it imports a company. Until then this workstation can neither see
// nor add the NIT.
Fault revisar_que_nadie_lo_registre(const Text& as_nit);
// Refuses if somebody has deleted the document's NIT meanwhile. Call this after writing the document, in the
// same transaction: a deletion looks even for uncommitted documents, so either the save or the deletion is
// refused. Locking the NIT instead would make many saves wait: half of an office's sales have the same one,
// "CF".
Fault revisar_nit(const Text& as_nit);
// Locks NITs that will be deleted. Refuses if another workstation is saving a document under one of them. It
// gives up soon, because that save may be waiting for this lock; after a rollback the caller may try again.
// Call this before your own transaction writes documents, or it refuses because of these.
Fault bloquear_nits_por_borrar(const std::vector<Text>& nits);
Text f_razon_social_proveedor(const Text& as_nit);
Text f_nombre_comercial_proveedor(const Text& as_nit);
Number f_porcentaje_retencion_proveedor(const Text& as_nit);  // 0 if the NIT isn't registered
Text f_es_pequeno_contribuyente(const Text& as_nit);          // "S" or "N"
