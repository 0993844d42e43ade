// Compares the numbers of documents.
#include "common/documentos_repetidos.h"

#include <QRegularExpression>

#include "runtime/values/functions.h"

// Ignores letter case, dashes, blanks and leading zeros, because people write them in different ways.
Text numero_comparable(const Text& serie, const Text& numero) {
  // Removes at most 15 leading zeros, because the SQL expression below removes 8 + 4 + 2 + 1.
  static const QRegularExpression ceros("(?<= )0{1,15}");
  return upper(
      (" " + coalesce(serie, "") + "/ " + numero).text().replace('-', ' ').remove(ceros).remove(' '));
}

namespace condicion {

QString numero_comparable(const QString& documento) {
  return QString(
             "UPPER(REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(REPLACE("
             "' ' || COALESCE(%1.serie, '') || '/ ' || NULLIF(%1.numero, ''), '-', ' '), "
             "' 00000000', ' '), ' 0000', ' '), ' 00', ' '), ' 0', ' '), ' ', ''))")
      .arg(documento);
}

// The schema has an index on exactly this expression: whoever changes one must change both.
QString tipo_y_numero(const QString& documento) {
  return documento + ".idf_documento || ' ' || " + numero_comparable(documento);
}

// Without the comparison of the types, a database that lacks the index would read all documents.
QString tiene_ese_numero(const QString& documento, const QString& tipo, const QString& numero,
                         const QString& de_otro_modo) {
  return QString(
             "%1.idf_documento = %2 AND (%3 = %2 || ' ' || %4 OR "
             "(%3 = %2 || ' ' || %5 AND (%1.serie <> '' OR %1.numero SIMILAR TO '%[^0-9]%')))")
      .arg(documento, tipo, tipo_y_numero(documento), numero, de_otro_modo);
}

// Begins with an equality, by which the database can sort and join two lists of documents. The equality
// ignores the slash that `numero_comparable()` writes between series and number, so "E/8000" equals "/E8000".
// The other conditions exclude pairs such as "1/15" and "/115".
QString tienen_el_mismo_numero(const QString& uno, const QString& otro) {
  return QString(
             "(REPLACE(%1, '/', '') = REPLACE(%2, '/', '') AND %1 NOT SIMILAR TO '%/(S/?N)?' "
             "AND (%1 = %2 OR ('/' IN (LEFT(%1, 1), LEFT(%2, 1)) "
             "AND %3.numero || %4.numero SIMILAR TO '%[^0-9]%')))")
      .arg(numero_comparable(uno), numero_comparable(otro), uno, otro);
}

}  // namespace condicion
