// Lists the entries of accounts after their opening balances.
#include "reports/analysis/movimiento_de_cuentas.h"

#include "app/globales.h"
#include "common/cuentas.h"
#include "common/mascaras.h"
#include "common/periodos.h"

// These two reports list account entries, one by months and a range of accounts, the other by
// dates and a single account. In each, preguntas() ties the dialog's parameters to fields, which
// dw_1_ue_recuperar() then passes to the retrieval. The report by months adds its opening balances
// as extra rows afterwards, so the entries must be retrieved first.
w_ruzavoz_reporte::Preguntas wr_movimiento_de_una_cuenta::preguntas() {
  return {"Movimiento de cuentas",
          {{"cuenta_inicial", is_id_cuenta_inicial},
           {"cuenta_final", is_id_cuenta_final},
           {"periodo_inicio", is_periodo_inicio},
           {"periodo_final", is_periodo_final}}};
}

int wr_movimiento_de_una_cuenta::dw_1_ue_recuperar() {
  const int filas = dw_1.retrieve(
      gs_id_empresa, is_id_cuenta_inicial, is_id_cuenta_final,
      f_clave_numerica_periodo_mensual(is_periodo_inicio), f_clave_numerica_periodo_mensual(is_periodo_final),
      f_mascara_para_string(gs_mascara_empresa), f_nombre_periodo_mensual(is_periodo_inicio),
      f_nombre_periodo_mensual(is_periodo_final));
  // A failed retrieval skips the opening balances, and a failure in either step gives -1. The rows
  // are counted again because the balances have added some, so `filas` would be too low.
  return filas >= 0 && agregar_saldos_anteriores() ? dw_1.row_count() : -1;
}

// Adds an opening balance for each account that takes entries, and for each title that has a balance.
bool wr_movimiento_de_una_cuenta::agregar_saldos_anteriores() {
  const Saldos saldos = con_las_cuentas_sin_saldo(
      saldos_al_inicio_del_mes(is_periodo_inicio, is_id_cuenta_inicial, is_id_cuenta_final),
      is_id_cuenta_inicial, is_id_cuenta_final);
  // Without balances the whole report fails, instead of showing entries that seem to start from
  // nothing.
  if (!saldos) return false;
  f_poner_encabezados(dw_1);
  const Text nombre_del_mes = f_nombre_periodo_mensual(is_periodo_inicio);
  const Date inicio = f_inicio_periodo_mensual(is_periodo_inicio);
  for (const SaldoDeCuenta& s : *saldos) {
    const int fila = dw_1.insert();
    dw_1.mark_section_start(fila);
    dw_1.set(fila, "cuenta", s.cuenta);
    dw_1.set(fila, "nombre_de_la_cuenta", s.nombre);
    dw_1.set(fila, "descripcion", "Saldo anterior");
    dw_1.set(fila, "idf_periodo_mensual", is_periodo_inicio);
    dw_1.set(fila, "nombre_del_mes", nombre_del_mes);
    // The opening row carries the first month's key, name and start date, so it falls in the same
    // month as that month's entries.
    dw_1.set(fila, "mes", inicio);
    dw_1.set(fila, "fecha", inicio);
    // The sign picks the column, and the amount is stored without it: 250 becomes 250 in `debe`,
    // -250 becomes 250 in `haber`. A zero balance goes to `haber` as 0.
    dw_1.set(fila, s.saldo > 0 ? "debe" : "haber", abs(s.saldo));
  }
  return true;
}

w_ruzavoz_reporte::Preguntas wr_movimiento_cuenta_contable_fechas::preguntas() {
  return {"Movimiento de cuentas",
          {{"cuenta_inicial", is_cuenta_inicial},
           {"fecha_inicio", id_fecha_inicio},
           {"fecha_final", id_fecha_final}}};
}

int wr_movimiento_cuenta_contable_fechas::dw_1_ue_recuperar() {
  // The page heading needs the account's name even without entries.
  dw_1.column("nombre_de_la_cuenta").set_initial(f_nombre_por_cuenta(gs_id_empresa, is_cuenta_inicial));
  return dw_1.retrieve(gs_id_empresa, is_cuenta_inicial, id_fecha_inicio, id_fecha_final,
                       f_mascara_para_string(gs_mascara_empresa));
}
