// Compares the numbers of documents, and the books that their types belong to.
#include "common/documentos_repetidos.h"

#include <QRegularExpression>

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

// A type without VAT may stand for any other one, unless it is a bank's: a cheque pays the invoice.
static QString libro(const char* tipo) {
  return QString(
             "CASE WHEN %1.forma_que_afecta_iva IN ('1', '4', '5') THEN 'ventas' "
             "WHEN %1.forma_que_afecta_iva IN ('2', '3') THEN 'notas de ventas' "
             "WHEN %1.forma_que_afecta_iva = '6' THEN 'compras' "
             "WHEN %1.forma_que_afecta_iva IN ('7', '8') THEN 'notas de compras' "
             "WHEN %1.idf_cuentabancaria IS NOT NULL THEN 'banco' END")
      .arg(tipo);
}

QString puede_ser_el_mismo() { return QString("COALESCE(%1 = %2, TRUE)").arg(libro("t"), libro("otro")); }

}  // namespace condicion
