// Registers all functions that the expressions of DataWindows may call.
#include "common/funciones_de_expresiones.h"

#include "app/conexiones.h"
#include "common/clientes_y_proveedores.h"
#include "common/codigos_de_documentos.h"
#include "common/cuentas.h"
#include "common/documentos.h"
#include "common/empresas.h"
#include "common/fechas_en_letras.h"
#include "common/mascaras.h"
#include "common/periodos.h"
#include "runtime/expression/expression.h"
#include "runtime/values/functions.h"

// A certificate's date: "quince del mes de marzo del año dos mil veinticuatro".
static Text f_fecha_en_letras(const Date& fecha) {
  return f_fecha_en_string(year(fecha), month(fecha), day(fecha));
}

// Lists show many months, and each request to a server takes time. So this counts the documents of all months
// of the year at once, and keeps the results. If the company has few documents, it counts all years.
static Number conteo_de_documentos(const Text& mes) {
  Text otro;
  Number documentos, suyos;
  for (auto c = conexionbd.of_bd().cursor(R"(
           SELECT m.id_periodo_mensual, (SELECT COUNT(*) FROM documentos_contables dc
                                          WHERE dc.idf_periodo_mensual = m.id_periodo_mensual)
             FROM periodos_mensuales este
             JOIN periodos_anuales suyo ON suyo.id_periodo_anual = este.idf_periodo_anual
             JOIN periodos_anuales a
               ON a.idf_empresa = suyo.idf_empresa
              AND (a.id_periodo_anual = suyo.id_periodo_anual
                   OR (SELECT SUM(p.sq_doctos_en_periodo)
                         FROM periodos_anuales de
                         JOIN periodos_mensuales p ON p.idf_periodo_anual = de.id_periodo_anual
                        WHERE de.idf_empresa = suyo.idf_empresa) < 50000)
             JOIN periodos_mensuales m ON m.idf_periodo_anual = a.id_periodo_anual
            WHERE este.id_periodo_mensual = :mes)",
                                          mes);
       c.fetch(otro, documentos);) {
    keep_database_result("f_conteo_documentos_periodo_mensual", otro, documentos);
    if (otro == mes) suyos = documentos;
  }
  return suyos;
}

void registrar_funciones_de_expresiones() {
  using enum ReadsDatabase;
  register_function("f_nombre_cuenta_contable", f_nombre_cuenta_contable, Yes);
  register_function("f_nombre_por_cuenta", f_nombre_por_cuenta, Yes);
  register_function("f_cuenta_con_guiones", f_cuenta_con_guiones, No);
  register_function("f_nombre_documento", f_nombre_documento, Yes);
  register_function("f_nombre_empresa", f_nombre_empresa, Yes);
  register_function("f_nombre_sucursal", f_nombre_sucursal, Yes);
  register_function("f_razon_social_proveedor", f_razon_social_proveedor, Yes);
  register_function("f_conteo_documentos_periodo_mensual", conteo_de_documentos, Yes);
  register_function("f_fecha_en_string", f_fecha_en_string, No);
  register_function("f_fecha_en_letras", f_fecha_en_letras, No);
  register_function("f_es_pequeno_contribuyente", f_es_pequeno_contribuyente, Yes);
  register_function("f_es_de_compras", forma::es_de_compras, No);
  register_function("f_en_libro_de_ventas", forma::en_libro_de_ventas, No);
}
