// When two documents are the same one, entered twice: wherever that is asked.
#pragma once

#include "runtime/values/value.h"

// A series with its number, as they are compared: "face" 45 is "FACE" 000045.
Text numero_comparable(const Text& serie, const Text& numero);

namespace condicion {

// The same of a document, for queries that call it `documento`. Null without a number.
QString numero_comparable(const QString& documento);

// Whether two documents have the same: the series may stand apart or with the number, E 8000 is "E-8000".
// "S/N" and 0 are none.
QString tienen_el_mismo_numero(const QString& uno, const QString& otro);

// Whether documents of the types that a query calls `t` and `otro` can be the same one, if their party and
// their numbers are.
QString puede_ser_el_mismo();

}  // namespace condicion
