// Deletes rows table by table, in an order in which no row ever refers to a deleted one.
#include "catalogs/companies/eliminar_empresa.h"

#include <ranges>
#include <vector>

#include "app/conexiones.h"
#include "common/asientos.h"
#include "common/tablas.h"
#include "runtime/window/progress.h"

namespace {

struct Mes {
  Text id, nombre;
};

Fault abortado(const char* tabla, const Fault& fallo) {
  return Text("Al procesar ") + tabla + ". Abortando el proceso completo\r\n\r\n" + fallo.text();
}

Fault leer_meses(const Text& id_empresa, std::vector<Mes>& meses) {
  Connection& bd = conexionbd.of_bd();
  Mes mes;
  for (auto filas = bd.cursor("SELECT m.id_periodo_mensual, m.nombre FROM periodos_mensuales m "
                              "JOIN periodos_anuales a ON a.id_periodo_anual = m.idf_periodo_anual "
                              "WHERE a.idf_empresa = :empresa ORDER BY m.mes, m.correlativo",
                              id_empresa);
       filas.fetch(mes.id, mes.nombre);)
    meses.push_back(mes);
  return bd.fault();
}

// Returns why a deletion was refused: another company's document uses a type, an account or a branch of this
// company. If no document does, returns the database's message.
Fault quien_la_usa(const Text& id_empresa) {
  Connection& bd = conexionbd.of_bd();
  const Fault fallo = bd.fault();
  if (!bd.was_refused()) return fallo;
  Text asiento, documento, mes, empresa;
  const bool hay_uno = bd.select(R"(
      SELECT FIRST 1 COALESCE(d.secuencia_mes_fiscal, '(sin número)'),
                     COALESCE(NULLIF(d.numero, ''), '(sin número)'), COALESCE(m.nombre, '(sin mes)'),
                     COALESCE(NULLIF(e.nombre, ''), e.id_empresa)
        FROM (SELECT id_documento_contable id
                FROM documentos JOIN documentos_contables ON idf_documento = id_documento
               WHERE idf_empresa = :empresa
               UNION ALL
              SELECT idf_documento_contable
                FROM cuentas_contables JOIN detalles_de_diario ON idf_cuenta_contable = id_cuenta_contable
               WHERE idf_empresa = :empresa
               UNION ALL
              SELECT id_documento_contable
                FROM sucursales JOIN documentos_contables ON idf_sucursal = id_sucursal
               WHERE idf_empresa = :empresa) usa
        JOIN documentos_contables d    ON d.id_documento_contable = usa.id
        JOIN documentos td             ON td.id_documento = d.idf_documento
        LEFT JOIN periodos_mensuales m ON m.id_periodo_mensual = d.idf_periodo_mensual
        LEFT JOIN periodos_anuales a   ON a.id_periodo_anual = m.idf_periodo_anual
        JOIN empresas e                ON e.id_empresa = COALESCE(a.idf_empresa, td.idf_empresa))",
                                 id_empresa)
                           .into(asiento, documento, mes, empresa);
  if (!hay_uno) return fallo;
  return "Lo usa otra empresa, \"" + empresa + "\", en el asiento " + asiento + " de " + mes +
         ", documento " + documento + ".";
}

Fault eliminar(const Tabla& tabla, const QString& condicion, const Text& id, const Text& id_empresa) {
  const QString sql = QString("DELETE FROM %1 WHERE %2").arg(tabla.nombre, condicion);
  if (conexionbd.of_bd().execute(sql, id) >= 0) return {};
  return abortado(tabla.nombre, quien_la_usa(id_empresa));
}

}  // namespace

Fault eliminar_datos_de_empresa(const Text& id_empresa) {
  std::vector<Mes> meses;
  if (Fault fallo = leer_meses(id_empresa, meses)) return abortado("periodos_mensuales", fallo);
  Progress progreso("Eliminando la empresa " + id_empresa, qint64(2 * meses.size() + tablas.size()));
  // Locks the months, because a document added meanwhile would make the last steps fail.
  for (const Mes& mes : meses) {
    progreso.step("Reservando " + mes.nombre);
    if (Fault fallo = bloquear_mes(mes.id)) return abortado("periodos_mensuales", fallo);
  }
  // Almost all rows belong to a month. They are found by its key, so the time depends only on this company's
  // books. The database deletes the rows of an entry together with it.
  for (const Mes& mes : meses) {
    progreso.step(mes.nombre);
    for (const Tabla& tabla : tablas | std::views::reverse)
      if (tabla.es_de("periodos_mensuales") && !tabla.es_de("documentos_contables"))
        if (Fault fallo = eliminar(tabla, "idf_periodo_mensual = :mes", mes.id, id_empresa)) return fallo;
  }
  // Documents without a month, which no window shows, are found by their type.
  const char* const sin_mes =
      "idf_periodo_mensual IS NULL AND idf_documento IN "
      "(SELECT id_documento FROM documentos WHERE idf_empresa = :empresa)";
  if (Fault fallo = eliminar(descripcion("documentos_contables"), sin_mes, id_empresa, id_empresa))
    return fallo;
  for (const Tabla& tabla : tablas | std::views::reverse) {
    progreso.step(tabla.titulo);
    const bool es_suya = tabla.es_de("empresas") || tabla.nombre == Text("empresas");
    if (es_suya && !tabla.es_de("periodos_mensuales") && !tabla.queda())
      if (Fault fallo = eliminar(tabla,
                                 QString("%1 IN (SELECT %2.%1 FROM %3)")
                                     .arg(tabla.llave, tabla.nombre, de_la_empresa(tabla.nombre, ":empresa")),
                                 id_empresa, id_empresa))
        return fallo;
  }
  return {};
}
