// Deletes table by table, so that no row ever names one that is gone.
#include "catalogs/companies/eliminar_empresa.h"

#include <vector>

#include "app/conexiones.h"
#include "app/paciencia.h"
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

Fault abortado(const char* tabla) {
  return Text("Al procesar ") + tabla + ". Abortando el proceso completo\r\n\r\n" +
         conexionbd.of_bd().sqlerrtext();
}

Fault bloquear_meses(const Text& id_empresa, std::vector<Mes>& meses) {
  Connection& bd = conexionbd.of_bd();
  con_paciencia(bd, [&] {
    meses.clear();
    Mes mes;
    for (auto filas =
             bd.cursor("SELECT id_periodo_mensual, nombre FROM periodos_mensuales "
                       "WHERE idf_periodo_anual IN "
                       "(SELECT id_periodo_anual FROM periodos_anuales WHERE idf_empresa = :empresa) "
                       "ORDER BY mes, correlativo WITH LOCK",
                       id_empresa);
         filas.fetch(mes.id, mes.nombre);)
      meses.push_back(mes);
  });
  return bd.sqlcode() < 0 ? abortado("periodos_mensuales") : Fault();
}

Fault eliminar(const Tabla& tabla, const Text& de) {
  const QString sql = QString("DELETE FROM %1 WHERE %2").arg(tabla.nombre, tabla.condicion);
  return conexionbd.of_bd().execute(sql, de) < 0 ? abortado(tabla.nombre) : Fault();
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
