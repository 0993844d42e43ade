// The register of customers and suppliers, which all companies share. Its key is the NIT, the tax number.
// Unless a comment says otherwise, functions look for a NIT exactly as it is stored, and return "" if it
// isn't registered or after an error.
#pragma once

#include <vector>

#include "runtime/values/fault.h"

// Whether a NIT is registered. Ignores letter case, dashes and blanks, and sets `as_nit` to the stored form.
bool f_existe_cliente_y_proveedor(Text& as_nit);
// Call this before registering a new NIT. Refuses if another workstation has registered the same one and not
// committed yet, which may take minutes if it imports a company. Until then this workstation can neither see
// nor add the NIT.
Fault revisar_que_nadie_lo_registre(const Text& as_nit);
// Call this after writing a document, in the same transaction: it refuses if somebody has deleted the
// document's NIT meanwhile. A save doesn't lock the NIT, because half of an office's sales have the same one,
// "CF". It writes the document first and then checks the NIT, waiting for anybody who is deleting it. A
// deletion locks the NIT first and then looks for documents, even uncommitted ones. So either the save or the
// deletion always notices the other.
Fault revisar_nit(const Text& as_nit);
// Locks NITs for their deletion, and refuses if another workstation is saving a document under one of them.
// Call this before the transaction writes documents: this function would take them for documents of another
// workstation, and refuse. The other workstation may in turn be waiting for the NIT, so this function gives
// up soon; after a rollback the caller may try again.
Fault bloquear_nits_por_borrar(const std::vector<Text>& nits);
Text f_razon_social_proveedor(const Text& as_nit);
Text f_nombre_comercial_proveedor(const Text& as_nit);
Number f_porcentaje_retencion_proveedor(const Text& as_nit);  // 0 if the NIT isn't registered
Text f_es_pequeno_contribuyente(const Text& as_nit);          // "S" or "N"
