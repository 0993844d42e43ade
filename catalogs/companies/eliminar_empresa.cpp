// Deletes table by table, so that no row ever names one that is gone.
#include "catalogs/companies/eliminar_empresa.h"

#include <vector>

#include "app/conexiones.h"
#include "common/asientos.h"
#include "runtime/window/progress.h"

namespace {

struct Mes {
  Text id, nombre;
};

struct Tabla {
  const char *nombre, *condicion;
};

// Almost everything lies in the months. Found through them, the time depends on this company's books alone.
// An entry takes its lines along.
constexpr Tabla del_mes[] = {
    {"documentos_contables", "idf_periodo_mensual = :mes"},
    {"saldos_mensuales", "idf_periodo_mensual = :mes"},
};
constexpr Tabla de_la_empresa[] = {
    {"documentos", "idf_empresa = :empresa"},
    {"cuentasbancarias", "idf_empresa = :empresa"},
    {"cuentas_contables", "idf_empresa = :empresa"},
    {"periodos_mensuales",
     "idf_periodo_anual IN (SELECT id_periodo_anual FROM periodos_anuales WHERE idf_empresa = :empresa)"},
    {"periodos_anuales", "idf_empresa = :empresa"},
    {"sucursales", "idf_empresa = :empresa"},
    {"empresas", "id_empresa = :empresa"},
};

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
  Fault fallo = bd.sqlcode() < 0 ? Fault(bd.sqlerrtext()) : Fault();
  for (std::size_t i = 0; i < meses.size() && !fallo; ++i) fallo = bloquear_mes(meses[i].id);
  return fallo ? abortado("periodos_mensuales", fallo) : Fault();
}

Fault eliminar(const Tabla& tabla, const Text& de) {
  Connection& bd = conexionbd.of_bd();
  const QString sql = QString("DELETE FROM %1 WHERE %2").arg(tabla.nombre, tabla.condicion);
  return bd.execute(sql, de) < 0 ? abortado(tabla.nombre, bd.sqlerrtext()) : Fault();
}

}  // namespace

Fault eliminar_datos_de_empresa(const Text& id_empresa) {
  std::vector<Mes> meses;
  if (Fault fallo = bloquear_meses(id_empresa, meses)) return fallo;
  Progress progreso("Eliminando la empresa " + id_empresa, int(meses.size() + std::size(de_la_empresa)));
  for (const Mes& mes : meses) {
    progreso.step(mes.nombre);
    for (const Tabla& tabla : del_mes)
      if (Fault fallo = eliminar(tabla, mes.id)) return fallo;
  }
  for (const Tabla& tabla : de_la_empresa) {
    progreso.step(tabla.nombre);
    if (Fault fallo = eliminar(tabla, id_empresa)) return fallo;
  }
  return {};
}
