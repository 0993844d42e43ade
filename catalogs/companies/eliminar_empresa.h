// Deletes a company with its books.
#pragma once

#include "runtime/values/fault.h"

// Deletes the company's branches, years, months (also closed ones), balances, accounts, bank accounts,
// document types and entries, and shows the progress. The caller commits, or rolls back after a fault. Until
// then no other workstation can write to the company's months.
Fault eliminar_datos_de_empresa(const Text& id_empresa);
