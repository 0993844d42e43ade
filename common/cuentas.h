// Accounts and account types. Codes are given as they are stored: digits without dashes.
#pragma once

#include <map>
#include <vector>

#include "runtime/values/fault.h"

// Whether journal lines or monthly balances refer to the account. If `as_modo_verboso` is "S", a message
// tells the user which do.
bool f_cuenta_tiene_dependencias(const Text& as_id_cuenta, const Text& as_modo_verboso);

// Finds accounts without a level, and sets their level and their use (account or title), because reports add
// up accounts by level. Both follow from the account's code and the company's mask; without a mask the
// account stays as it is. Uses the main connection; the caller must commit.
Fault completar_niveles();

struct CuentaDelCatalogo {
  Text id, tipo, uso, cuenta, nombre;
};
// The account of a chart that shows the period's profit; an empty one if there is none. If several accounts
// have the type for it, returns the one with the lowest code, and a title only if there is nothing else.
CuentaDelCatalogo cuenta_de_utilidad(const std::vector<CuentaDelCatalogo>& catalogo);
// The code of the account that shows the period's profit in a company's stored chart; null if there is none.
Text f_cuenta_utilidad(const Text& as_empresa);

// These two functions find an account by its company and code, and return "" if there is none. If several
// accounts have the code, the one that was made first counts. `nombre` gets the account's name, which saves a
// second query.
Text f_nombre_por_cuenta(const Text& as_empresa, const Text& as_cuenta);
Text f_id_por_cuenta(const Text& as_id_empresa, const Text& as_cuenta, Text* nombre = nullptr);

// These functions find an account by its key.
Text f_cuenta(const Text& as_id_cuenta_contable);  // the account's code
Text f_nombre_cuenta_contable(const Text& as_id_cuenta_contable);
// Whether the account is one of income, costs or expenses.
bool es_de_resultados(const Text& id_cuenta_contable);

// The lowest and the highest code of a company's chart.
Text f_primera_cuenta(const Text& as_id_empresa);
Text f_ultima_cuenta(const Text& as_id_empresa);

// The class of an account type: 1 assets, 2 liabilities, 3 equity, 4 income, 5 costs, 6 expenses; 0 for an
// unknown type.
Number f_clasificacion_de_un_tipo_de_cuenta(const Text& as_id_tipo_de_cuenta);
// The class (assets, liabilities, ...) under which statements show each title, by account code. Beginners
// give all titles the same type. So if all accounts below a title have other classes than the title's type,
// the lowest of their classes is used.
std::map<Text, Number> clases_de_los_titulos(const Text& as_empresa);
