// The net movement of each account in each month of a range.
#include "reports/analysis/wr_neto_mensual_de_cuentas_por_ano.h"

#include "app/globales.h"
#include "common/periodos.h"

void wr_neto_mensual_de_cuentas_por_ano::dw_1_ue_recuperar() {
  n_parametros_de_reportes parametros("Valor Neto Mensual del Movimiento de Cuentas");
  parametros.of_agregar_parametro("cuenta_inicial", is_cuenta_inicial);
  parametros.of_agregar_parametro("cuenta_final", is_cuenta_final);
  parametros.of_agregar_parametro("periodo_inicio", is_periodo_inicio);
  parametros.of_agregar_parametro("periodo_final", is_periodo_final);
  if (!preguntar(parametros)) return;

  is_cuenta_inicial = parametros.of_valor_de_campo(1);
  is_cuenta_final = parametros.of_valor_de_campo(2);
  is_periodo_inicio = parametros.of_valor_de_campo(3);
  is_periodo_final = parametros.of_valor_de_campo(4);
  dw_1.retrieve(gs_id_empresa, is_cuenta_inicial, is_cuenta_final,
                f_clave_numerica_periodo_mensual(is_periodo_inicio),
                f_clave_numerica_periodo_mensual(is_periodo_final));
}
