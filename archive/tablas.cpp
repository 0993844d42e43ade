// The queries of the archives' tables.
#include "archive/tablas.h"

#include "app/conexiones.h"
#include "common/messagebox.h"
#include "common/tablas.h"
#include "runtime/database/query.h"
#include "runtime/values/functions.h"
#include "start/columnas.h"

static QString de_una_empresa(const Text& id, const Text& tabla) {
  return de_la_empresa(tabla, "'" + id.text().replace("'", "''") + "'");
}

// Leaves out columns of this version that the database still lacks, because no user was allowed to add them.
// Backups must work all the same.
static QStringList columnas(const Text& tabla) {
  QStringList presentes, columnas = columnas_de(tabla);
  for (const auto& una : Query(conexionbd.of_bd(), "SELECT * FROM " + tabla.text()).columns())
    presentes += una.field.toLower();
  columnas.removeIf([&](const QString& una) { return !presentes.isEmpty() && !presentes.contains(una); });
  return columnas;
}

Text f_query_backup_version2(const Text& as_tabla) {
  if (!buscar_tabla(as_tabla)) return "SELECT * FROM " + as_tabla;  // no table of the books
  return "SELECT " + Value(columnas(as_tabla).join(u',')) + " FROM " + as_tabla;
}

Text f_query_backup_version1(const Text& as_tabla) {
  QStringList columnas;
  if (std::ranges::find(gs_tablasbackup_v1, as_tabla) == gs_tablasbackup_v1.end())
    messagebox("Error", "Falta la tabla " + as_tabla);
  else
    columnas = columnas_de(as_tabla).mid(0, descripcion(as_tabla).columnas_de_version_1);
  return "SELECT " + Value(columnas.join(u',')) + " FROM " + as_tabla;
}

Text f_query_exportacion_version_2(const Text& as_id, const Text& as_tabla) {
  const Text tabla = lower(as_tabla);
  if (std::ranges::find(gs_tablasexportables, tabla) == gs_tablasexportables.end()) return "";
  // Begins at the company's documents. If the database searched them for each party, it would read the
  // party's documents in all companies.
  if (tabla == "clientes_y_proveedores")
    return "SELECT " + Value(columnas(tabla).join(u',')) +
           " FROM (SELECT DISTINCT documentos_contables.idf_nit FROM " +
           de_una_empresa(as_id, "documentos_contables") + ") JOIN clientes_y_proveedores ON nit = idf_nit";
  // The query joins other tables, so each column needs the name of its table.
  const QString cada_una = "," + tabla.text() + ".";
  return "SELECT " + Value(cada_una.mid(1) + columnas(tabla).join(cada_una)) + " FROM " +
         de_una_empresa(as_id, tabla);
}
