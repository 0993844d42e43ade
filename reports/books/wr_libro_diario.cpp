// The journal book of one month.
#include "reports/books/wr_libro_diario.h"

int wr_libro_diario::dw_1_ue_recuperar() {
  if (!preguntar(is_pregunta, {{"periodo_inicio", is_periodo_inicio}, {"folio", il_folio}})) return -1;
  return dw_1.retrieve(is_periodo_inicio, il_folio);
}
