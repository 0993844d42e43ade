// The general ledger of a month.
#include "reports/books/wr_libro_mayor.h"

#include "app/globales.h"
#include "common/mascaras.h"
#include "common/periodos.h"

// Retrieves the month's ledger, then adds the opening balances to `saldo_anterior`, with
// `campos_sin_movimiento` as the text for accounts without entries. If either step fails, the
// result is -1.
int wr_libro_mayor::dw_1_ue_recuperar() {
  const int filas =
      dw_1.retrieve(gs_id_empresa, is_periodo_inicio, il_folio, f_mascara_para_string(gs_mascara_empresa));
  dw_1.column("periodos_mensuales_nombre").set_initial(f_nombre_periodo_mensual(is_periodo_inicio));
  if (filas < 0 ||
      !wf_sumar_a_todas("saldo_anterior", saldos_al_inicio_del_mes(is_periodo_inicio), campos_sin_movimiento))
    return -1;
  return filas;
}
