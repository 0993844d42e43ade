// The queries of the archives' tables.
#include "archive/tablas.h"

#include <map>

#include "app/conexiones.h"
#include "common/messagebox.h"
#include "runtime/database/query.h"
#include "runtime/values/functions.h"

Text f_query_backup_version2(const Text& as_tabla) { return "SELECT * FROM " + as_tabla; }

Text f_query_backup_version1(const Text& as_tabla) {
  static const std::map<Text, int> columnas_de_entonces{
      {"parametros", 3},         {"tipos_de_cuenta", 6},       {"clientes_y_proveedores", 5},
      {"empresas", 14},          {"periodos_anuales", 8},      {"periodos_mensuales", 10},
      {"cuentas_contables", 11}, {"saldos_mensuales", 3},      {"origenes_de_los_documentos", 8},
      {"documentos", 50},        {"documentos_contables", 26}, {"detalles_de_diario", 7}};
  const auto tabla = columnas_de_entonces.find(as_tabla);
  QStringList columnas;
  if (tabla == columnas_de_entonces.end())
    messagebox("Error", "Falta la tabla " + as_tabla);
  else
    for (const Query::Column& columna :
         Query(conexionbd.of_bd(), f_query_backup_version2(as_tabla).text()).columns())
      if (columnas.size() < tabla->second) columnas += columna.field.toLower();
  return "SELECT " + Value(columnas.join(u',')) + " FROM " + as_tabla;
}

Text f_query_exportacion_version_2(const Text& as_id, const Text& as_tabla) {
  // Years, months, documents and lines belong to the company through each other.
  static const Text
      del_ano = " AND periodos_anuales.idf_empresa = empresas.id_empresa",
      del_mes = del_ano + " AND periodos_mensuales.idf_periodo_anual = periodos_anuales.id_periodo_anual",
      del_documento =
          del_mes + " AND documentos_contables.idf_periodo_mensual = periodos_mensuales.id_periodo_mensual";
  struct Consulta {
    const char *columnas, *tablas, *empresa;
    Text uniones = "";
  };
  static const std::map<Text, Consulta> consultas{
      {"clientes_y_proveedores",
       {"*",
        "clientes_y_proveedores WHERE EXISTS ("
        "SELECT 1 FROM documentos_contables, periodos_mensuales, periodos_anuales, empresas",
        "empresas.id_empresa",
        del_documento + " AND documentos_contables.idf_nit = clientes_y_proveedores.nit)"}},
      {"empresas", {"*", "empresas", "id_empresa"}},
      {"sucursales", {"*", "sucursales", "sucursales.idf_empresa"}},
      {"periodos_anuales",
       {"periodos_anuales.*", "empresas, periodos_anuales", "empresas.id_empresa", del_ano}},
      {"periodos_mensuales",
       {"periodos_mensuales.*", "empresas, periodos_anuales, periodos_mensuales", "empresas.id_empresa",
        del_mes}},
      {"cuentas_contables",
       {"cuentas_contables.*", "empresas, cuentas_contables", "empresas.id_empresa",
        " AND cuentas_contables.idf_empresa = empresas.id_empresa"}},
      {"cuentasbancarias", {"*", "cuentasbancarias", "cuentasbancarias.idf_empresa"}},
      {"saldos_mensuales",
       {"saldos_mensuales.*", "empresas, periodos_anuales, periodos_mensuales, saldos_mensuales",
        "empresas.id_empresa",
        del_mes + " AND saldos_mensuales.idf_periodo_mensual = periodos_mensuales.id_periodo_mensual"}},
      {"documentos",
       {"documentos.*", "empresas, documentos", "empresas.id_empresa",
        " AND documentos.idf_empresa = empresas.id_empresa"}},
      {"documentos_contables",
       {"documentos_contables.*", "empresas, periodos_anuales, periodos_mensuales, documentos_contables",
        "empresas.id_empresa", del_documento}},
      {"detalles_de_diario",
       {"detalles_de_diario.*",
        "empresas, periodos_anuales, periodos_mensuales, documentos_contables, detalles_de_diario",
        "empresas.id_empresa",
        del_documento +
            " AND detalles_de_diario.idf_documento_contable = documentos_contables.id_documento_contable"}},
      {"empresas_cyp", {"*", "empresas_cyp", "empresas_cyp.idf_empresa"}},
      {"notas", {"*", "notas", "notas.idf_empresa"}},
  };
  const auto consulta = consultas.find(lower(as_tabla));
  if (consulta == consultas.end()) return "";
  const auto& [columnas, tablas, empresa, uniones] = consulta->second;
  return Text("SELECT ") + columnas + " FROM " + tablas + " WHERE " + empresa + " = '" +
         replace(as_id, "'", "''") + "'" + uniones;
}
