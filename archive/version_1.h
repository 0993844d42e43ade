// Completes books of the program's first version with what they need today. An empty id means all companies.
#pragma once

#include "runtime/values/fault.h"

// Sets the country of companies that have none, because only companies with a country have their NITs
// checked. Part of the main connection's transaction.
Fault poner_pais(const Text& id_empresa);
// Writes NITs in documents as in the register. Version 1 took "12-k" for "12-K", but the VAT books would
// leave such documents out. Part of the same transaction.
Fault escribir_nits_como_el_registro();

// Returns a message for the user, or "": it lists the document types whose entries close or open years, and
// says where to mark them. Without marks, a closed year's result is 0.00. Call it once the books are stored
// and repaired.
Text tipos_por_marcar(const Text& id_empresa);
