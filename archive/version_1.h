// Completes books of the program's first version with what they need today. An empty id means all companies.
#pragma once

#include "runtime/values/fault.h"

// Sets the country of companies that have none, because only companies with a country have their NITs
// checked. Part of the main connection's transaction.
Fault poner_pais(const Text& id_empresa);
// Writes the documents' NITs with the capitals of the register, or no VAT book would show the documents.
// Version 1 ignored capitals. Part of the same transaction.
Fault escribir_nits_como_el_registro();

// A message for the user once the books are stored and repaired: it lists the document types whose entries
// close or open years, and says where to mark them. Without marks, a closed year's result is 0.00. "" if
// there are none.
Text tipos_por_marcar(const Text& id_empresa);
