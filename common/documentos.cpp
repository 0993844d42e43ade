// Documents and their types, read from the main connection.
#include "common/documentos.h"

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos_repetidos.h"
#include "common/messagebox.h"
#include "common/periodos.h"
#include "runtime/values/functions.h"

// Answers questions about documents with single queries, and puts a document into words for
// messages. The description is made in two steps: the overload that takes a key reads the row into
// a DatosDeDocumento, and the other one builds the text without the database, so it also serves
// data that aren't stored.
Text f_nombre_documento(const Text& as_id_documento) {
  return conexionbd.of_bd()
      .select("SELECT nombre FROM documentos WHERE id_documento = :documento", as_id_documento)
      .value_or("");
}

Text f_nombre_grupo(const Text& as_grupo) {
  return conexionbd.of_bd()
      .select("SELECT nombre FROM origenes_de_los_documentos WHERE id_origen_de_documento = :grupo", as_grupo)
      .value_or("");
}

// Compares with the text of tipo_y_numero(): for type 7 and series "A" the prefix is "7 A/", whose
// slash keeps series "AB" out. A null series leaves "7 ", which fits every series, while "" gives
// "7 /" and finds only documents without one. Numbers of more than 18 digits are skipped, as they
// might not fit a BIGINT.
Number f_ultimo_numero_documento(const Text& as_documento, const Text& as_serie) {
  // Without CASE, the database might try to convert a text such as "A-15" before testing whether it is a
  // number, and fail.
  return conexionbd.of_bd()
      .select(
          "SELECT MAX(CASE WHEN numero SIMILAR TO '[0-9]{1,18}' THEN CAST(numero AS BIGINT) END) "
          "FROM documentos_contables d WHERE idf_documento = :documento AND " +
              condicion::tipo_y_numero("d") + " STARTING WITH :serie",
          as_documento, as_documento + " " + (as_serie.is_null() ? "" : numero_comparable(as_serie, "")))
      .value_or(null);
}

Text documento_en_palabras(const DatosDeDocumento& documento) {
  // Binds by position: the names must follow the order of the fields in DatosDeDocumento.
  const auto& [tipo, serie, numero, asiento, fecha, nombre, razon_social, librado, descripcion, valor, debe,
               estado] = documento;
  // Trims the texts and drops the empty ones, so that joining them leaves no double blanks or
  // stray commas.
  const auto llenos = [](const std::vector<Value>& valores) {
    QStringList textos;
    for (const Value& valor : valores) textos << valor.text().trimmed();
    textos.removeAll("");
    return textos;
  };
  // Gives an empty text if all values are empty, and the enclosing llenos() then drops it.
  const auto primero = [&](const std::vector<Value>& valores) { return llenos(valores).value(0); };
  // With type "Factura", series "A", no number and entry 4 this gives "Factura A #4 del
  // 03/05/2024".
  const QString cual =
      llenos({tipo, serie, primero({numero, "#" + asiento}), "del " + string(fecha, "dd/mm/yyyy")}).join(' ');
  // If both amounts are 0 or null, the result is null, so that no "0.00" is shown. A negative
  // `valor`, as in a reversal, is shown as it is.
  const Value importe = coalesce(valor, 0) != 0 ? valor : coalesce(debe, 0) != 0 ? debe : null;
  return llenos({cual, primero({nombre, razon_social, librado, descripcion}), string(importe, "#,##0.00"),
                 estado == estado::Anulado ? "anulado" : ""})
      .join(", ");
}

// The outer joins keep documents whose type or NIT isn't found; they are just described with less.
// Debits are the journal lines with a positive `cantidad`.
Text documento_en_palabras(const Text& id_documento_contable) {
  DatosDeDocumento d;
  conexionbd.of_bd()
      .select(
          "SELECT COALESCE(t.nombre, t.abreviatura), d.serie, d.numero, d.secuencia_mes_fiscal, d.fecha, "
          "d.nombre_comercial, p.razon_social, d.librado, d.descripcion, d.valor, "
          "(SELECT SUM(l.cantidad) FROM detalles_de_diario l "
          "WHERE l.idf_documento_contable = d.id_documento_contable AND l.cantidad > 0), "
          "d.estado_del_documento "
          "FROM documentos_contables d LEFT JOIN documentos t ON t.id_documento = d.idf_documento "
          "LEFT JOIN clientes_y_proveedores p ON p.nit = d.idf_nit "
          "WHERE d.id_documento_contable = :documento",
          id_documento_contable)
      .into(d.tipo, d.serie, d.numero, d.asiento, d.fecha, d.nombre, d.razon_social, d.librado, d.descripcion,
            d.valor, d.debe, d.estado);
  return documento_en_palabras(d);
}

int f_mostrar_datos_documento(const Text& as_documento) {
  Text nombre_mes;
  Date mes;
  Number secuencia;
  // The join with the month is an inner one, so a document without a month is reported as not
  // found too.
  const bool existe = conexionbd.of_bd()
                          .select(
                              "SELECT m.nombre_corto, m.mes, COALESCE(d.secuencia_mes_fiscal, 0) "
                              "FROM documentos_contables d "
                              "JOIN periodos_mensuales m ON m.id_periodo_mensual = d.idf_periodo_mensual "
                              "WHERE d.id_documento_contable = :documento",
                              as_documento)
                          .into(nombre_mes, mes, secuencia);
  if (existe)
    messagebox("Datos del documento relacionado", "El documento fue operado en el mes de " +
                                                      lower(coalesce(nombre_mes, f_nombre_mes(month(mes)))) +
                                                      " de " + string(mes, "yyyy") +
                                                      " con el número de secuencia " + secuencia);
  else
    messagebox("Error", "No encuentro los datos del documento relacionado");
  // The result is 1 in both cases and doesn't tell whether the document was found.
  return 1;
}
