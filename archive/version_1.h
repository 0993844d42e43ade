// What the first version of the program didn't know, and its books need since. An empty id stands for all
// companies.
#pragma once

#include "runtime/values/fault.h"

// Else no NIT would be checked. Part of the main connection's transaction.
Fault poner_pais(const Text& id_empresa);
// A customer was the same in small letters, too. Else no VAT book would show these documents. Part of the
// same transaction.
Fault escribir_nits_como_el_registro();

// Once the books are stored and repaired: names the types whose entries close or open the years, and says
// where they are marked, for else the result of a closed year is 0.00. "" when there are none.
Text tipos_por_marcar(const Text& id_empresa);
