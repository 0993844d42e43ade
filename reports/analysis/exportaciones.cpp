// Exports the books of some months as tables for other programs.
#include "reports/analysis/exportaciones.h"

#include <QHash>

#include "app/globales.h"
#include "common/mascaras.h"
#include "common/periodos.h"
#include "runtime/values/functions.h"

w_ruzavoz_reporte::Preguntas wr_exportacion_tablasdinamicas_no_conta::preguntas() {
  return {"Exportacion de datos para  usar con tablas dinámicas",
          {{"periodo_inicio", is_periodo_inicio}, {"periodo_final", is_periodo_final}}};
}

int wr_exportacion_tablasdinamicas_no_conta::dw_1_ue_recuperar() {
  return dw_1.retrieve(gs_id_empresa, f_clave_numerica_periodo_mensual(is_periodo_inicio),
                       f_clave_numerica_periodo_mensual(is_periodo_final));
}

// Writes the account codes with dashes, so that exported files contain them, too. Each code is formatted only
// once, because there may be a million lines.
int wr_exportacion_tablas_dinamicas::dw_1_ue_recuperar() {
  const int filas = wr_exportacion_tablasdinamicas_no_conta::dw_1_ue_recuperar();
  const Text formato = f_mascara_para_string(gs_mascara_empresa);
  dw_1.column("cuenta").set_mask("");
  QHash<QString, Value> con_guiones;
  for (int fila = 1; fila <= filas; ++fila) {
    const Value cuenta = dw_1.get(fila, "cuenta");
    Value& codigo = con_guiones[cuenta.text()];
    if (codigo.is_null()) codigo = string(cuenta, formato);
    dw_1.set(fila, "cuenta", codigo);
  }
  dw_1.clear_flags();
  return filas;
}
