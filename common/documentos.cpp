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
