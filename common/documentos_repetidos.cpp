// Compares the numbers of documents, and the books that their types belong to.
#include "common/documentos_repetidos.h"

#include <QRegularExpression>

#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

// Letters' case, dashes, blanks and leading zeros are written in one way here and in another one there.
Text numero_comparable(const Text& serie, const Text& numero) {
  static const QRegularExpression ceros("(?<= )0{1,15}");  // as many as the database takes away
  return upper(
      (" " + coalesce(serie, "") + "/ " + numero).text().replace('-', ' ').remove(ceros).remove(' '));
}

namespace condicion {

// The schema has an index of this expression.
QString numero_comparable(const QString& documento) {
  return QString(
             "UPPER(REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(REPLACE("
             "' ' || COALESCE(%1.serie, '') || '/ ' || NULLIF(%1.numero, ''), '-', ' '), "
             "' 00000000', ' '), ' 0000', ' '), ' 00', ' '), ' 0', ' '), ' ', ''))")
      .arg(documento);
}

// The first condition lets the database sort both by it; a number without series begins with the slash.
QString tienen_el_mismo_numero(const QString& uno, const QString& otro) {
  return QString(
             "(REPLACE(%1, '/', '') = REPLACE(%2, '/', '') AND %1 NOT SIMILAR TO '%/(S/?N)?' "
             "AND (%1 = %2 OR ('/' IN (LEFT(%1, 1), LEFT(%2, 1)) "
             "AND %3.numero || %4.numero SIMILAR TO '%[^0-9]%')))")
      .arg(numero_comparable(uno), numero_comparable(otro), uno, otro);
}

// A type without VAT may stand for any other one, unless it is a bank's or moves a party's balance: a cheque,
// a receipt or a slip of withheld tax pays the invoice, and may carry its number.
static QString libro(const QString& tipo) {
  return QString(
             "CASE WHEN %2 THEN 'ventas' WHEN %3 THEN 'compras' "
             "WHEN %1.idf_cuentabancaria IS NOT NULL OR %1.signo_cxc < 0 OR %1.signo_cxp < 0 THEN 'pagos' "
             "WHEN %1.signo_cxc > 0 THEN 'ventas' WHEN %1.signo_cxp > 0 THEN 'compras' END "
             "|| IIF(%1.forma_que_afecta_iva IN ('2', '3', '7', '8'), ', notas', '')")
      .arg(tipo, Definition::piece("es_de_ventas " + tipo), Definition::piece("es_de_compras " + tipo));
}

// A receipt and the slips of what its customer withheld may all carry the invoice's number.
QString puede_ser_el_mismo() {
  return QString(
             "COALESCE(%1 = %2 AND NOT (%1 = 'pagos' AND %2 = 'pagos' "
             "AND COALESCE(t.idf_cuentabancaria, otro.idf_cuentabancaria) IS NULL "
             "AND t.id_documento <> otro.id_documento), TRUE)")
      .arg(libro("t"), libro("otro"));
}

}  // namespace condicion
