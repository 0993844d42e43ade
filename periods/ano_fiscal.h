// New fiscal years.
#pragma once

#include "runtime/values/fault.h"

// Creates a company's next fiscal year with all its months, open: the proposed one, or a later one, since a
// year always follows those that exist. Part of the main connection's transaction, in which no other
// workstation creates one for the same company.
Fault crear_ano_fiscal(const Text& id_empresa, const Number& propuesto);
