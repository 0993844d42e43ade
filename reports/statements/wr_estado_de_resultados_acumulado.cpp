// The income statement of a fiscal year, month by month.
#include "reports/statements/wr_estado_de_resultados_acumulado.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/values/functions.h"

// Shows a fiscal year with one column for each month. First the column titles are set from the
// year's months, then the accounts are retrieved, and wf_presentar() totals, consolidates and cuts
// all twelve amount columns in one pass. Columns without a month still take part.
int wr_estado_de_resultados_acumulado_1semes::dw_1_ue_recuperar() {
  nombrar_meses();
  const int filas = dw_1.retrieve(gs_id_empresa, is_ano, ii_nivel);
  if (filas < 0) return -1;
  wf_presentar(ii_nivel,
               {"cantidad_01", "cantidad_02", "cantidad_03", "cantidad_04", "cantidad_05", "cantidad_06",
                "cantidad_07", "cantidad_08", "cantidad_09", "cantidad_10", "cantidad_11", "cantidad_12"});
  return filas;
}

// Sets the titles of the columns, such as "ENE-2024". A short year leaves the last ones empty.
void wr_estado_de_resultados_acumulado_1semes::nombrar_meses() {
  // Indexed by calendar month minus one, so July is position 6, whatever its column in the fiscal
  // year.
  static constexpr const char* nombres[] = {"ENE", "FEB", "MAR",  "ABR", "MAY", "JUN",
                                            "JUL", "AGO", "SEPT", "OCT", "NOV", "DIC"};
  const auto nombrar = [this](int columna, const Text& nombre) {
    // Two digits, as in the names of the arguments: column 5 sets ARG_MES_05.
    dw_1.set_argument("ARG_MES_" + string(Value(columna), "00"), nombre);
  };
  // Clears all twelve first, because the loop below only reaches the months that exist; titles
  // from an earlier retrieval would otherwise remain.
  for (int columna = 1; columna <= 12; ++columna) nombrar(columna, "");
  Date mes;
  Text nombre;
  int columna = 0;
  // Columns follow the order of correlativo: in a year that starts in July 2023, the first is
  // "JUL-2023". Periods from 13 on are left out, as they have no column. A month without a date
  // shows its short name, or nothing if that is null too.
  for (auto c = conexionbd.of_bd().cursor(
           "SELECT mes, COALESCE(nombre_corto, '') FROM periodos_mensuales "
           "WHERE idf_periodo_anual = :ano AND correlativo < 13 ORDER BY correlativo",
           is_ano);
       c.fetch(mes, nombre);)
    nombrar(++columna,
            mes.is_null() ? nombre : nombres[std::size_t(int(month(mes)) - 1)] + ("-" + string(mes, "yyyy")));
}
