// The journal book of one month.
#include "reports/books/wr_libro_diario.h"

void wr_libro_diario::dw_1_ue_recuperar() {
  n_parametros_de_reportes parametros(is_pregunta);
  parametros.of_agregar_parametro("periodo_inicio", is_periodo_inicio);
  parametros.of_agregar_parametro("folio", il_folio);
  if (!preguntar(parametros)) return;  // cancelled: the report keeps what it shows

  is_periodo_inicio = parametros.of_valor_de_campo(1);
  il_folio = parametros.of_valor_de_campo(2);
  dw_1.retrieve(is_periodo_inicio, il_folio);
}
