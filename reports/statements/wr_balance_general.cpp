// The balance sheet at the end of a month.
#include "reports/statements/wr_balance_general.h"

#include "common/cierres.h"
#include "common/periodos.h"

// The opening balance and the movement of the month are in separate columns.
int wr_balance_general::dw_1_ue_recuperar() {
  const int filas = dw_1.retrieve(gs_id_empresa, is_periodo_final, f_fin_periodo_mensual(is_periodo_final),
                                  ii_nivel, il_folio, is_certificar);
  if (filas < 0) return -1;
  wf_clasificar_titulos(1, 3);
  const Text utilidad = f_cuenta_utilidad(gs_id_empresa);
  if (!wf_sumar_a_todas("saldo_anterior",
                        con_la_utilidad_en_su_cuenta(saldos_al_inicio_del_mes(is_periodo_final), utilidad)) ||
      !wf_sumar_a_todas("cantidad", con_la_utilidad_en_su_cuenta(
                                        movimiento_sin_el_cierre_total(is_periodo_final), utilidad)))
    return -1;
  wf_consolidar_a_nivel(1, {"saldo_anterior", "cantidad"});
  wf_reducir_a_nivel(ii_nivel);
  return filas;
}
