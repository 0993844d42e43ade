// The trial balance of one month.
#include "reports/statements/wr_balance_de_saldos.h"

#include "app/globales.h"
#include "common/periodos.h"
#include "reports/framework/consolidacion.h"
#include "runtime/values/functions.h"

void wr_balance_de_saldos::dw_1_ue_recuperar() {
  if (ii_nivel == 0 || ii_nivel > gi_niveles_nomenclatura) ii_nivel = gi_niveles_nomenclatura;
  n_parametros_de_reportes parametros("Balance de Saldos");
  parametros.of_agregar_parametro("periodo_inicio", is_periodo_inicio);
  parametros.of_agregar_parametro("nivel", ii_nivel);
  parametros.of_agregar_parametro("folio", il_folio);
  parametros.of_agregar_parametro("ceros", is_ceros);
  if (!preguntar(parametros)) return;

  is_periodo_inicio = parametros.of_valor_de_campo(1);
  ii_nivel = parametros.of_valor_de_campo(2);
  il_folio = parametros.of_valor_de_campo(3);
  is_ceros = parametros.of_valor_de_campo(4);
  if (dw_1.retrieve(gs_id_empresa, is_periodo_inicio, gs_mascara_empresa,
                    f_nombre_periodo_mensual(is_periodo_inicio), ii_nivel, il_folio) < 0)
    return;
  if (!f_poner_saldos_anteriores(dw_1, is_periodo_inicio)) return dw_1.reset();

  Consolidacion consolidacion(dw_1, {"debe", "haber", "saldo_anterior"});
  consolidacion.consolidar_a_nivel(1);
  consolidacion.reducir_a_nivel(ii_nivel);
  if (is_ceros == "N") quitar_cuentas_en_cero();
  dw_1.sort();
}

void wr_balance_de_saldos::quitar_cuentas_en_cero() {
  for (int fila = dw_1.row_count(); fila > 0; --fila) {
    if (dw_1.get(fila, "nivel_de_la_cuenta") != ii_nivel) continue;
    if (abs(dw_1.get(fila, "saldo_anterior")) + abs(dw_1.get(fila, "debe")) + abs(dw_1.get(fila, "haber")) ==
        0)
      dw_1.remove(fila);
  }
}
