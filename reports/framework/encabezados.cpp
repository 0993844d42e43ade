// Fills in the values that all rows of a report have in common.
#include "reports/framework/encabezados.h"

#include <QRegularExpression>

#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/database/query.h"

namespace {

// Columns from these tables are the same in all rows.
const QStringList tablas{"empresas", "grupos_de_empresas", "periodos_anuales"};

void poner_lo_comun(DataStore& filas) {
  const Query consulta(conexionbd.of_bd(), filas.definition().select);
  for (std::size_t i = 0; i < consulta.columns().size(); ++i)
    if (tablas.contains(consulta.columns()[i].table)) {
      const Name columna(filas.definition().columns[i].name);
      filas.column(columna).set_initial(filas.get(1, columna));
    }
}

// For a report without rows: fills in the company's data, and clears the data of a group or a year, which
// may come from an earlier retrieval.
void poner_la_empresa(DataStore& filas) {
  const Query consulta(conexionbd.of_bd(), filas.definition().select);
  QStringList campos;
  std::vector<Name> columnas;
  for (std::size_t i = 0; i < consulta.columns().size(); ++i) {
    const Query::Column& leida = consulta.columns()[i];
    if (!tablas.contains(leida.table)) continue;
    const Name columna(filas.definition().columns[i].name);
    filas.column(columna).set_initial(null);
    if (leida.table != "empresas") continue;
    campos << leida.field;
    columnas.push_back(columna);
  }
  if (campos.isEmpty()) return;
  Query empresa(conexionbd.of_bd(),
                "SELECT " + campos.join(", ") + " FROM empresas WHERE id_empresa = :empresa");
  const bool hay_empresa = empresa.open({gs_id_empresa}) && empresa.fetch();
  for (std::size_t i = 0; i < columnas.size() && hay_empresa; ++i)
    filas.column(columnas[i]).set_initial(empresa.value(int(i)));
}

void poner_los_argumentos(DataStore& filas) {
  static const QRegularExpression devuelto(
      R"(\bCAST\s*\(\s*:(\w+)\s+AS\s+\w+\s*(?:\([\d\s,]+\))?\s*\)\s+(?:AS\s+)?(\w+))",
      QRegularExpression::CaseInsensitiveOption);
  const QString consulta = filas.definition().select;
  for (const QRegularExpressionMatch& m : devuelto.globalMatch(consulta))
    if (const Name columna(m.captured(2)); filas.definition().column_index(columna) >= 0)
      filas.column(columna).set_initial(filas.argument(m.captured(1)));
}

}  // namespace

void f_poner_encabezados(DataStore& filas) {
  filas.row_count() > 0 ? poner_lo_comun(filas) : poner_la_empresa(filas);
  poner_los_argumentos(filas);
}
