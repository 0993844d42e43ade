// Creates fiscal years, and checks the dates of their months.
#pragma once

#include "runtime/values/fault.h"

// Creates a company's next fiscal year with all its months, which are open. If `propuesto` isn't later than
// the existing years, the new one follows the last of them. Begins a transaction of the main connection, and
// locks the company's years until it ends.
Fault crear_ano_fiscal(const Text& id_empresa, const Number& propuesto);

// Returns a fault that lists the types of sales documents without a VAT account, which they need in a year
// with VAT.
Fault revisar_cuentas_de_iva(const Text& id_empresa);

// Checks the date on which a month begins. Call this after writing the date, in the same transaction. If a
// year begins in January, its third month normally begins on the first of March. Any other date is accepted
// only if the month has no documents, which reports would count in a wrong month, and if no other month
// begins on that day.
Fault revisar_inicio_del_mes(const Text& id_periodo_mensual);
