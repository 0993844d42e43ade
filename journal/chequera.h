// The document types of a bank account that write from one chequebook.
//
// Where the main connection reports a fault afterwards, nothing is known.
#pragma once

#include "runtime/values/value.h"

namespace condicion {

// Whether the types that a query calls `t` and `otro` take money out of one bank account, and stand in no VAT
// book.
QString pagan_del_mismo_banco();
// Whether both name who is paid besides, as cheques do.
QString comparten_chequera();

}  // namespace condicion

// Transfers name him, too: only the numbers tell that they have their own. A `serie` is what stands before
// them, as they are compared.

// The types whose numbers, up to that one, are apart from those of `tipo`; between commas. Null after a
// fault.
Text numerados_aparte(const Text& tipo, const Text& serie, const Number& hasta);
// What `tipo` goes on from, whose own last number is `propio`. Null when there is none, or nobody can know.
Text ultimo_de_la_chequera(const Text& tipo, const Text& serie, const Text& propio);
