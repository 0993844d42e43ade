// Graphs of accounts.
#include "reports/analysis/graficas.h"

#include "app/globales.h"
#include "common/mascaras.h"
#include "common/periodos.h"

// One graph follows an account through a range of months, the other compares the accounts of one
// month at a chosen level. Each class lists its members in preguntas() for the dialog and passes
// them to its own retrieval.
w_ruzavoz_reporte::Preguntas wr_grafica_una_cuenta_periodo::preguntas() {
  return {"Gráfica del Comportamiento de una Cuenta",
          {{"periodo_inicio", is_periodo_inicio},
           {"periodo_final", is_periodo_final},
           {"cuenta_inicial", is_cuenta_inicial}}};
}

int wr_grafica_una_cuenta_periodo::dw_1_ue_recuperar() {
  return dw_1.retrieve(gs_id_empresa, is_cuenta_inicial, f_clave_numerica_periodo_mensual(is_periodo_inicio),
                       f_clave_numerica_periodo_mensual(is_periodo_final),
                       f_mascara_para_string(gs_mascara_empresa));
}

w_ruzavoz_reporte::Preguntas wr_saldos_grafica_gastos::preguntas() {
  return {"Gastos por Cuenta de un Periodo",
          {{"periodo_inicio", is_periodo_inicio}, {"nivel", ii_nivel}, {"categoria", ii_categoria}}};
}

int wr_saldos_grafica_gastos::dw_1_ue_recuperar() {
  // Takes the id of the month itself, not the numeric key that the range of months above needs.
  const int filas = dw_1.retrieve(gs_id_empresa, is_periodo_inicio, gs_mascara_empresa,
                                  f_nombre_periodo_mensual(is_periodo_inicio), ii_nivel, ii_categoria);
  if (filas < 0) return -1;
  // Sums are formed at the chosen level first, because the steps after it remove the detail they
  // come from.
  wf_consolidar_a_nivel(ii_nivel, {"debe", "haber", "saldo_anterior"});
  wf_reducir_a_nivel(ii_nivel);
  wf_eliminar_niveles_inferiores(ii_nivel);
  dw_1.filter();  // hides accounts whose sum is now zero
  // Counted again, since the number of rows read no longer holds after reducing and filtering.
  return dw_1.row_count();
}
