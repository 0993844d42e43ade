// Documents and their types, read from the main connection.
#include "common/documentos.h"

#include "app/conexiones.h"
#include "common/messagebox.h"
#include "common/periodos.h"
#include "runtime/values/functions.h"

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

static Fault contar(const char* sql, const Text& llave, Number& documentos) {
  Connection& bd = conexionbd.of_bd();
  bd.select(sql, llave).into(documentos);
  return bd.fault();
}

// With `|| ''` the database starts from the few types.
Fault contar_documentos_de(const Text& id_tipo_o_cuenta, Number& documentos) {
  return contar(R"(
      SELECT COUNT(*) FROM documentos t
        JOIN documentos_contables d ON d.idf_documento = t.id_documento || ''
       WHERE :llave IN (t.id_documento, t.idf_cuentabancaria))",
                id_tipo_o_cuenta, documentos);
}

Fault contar_documentos_con_iva(const Text& id_periodo_anual, Number& documentos) {
  return contar(R"(
      SELECT COUNT(*) FROM periodos_mensuales m
        JOIN documentos_contables d ON d.idf_periodo_mensual = m.id_periodo_mensual
        JOIN documentos t           ON t.id_documento = d.idf_documento || ''
       WHERE m.idf_periodo_anual = :ano AND t.forma_que_afecta_iva <> '0')",
                id_periodo_anual, documentos);
}

Fault contar_documentos_en_cuenta(const Text& id_cuenta_contable, Number& documentos) {
  return contar(
      "SELECT COUNT(DISTINCT idf_documento_contable) FROM detalles_de_diario WHERE idf_cuenta_contable = "
      ":cuenta",
      id_cuenta_contable, documentos);
}

Number f_ultimo_numero_documento(const Text& as_documento) {
  // CASE, since the database may convert a number before it tests whether it is one.
  return conexionbd.of_bd()
      .select(
          "SELECT MAX(CASE WHEN numero SIMILAR TO '[0-9]{1,18}' THEN CAST(numero AS BIGINT) END) "
          "FROM documentos_contables WHERE idf_documento = :documento",
          as_documento)
      .value_or(null);
}

int f_mostrar_datos_documento(const Text& as_documento) {
  Text nombre_mes;
  Date mes;
  Number secuencia;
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
  return 1;
}
