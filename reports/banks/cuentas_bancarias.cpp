// A bank account's documents and its reconciliation.
#include "reports/banks/cuentas_bancarias.h"

#include "app/globales.h"
#include "common/cierres.h"
#include "common/cuentas_bancarias.h"
#include "common/periodos.h"

// Adds a row with the bank account's name to a report without documents.
static void poner_solo_la_cuenta(DataStore& reporte, const Text& cuentabancaria) {
  f_poner_encabezados(reporte);
  reporte.insert(1);
  reporte.pin(1);
  reporte.set(1, "cuentasbancarias_nombre", f_nombre_cuentabancaria(cuentabancaria));
  reporte.set(1, "cuentabancaria", f_cuentabancaria(cuentabancaria));
}

w_ruzavoz_reporte::Preguntas wr_mov_cuentabancaria_periodo::preguntas() {
  return {"Movimiento de una cuenta bancaria en un periodo",
          {{"fecha_inicio", id_fecha_inicio},
           {"fecha_final", id_fecha_final},
           {"cuentabancaria", is_cuentabancaria}}};
}

// The first row is the opening balance. It is a copy of the first document's row, so that it belongs to the
// group of the same month. Without documents, it is the only row.
int wr_mov_cuentabancaria_periodo::dw_1_ue_recuperar() {
  dw_1.object("t_nit").set_text("NIT: " + gs_nit_empresa);
  const int filas = dw_1.retrieve(gs_id_empresa, is_cuentabancaria, id_fecha_inicio, id_fecha_final);
  if (filas < 0) return -1;
  if (filas > 0) {
    dw_1.copy_rows(1, 1, dw_1, 1);
    dw_1.mark_section_start(1);
  } else {
    poner_solo_la_cuenta(dw_1, is_cuentabancaria);
    dw_1.set(1, "periodos_mensuales_mes", date(year(id_fecha_inicio), month(id_fecha_inicio), 1));
  }
  dw_1.set(1, "documento", "SALDO");
  dw_1.set(1, "numero", null);
  dw_1.set(1, "descripcion", null);
  dw_1.set(1, "librado", "Saldo Inicial");
  dw_1.set(1, "valor", f_saldo_cuentabancaria_fecha(is_cuentabancaria, id_fecha_inicio - 1));
  dw_1.set(1, "signo", 1);
  dw_1.set(1, "fecha", id_fecha_inicio);
  return filas + 1;
}

w_ruzavoz_reporte::Preguntas wr_reconciliacion::preguntas() {
  return {"Conciliación de una cuenta bancaria",
          {{"periodo_inicio", is_periodo_inicio},
           {"cuentabancaria", is_cuentabancaria},
           {"saldo_inicial", idec_saldo_inicial}}};
}

// The balance of the bank's ledger account at the end of a month. Like the balance sheet, it leaves out the
// entry that has closed all accounts. But if the type of this entry belongs to the bank account, the entry is
// one of the bank account's documents. Then it stays in both balances, so that they agree.
static Number saldo_en_libros(const Text& cuentabancaria, const Text& id_mes) {
  const Text cuenta = f_cuenta_contable_de_cta_bancaria(cuentabancaria);
  Number saldo = f_saldo_cta_contable_periodo_mensual(cuenta, f_clave_numerica_periodo_mensual(id_mes));
  for (const AsientoDeCierre& cierre : cierre_total(id_mes))
    for (const SaldoDeCuenta& linea : cierre.lineas)
      if (linea.id_cuenta_contable == cuenta && !cierre.idf_cuentabancaria.same_as(cuentabancaria))
        saldo -= linea.saldo;
  return saldo;
}

int wr_reconciliacion::dw_1_ue_recuperar() {
  const Number mes = f_clave_numerica_periodo_mensual(is_periodo_inicio);
  dw_1.object("t_nit").set_text("NIT: " + gs_nit_empresa);
  dw_1.object("t_periodo").set_text(f_nombre_periodo_mensual(is_periodo_inicio));
  const int filas = dw_1.retrieve(gs_id_empresa, is_cuentabancaria, mes, idec_saldo_inicial,
                                  coalesce(f_saldo_cuentabancaria_periodomensual(is_cuentabancaria, mes), 0),
                                  saldo_en_libros(is_cuentabancaria, is_periodo_inicio));
  if (filas != 0) return filas;
  poner_solo_la_cuenta(dw_1, is_cuentabancaria);
  dw_1.set(1, "librado", "Sin documentos en circulación");
  dw_1.set(1, "periodos_mensuales_nombre", f_nombre_periodo_mensual(is_periodo_inicio));
  dw_1.set(1, "valor", 0);
  return 1;
}
