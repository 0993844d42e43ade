// Deletes a company with its books.
#pragma once

#include "runtime/values/fault.h"

// Its branches, years, months, balances, accounts, bank accounts, document types and entries, closed months
// too; telling how far it is. The caller commits, or rolls back after a fault. Until then no other
// workstation writes into its months.
Fault eliminar_datos_de_empresa(const Text& id_empresa);
