// Deletes table by table, so that no row ever names one that is gone.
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

// Which rows of a table are the company's: "idf_empresa = :empresa", or what leads there.
QString de_la_empresa(const Tabla& tabla) {
  if (tabla.referencias.empty()) return QString(tabla.llave) + " = :empresa";
  const Tabla::Referencia& duena = tabla.referencias.front();
  const Tabla& otra = descripcion(duena.tabla);
  if (otra.referencias.empty()) return QString(duena.columna) + " = :empresa";
  return QString("%1 IN (SELECT %2 FROM %3 WHERE %4)")
      .arg(duena.columna, otra.llave, otra.nombre, de_la_empresa(otra));
}

Fault abortado(const char* tabla, const Fault& fallo) {
  return Text("Al procesar ") + tabla + ". Abortando el proceso completo\r\n\r\n" + fallo.text();
}

// So that no document arrives meanwhile, which would make the last steps fail.
Fault bloquear_meses(const Text& id_empresa, std::vector<Mes>& meses) {
  Connection& bd = conexionbd.of_bd();
  Mes mes;
  for (auto filas = bd.cursor("SELECT m.id_periodo_mensual, m.nombre FROM periodos_mensuales m "
                              "JOIN periodos_anuales a ON a.id_periodo_anual = m.idf_periodo_anual "
                              "WHERE a.idf_empresa = :empresa ORDER BY m.mes, m.correlativo",
                              id_empresa);
       filas.fetch(mes.id, mes.nombre);)
    meses.push_back(mes);
  Fault fallo = bd.fault();
  for (std::size_t i = 0; i < meses.size() && !fallo; ++i) fallo = bloquear_mes(meses[i].id);
  return fallo ? abortado("periodos_mensuales", fallo) : Fault();
}

Fault eliminar(const Tabla& tabla, const QString& condicion, const Text& de) {
  Connection& bd = conexionbd.of_bd();
  const QString sql = QString("DELETE FROM %1 WHERE %2").arg(tabla.nombre, condicion);
  return bd.execute(sql, de) < 0 ? abortado(tabla.nombre, bd.sqlerrtext()) : Fault();
}

}  // namespace

Fault eliminar_datos_de_empresa(const Text& id_empresa) {
  std::vector<Mes> meses;
  if (Fault fallo = bloquear_meses(id_empresa, meses)) return fallo;
  Progress progreso("Eliminando la empresa " + id_empresa, int(meses.size() + tablas.size()));
  // Almost everything lies in the months. Found through them, the time depends on this company's books alone.
  // What belongs to an entry goes along with it.
  for (const Mes& mes : meses) {
    progreso.step(mes.nombre);
    for (const Tabla& tabla : tablas | std::views::reverse)
      if (tabla.es_de("periodos_mensuales") && !tabla.es_de("documentos_contables"))
        if (Fault fallo = eliminar(tabla, "idf_periodo_mensual = :mes", mes.id)) return fallo;
  }
  for (const Tabla& tabla : tablas | std::views::reverse) {
    progreso.step(tabla.nombre);
    const bool es_suya = tabla.es_de("empresas") || tabla.nombre == Text("empresas");
    if (es_suya && !tabla.es_de("periodos_mensuales") && !tabla.queda)
      if (Fault fallo = eliminar(tabla, de_la_empresa(tabla), id_empresa)) return fallo;
  }
  return {};
}
