// The VAT books of a month.
#include "reports/tax/w_libro_de_iva.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/periodos.h"
#include "reports/tax/ventas_por_dia.h"

w_ruzavoz_reporte::Preguntas w_libro_de_iva::preguntas() {
  if (!libro_.recuerda) {
    is_periodo_inicio = "";
    il_folio = 1;
  }
  Preguntas preguntas{is_pregunta, {{"periodo_inicio", is_periodo_inicio}, {"folio", il_folio}}};
  if (libro_.de_sucursal) preguntas.campos.push_back({"sucursal", is_sucursal});
  return preguntas;
}

int w_libro_de_iva::dw_1_ue_recuperar() {
  const int documentos = libro_.por_dia ? reunir_por_dia() : leer(dw_1, is_sucursal);
  if (documentos == 0) sin_movimiento();
  return documentos;
}

int w_libro_de_iva::leer(DataStore& documentos, const Text& sucursal) const {
  return documentos.retrieve(gs_id_empresa, sucursal, is_periodo_inicio, il_folio, libro_.version);
}

// A company that files the books of its branches would else leave them out.
Text w_libro_de_iva::wf_lo_que_falta() const {
  if (!libro_.de_sucursal) return "";
  DataStore documentos(dw_1.definition().name);
  documentos.set_transaction(conexionbd.of_bd());
  const int sin_sucursal = leer(documentos, "ninguna");
  if (sin_sucursal <= 0) return "";
  return "Documentos del mes sin sucursal: " + Text(Value(sin_sucursal)) +
         ". No están en este libro, sino en el consolidado: Reportes > IVA compras y ventas (otros "
         "reportes).";
}

int w_libro_de_iva::reunir_por_dia() {
  DataStore documentos(dw_1.definition().name);
  documentos.set_transaction(conexionbd.of_bd());
  const int filas = leer(documentos, is_sucursal);
  dw_1.reset();
  for (const Definition::Argument& argumento : dw_1.definition().arguments)
    dw_1.set_argument(argumento.name, documentos.argument(argumento.name));
  reunir_ventas_por_dia(documentos, dw_1);
  return filas;
}

// The law asks for the book of an empty month too.
void w_libro_de_iva::sin_movimiento() {
  f_poner_encabezados(dw_1);
  const int fila = dw_1.insert();
  dw_1.set(fila, "mes_iva", f_inicio_periodo_mensual(is_periodo_inicio));
  dw_1.set(fila, "fecha", null);
  dw_1.set(fila, "razon_social", "SIN MOVIMIENTO");
  dw_1.pin(fila);
}
