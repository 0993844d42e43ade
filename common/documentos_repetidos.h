// When two documents are the same one, entered twice: wherever that is asked.
#pragma once

#include "runtime/values/value.h"

// A series with its number, as they are compared: "face" 45 is "FACE" 000045.
Text numero_comparable(const Text& serie, const Text& numero);

namespace condicion {

// The same of a document, for queries that call it `documento`. Null without a number.
QString numero_comparable(const QString& documento);

// Whether a document has that number. Its series may stand apart or with it, and so both spellings are given,
// as they are compared: E 8000 is "E-8000", but 1 15 isn't 115.
QString tiene_ese_numero(const QString& documento, const QString& numero, const QString& de_otro_modo);
// Whether two documents have the same one. "S/N" and 0 are none.
QString tienen_el_mismo_numero(const QString& uno, const QString& otro);

// Whether the types that a query calls `t` and `otro` are numbered together. Receipts, slips of withheld tax
// and payments may carry their invoice's number.
inline constexpr const char* se_numeran_juntos =
    "(t.id_documento = otro.id_documento "
    "OR (t.forma_que_afecta_iva = otro.forma_que_afecta_iva AND t.forma_que_afecta_iva <> '0'))";

}  // namespace condicion
