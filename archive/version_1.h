// Completes books of the program's first version with what they need today. An empty id means all companies.
#pragma once

#include "runtime/values/fault.h"

// Enters Guatemala as the country of companies that have none, because without a country their NITs aren't
// checked. The caller commits.
Fault poner_pais(const Text& id_empresa);
// Writes each document's NIT as it is in the register: "12-K", not "12-k". Version 1 accepted both, but
// today's VAT books would leave out documents with the other spelling. The caller commits.
Fault escribir_nits_como_el_registro();

// Returns a message that asks the user to mark the document types for closing and opening entries, or "" if
// there are none. Without marks, reports show a closed year's result as 0.00. Call it once the books are
// stored and repaired.
Text tipos_por_marcar(const Text& id_empresa);
