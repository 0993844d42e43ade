// Reports that show accounts with a column for each month.
#include "reports/analysis/cuentas_por_mes.h"

#include "app/globales.h"
#include "common/periodos.h"
#include "common/saldos.h"

// Both reports ask for a range of accounts and a range of months, which the dialog keeps in the
// members that preguntas() lists. The retrieval then reads those members, with the months as
// numeric keys; the report of balances sets one more argument and reuses the inherited retrieval.
w_ruzavoz_reporte::Preguntas wr_neto_mensual_de_cuentas_por_ano::preguntas() {
  return {is_pregunta,
          {{"cuenta_inicial", is_cuenta_inicial},
           {"cuenta_final", is_cuenta_final},
           {"periodo_inicio", is_periodo_inicio},
           {"periodo_final", is_periodo_final}}};
}

int wr_neto_mensual_de_cuentas_por_ano::dw_1_ue_recuperar() {
  return dw_1.retrieve(gs_id_empresa, is_cuenta_inicial, is_cuenta_final,
                       f_clave_numerica_periodo_mensual(is_periodo_inicio),
                       f_clave_numerica_periodo_mensual(is_periodo_final));
}

int wr_saldos_mensuales_de_cuentas::dw_1_ue_recuperar() {
  // Must be set before the inherited retrieval runs. It is derived from the last month of the
  // range.
  dw_1.set_argument("ARG_ULTIMO_CERRADO",
                    f_clave_numerica_periodo_mensual(ultimo_mes_con_saldos(is_periodo_final)));
  return wr_neto_mensual_de_cuentas_por_ano::dw_1_ue_recuperar();
}
