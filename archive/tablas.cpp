// The queries of the archives' tables.
#include "archive/tablas.h"

#include "app/conexiones.h"
#include "common/messagebox.h"
#include "common/tablas.h"
#include "runtime/database/query.h"
#include "runtime/values/functions.h"

static QString de_una_empresa(const Text& id, const Text& tabla) {
  return de_la_empresa(tabla, "'" + id.text().replace("'", "''") + "'");
}

Text f_query_backup_version2(const Text& as_tabla) { return "SELECT * FROM " + as_tabla; }

Text f_query_backup_version1(const Text& as_tabla) {
  const auto tabla = std::ranges::find(gs_tablasbackup_v1, as_tabla);
  QStringList columnas;
  if (tabla == gs_tablasbackup_v1.end())
    messagebox("Error", "Falta la tabla " + as_tabla);
  else
    for (const Query::Column& columna :
         Query(conexionbd.of_bd(), f_query_backup_version2(as_tabla).text()).columns())
      if (columnas.size() < descripcion(as_tabla).columnas_de_version_1) columnas += columna.field.toLower();
  return "SELECT " + Value(columnas.join(u',')) + " FROM " + as_tabla;
}

Text f_query_exportacion_version_2(const Text& as_id, const Text& as_tabla) {
  const Text tabla = lower(as_tabla);
  if (std::ranges::find(gs_tablasexportables, tabla) == gs_tablasexportables.end()) return "";
  if (tabla == "clientes_y_proveedores")
    return "SELECT * FROM clientes_y_proveedores WHERE EXISTS (SELECT 1 FROM " +
           de_una_empresa(as_id, "documentos_contables") +
           " AND documentos_contables.idf_nit = clientes_y_proveedores.nit)";
  return "SELECT " + tabla.text() + ".* FROM " + de_una_empresa(as_id, tabla);
}
