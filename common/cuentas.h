// What the books know about an account or an account type. Codes are given as they are stored: digits only.
#pragma once

#include <map>
#include <vector>

#include "runtime/values/fault.h"

// Whether journal lines or monthly balances name the account; "S" also tells the user which.
bool f_cuenta_tiene_dependencias(const Text& as_id_cuenta, const Text& as_modo_verboso);

// Totals add up the accounts of a level. Those that came without one get level and use from their code, as
// far as their company has a mask. Part of the main connection's transaction.
Fault completar_niveles();

struct CuentaDelCatalogo {
  Text id, tipo, uso, cuenta, nombre;
};
// The account of a chart that shows the period's profit: of several with that type the lowest code, a title
// only where there is nothing else; an empty one when there is none.
CuentaDelCatalogo cuenta_de_utilidad(const std::vector<CuentaDelCatalogo>& catalogo);
// Its code in a company's stored chart; null when there is none.
Text f_cuenta_utilidad(const Text& as_empresa);

// By company and code; "" when there is no such account. Of several with that code, the one made first. Who
// wants its name too needn't ask twice.
Text f_nombre_por_cuenta(const Text& as_empresa, const Text& as_cuenta);
Text f_id_por_cuenta(const Text& as_id_empresa, const Text& as_cuenta, Text* nombre = nullptr);

// By key.
Text f_cuenta(const Text& as_id_cuenta_contable);  // its code
Text f_nombre_cuenta_contable(const Text& as_id_cuenta_contable);
bool es_de_resultados(
    const Text& id_cuenta_contable);  // whether it is an account of income, costs or expenses

// The lowest and the highest code of a company's chart.
Text f_primera_cuenta(const Text& as_id_empresa);
Text f_ultima_cuenta(const Text& as_id_empresa);

// 1 assets, 2 liabilities, 3 equity, 4 income, 5 costs, 6 expenses; 0 for an unknown type.
Number f_clasificacion_de_un_tipo_de_cuenta(const Text& as_id_tipo_de_cuenta);
// The class that statements give a company's titles, by code: their own type's only where an account below
// has it, too. Whoever begins takes one type for all of them.
std::map<Text, Number> clases_de_los_titulos(const Text& as_empresa);
