// The values of a report's column.
#include "ui/select/ws_campos_vorove_vivov.h"

#include "common/parametros.h"

int ws_campos_vorove_vivov::wf_recuperar(const Text&) {
  const auto& parametros = *message().as<str_parametros_vorovevivov_ws>();
  const DataWindow &reporte = *parametros.dw_reporte, &filtro = *parametros.dw_filtro;
  const Value campo = filtro.get(filtro.row(), "campo");
  const auto columna = reporte.definition().resolve(campo);
  if (!columna) {  // the condition has no column yet
    close_window();
    return 0;
  }
  if (columna->type == Value::Kind::DateTime || columna->type == Value::Kind::Time) return 0;
  for (int fila = 1; fila <= reporte.row_count(); ++fila) {
    const Text texto = reporte.get(fila, campo).text();
    if (dw_1.find("texto", texto) == 0) dw_1.set(dw_1.insert(), "texto", texto);
  }
  return dw_1.row_count();
}
