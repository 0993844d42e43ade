// Fiscal years and the place of their months.
#pragma once

#include "runtime/values/fault.h"

// Creates a company's next fiscal year with all its months, open: the proposed one, or a later one, since a
// year always follows those that exist. Begins a transaction of the main connection, and keeps the years
// until it ends.
Fault crear_ano_fiscal(const Text& id_empresa, const Number& propuesto);

// A year with VAT needs the accounts on which sales book it: names the types of documents that lack theirs.
Fault revisar_cuentas_de_iva(const Text& id_empresa);

// A month begins where its place in the year says, else reports would add it to another one. Any other date
// is refused, as stored by the present transaction, while the month has documents or another one has that
// date.
Fault revisar_inicio_del_mes(const Text& id_periodo_mensual);
