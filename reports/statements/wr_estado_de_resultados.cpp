// The income statement of a month.
#include "reports/statements/wr_estado_de_resultados.h"

#include "app/globales.h"
#include "common/periodos.h"
#include "runtime/values/functions.h"

int wr_estado_de_resultados::dw_1_ue_recuperar() {
  const Date hoy = today(), fin = f_fin_periodo_mensual(is_periodo_final);
  // Leaves room below the statement for the certificate or, without one, only for the representative's name.
  dw_1.set_band_height(Band::Summary, is_certificar == "S" ? 1020 : 255);
  const int filas = dw_1.retrieve(gs_id_empresa, is_sucursal, is_periodo_final, fin < hoy ? fin : hoy,
                                  ii_nivel, f_inicio_ano_fiscal(is_periodo_final), il_folio, is_certificar);
  using enum AsientosDeCierre;
  if (filas < 0 ||
      !wf_sumar("saldo_anterior",
                de_sus_cuentas(movimiento_del_ano_antes_del_mes(is_periodo_final, NoCuentan))) ||
      !wf_sumar("cantidad", de_sus_cuentas(movimiento_del_mes(is_periodo_final, NoCuentan))))
    return -1;
  wf_presentar(ii_nivel, {"saldo_anterior", "cantidad"});
  return filas;
}

// Removes balances that don't belong to this statement: those of other branches and of the balance sheet.
// Otherwise they would be added to an account with the same code.
Saldos wr_estado_de_resultados::de_sus_cuentas(Saldos saldos) const {
  if (saldos)
    std::erase_if(*saldos, [this](const SaldoDeCuenta& s) {
      return s.clasificacion <= 3 || (is_sucursal != "" && !(s.idf_sucursal == is_sucursal));
    });
  return saldos;
}
