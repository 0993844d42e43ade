// The net movement of each account in each month of a range.
#include "reports/analysis/wr_neto_mensual_de_cuentas_por_ano.h"

#include "app/globales.h"
#include "common/periodos.h"

// Asks for a range of accounts and a range of months, then retrieves the rows for them in one
// call. The months are kept as text identifiers and turned into numeric keys just before the
// retrieval.
w_ruzavoz_reporte::Preguntas wr_neto_mensual_de_cuentas_por_ano::preguntas() {
  return {"Valor Neto Mensual del Movimiento de Cuentas",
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
