// Recognises documents that were entered twice, by their series and numbers.
#pragma once

#include "runtime/values/value.h"

// Series and number as they are compared: "face" 45 and "FACE" 000045 give the same text.
Text numero_comparable(const Text& serie, const Text& numero);

namespace condicion {

// An SQL expression for a document's series and number as they are compared. `documento` is the alias of the
// document's table. Null if the document has no number.
QString numero_comparable(const QString& documento);

// An SQL expression for the key of the document's type, a blank, and the number as above. An index finds
// documents by this text, so those of other companies with the same number aren't read.
QString tipo_y_numero(const QString& documento);

// Whether a document has a certain type and number. `tipo` is an SQL expression for the type's key. Users
// write the same number in two ways: as series E with number 8000, or as number "E-8000" without a series.
// The caller passes both as SQL expressions, in the form of `numero_comparable()`. But series 1 with number
// 15 isn't number 115.
QString tiene_ese_numero(const QString& documento, const QString& tipo, const QString& numero,
                         const QString& de_otro_modo);
// Whether two documents have the same number. "S/N" and 0 count as no number.
QString tienen_el_mismo_numero(const QString& uno, const QString& otro);

// Whether two document types, `t` and `otro` in the query, are numbered together, so that their documents
// can't have the same number. Types without VAT aren't: a receipt, a slip of withheld tax or a payment may
// have its invoice's number.
inline constexpr const char* se_numeran_juntos =
    "(t.id_documento = otro.id_documento "
    "OR (t.forma_que_afecta_iva = otro.forma_que_afecta_iva AND t.forma_que_afecta_iva <> '0'))";

}  // namespace condicion
