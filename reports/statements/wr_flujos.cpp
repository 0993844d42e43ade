// The cash flow, and the sources and uses of funds, between two months.
#include "reports/statements/wr_flujos.h"

#include "app/globales.h"
#include "common/cierres.h"
#include "common/fechas_en_letras.h"
#include "common/periodos.h"
#include "runtime/values/functions.h"

// Both reports take a first and a last month, turn them into numeric keys and a printed range of
// dates, and retrieve their rows for the current company. The cash flow also passes the opening
// cash and the data of the certificate, then puts a row for the profit above the accounts. The
// sources and uses pass the ids of the last month's closing entries instead.
static Text fechas(const Text& periodo_inicio, const Text& periodo_final) {
  return del_al(f_inicio_periodo_mensual(periodo_inicio), f_fin_periodo_mensual(periodo_final));
}

// ---- cash flow

w_ruzavoz_reporte::Preguntas wr_estado_de_flujo_de_efectivo::preguntas() {
  return {"Estado de Flujo de Efectivo",
          {{"periodo_inicio", is_periodo_inicio},
           {"periodo_final", is_periodo_final},
           {"folio", ii_folio},
           {"certificar", is_certificar},
           {"fecha_final", id_fecha_final, "Fecha del certificado:"}},
          "Fuera del efectivo, ninguna cuenta del balance tuvo movimiento en esos meses."};
}

int wr_estado_de_flujo_de_efectivo::dw_1_ue_recuperar() {
  const int filas = dw_1.retrieve(
      gs_id_empresa, f_clave_numerica_periodo_mensual(is_periodo_inicio),
      f_clave_numerica_periodo_mensual(is_periodo_final), fechas(is_periodo_inicio, is_periodo_final),
      f_saldo_inicial_efectivo(gs_id_empresa, is_periodo_inicio, is_periodo_final), ii_folio, is_certificar,
      id_fecha_final);
  // The profit row is made from row 1, so at least one row must exist. The count returned leaves
  // out the added row.
  if (filas > 0) agregar_resultado();
  return filas;
}

// Adds a row for the period's profit, as if it were an account whose movement brought cash.
void wr_estado_de_flujo_de_efectivo::agregar_resultado() {
  // The copy goes in before row 1 and becomes the new row 1. Columns that aren't set below keep
  // the values of the account it was copied from.
  dw_1.copy_rows(1, 1, dw_1, 1);
  dw_1.set(1, "cuenta", "");
  dw_1.set(1, "nombre_de_la_cuenta", "Resultado del ejercicio");
  dw_1.set(1, "grupo_flujo", "U");
  dw_1.set(1, "nombre_grupo_flujo", "Resultados");
  // The retrieved rows carry the profit in `resultado`, so the copy already has it.
  dw_1.set(1, "variacion", dw_1.get(1, "resultado"));
}

// ---- sources and uses

w_ruzavoz_reporte::Preguntas wr_estado_de_origen_y_aplicacion::preguntas() {
  return {"Estado de Origen y Aplicación de los Fondos",
          {{"periodo_inicio", is_periodo_inicio}, {"periodo_final", is_periodo_final}},
          "Ninguna cuenta del balance tuvo movimiento en esos meses."};
}

int wr_estado_de_origen_y_aplicacion::dw_1_ue_recuperar() {
  Text cierres;
  // Each id gets a comma on both sides: 12 and 112 give ",12,,112,", where a search for ",12,"
  // can't hit 112. Without closing entries the text stays empty.
  for (const AsientoDeCierre& asiento : cierre_total(is_periodo_final))
    cierres += "," + asiento.id_documento_contable + ",";
  return dw_1.retrieve(gs_id_empresa, f_clave_numerica_periodo_mensual(is_periodo_inicio),
                       f_clave_numerica_periodo_mensual(is_periodo_final),
                       fechas(is_periodo_inicio, is_periodo_final), cierres);
}
