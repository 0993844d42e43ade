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

// Call this after changing the date on which a month begins, in the same transaction. The usual date is
// always accepted: 1 March for the third month. Any other date is refused if another month begins on that
// day, or if the month has documents, because reports would count them in a wrong month. A month that has no
// number, as in old archives, has no usual date: it may begin on any day on which no other month begins.
Fault revisar_inicio_del_mes(const Text& id_periodo_mensual);
