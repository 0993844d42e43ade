// The trial balance of one month.
#include "reports/statements/wr_balance_de_saldos.h"

#include "app/globales.h"
#include "common/periodos.h"
#include "runtime/values/functions.h"

// Builds the trial balance in steps: the retrieval brings the accounts, the opening balances are
// added to them, the amounts go up to the titles, and rows that are too deep or, if asked, at zero
// are removed. The answers given here steer those steps through the members.
w_ruzavoz_reporte::Preguntas wr_balance_de_saldos::preguntas() {
  return {
      "Balance de Saldos",
      {{"periodo_inicio", is_periodo_inicio}, {"nivel", ii_nivel}, {"folio", il_folio}, {"ceros", is_ceros}}};
}

int wr_balance_de_saldos::dw_1_ue_recuperar() {
  const int filas = dw_1.retrieve(gs_id_empresa, is_periodo_inicio, gs_mascara_empresa,
                                  f_nombre_periodo_mensual(is_periodo_inicio), ii_nivel, il_folio);
  if (filas < 0 || !wf_sumar_a_todas("saldo_anterior", saldos_al_inicio_del_mes(is_periodo_inicio)))
    return -1;

  wf_consolidar_a_nivel(1, {"debe", "haber", "saldo_anterior"});
  // Only after consolidating, or the amounts of the removed accounts would never reach their
  // titles.
  wf_reducir_a_nivel(ii_nivel);
  if (is_ceros == "N") quitar_cuentas_en_cero();
  // The count of rows retrieved, not of those left after the removals.
  return filas;
}

void wr_balance_de_saldos::quitar_cuentas_en_cero() {
  // Backwards, because removing a row moves up the ones below it, and going forwards would skip
  // the next one.
  for (int fila = dw_1.row_count(); fila > 0; --fila) {
    // Titles above the chosen level stay, even at zero.
    if (dw_1.get(fila, "nivel_de_la_cuenta") != ii_nivel) continue;
    // Absolute values keep amounts from cancelling out: a balance of -100 with a debit of 100 adds
    // up to 200, so the account stays.
    if (abs(dw_1.get(fila, "saldo_anterior")) + abs(dw_1.get(fila, "debe")) + abs(dw_1.get(fila, "haber")) ==
        0)
      dw_1.remove(fila);
  }
}
