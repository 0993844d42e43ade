// Finds documents, and reverses them.
#include "journal/w_consulta_documentos.h"

#include <QRegularExpression>

#include "app/conexiones.h"
#include "common/asientos.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"
#include "common/periodos.h"
#include "journal/mes_contable.h"
#include "journal/w_documentos_contables.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"
#include "ui/select/ws_fecha.h"
#include "ui/select/ws_periodos_mensuales.h"

// Asks the user before a closing entry is reversed in another fiscal year, because that year would get the
// result of the closed one in addition to its own.
static bool acepta_el_resultado(const Text& documento, const Text& mes) {
  const Number pasa_a_otro_ano = conexionbd.of_bd()
                                     .select(QString(R"(
      SELECT FIRST 1 1
        FROM documentos_contables d
        JOIN documentos td           ON td.id_documento = d.idf_documento AND td.solo_cierre_y_apertura = 'C'
        JOIN periodos_mensuales suyo ON suyo.id_periodo_mensual = d.idf_periodo_mensual
        JOIN periodos_mensuales otro ON otro.id_periodo_mensual = :mes
                                    AND otro.idf_periodo_anual <> suyo.idf_periodo_anual
        JOIN detalles_de_diario l    ON l.idf_documento_contable = d.id_documento_contable
        JOIN cuentas_contables c     ON c.id_cuenta_contable = l.idf_cuenta_contable
        LEFT JOIN tipos_de_cuenta tc ON tc.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
       WHERE d.id_documento_contable = :documento AND l.cantidad <> 0 AND %1 > 3)")
                                                 .arg(Definition::piece("clase_de_cuenta c tc")),
                                             mes, documento)
                                     .value_or(0);
  return pasa_a_otro_ano == 0 ||
         confirmar_lo_inusual(
             "Confirmación",
             "Este asiento cierra un año. Revertido en otro, el resultado de los dos quedaría "
             "junto.\r\n\r\n"
             "Para repetir el cierre, abra su mes, elimine allí el asiento y ejecute \"Cierre "
             "anual\".\r\n\r\n"
             "¿Desea revertirlo en " +
                 f_nombre_periodo_mensual(mes) + "?");
}

w_consulta_documentos::w_consulta_documentos()
    : w_base_consultas("Consulta y reversión de documentos", "dw_consulta_documentos_contables") {
  ii_help_topic_id = 20;
  lista(dw_1).documento = "id_documento_contable";
}

void w_consulta_documentos::uo_botones_constructor() {
  w_base_consultas::uo_botones_constructor();
  uo_botones.of_activar_boton(3, "Revertir.jpg", "", "ue_revertir", "Revertir el documento");
  uo_botones.of_activar_boton(4, "Relacionado.jpg", "", "ue_relacionado", "Datos del otro documento");
  uo_botones.of_activar_boton(5, "Print1.jpg", "", "ue_imprimir", "Imprimir el documento");
}

int w_consulta_documentos::dw_1_ue_recuperar() {
  const int leidos = w_base_consultas::dw_1_ue_recuperar();
  wf_sincronizar_firstrowonpage(true);
  return leidos;
}

void w_consulta_documentos::dw_1_rowfocuschanged(int fila) {
  if (fila != dw_1.first_row_on_page()) wf_sincronizar_firstrowonpage(false);
}

// The column shows the names of months, but the user may type a month as in other lists: "05/2024", "<>mayo".
// A year finds all of its months.
int w_consulta_documentos::dw_1_itemchanged(int fila, Text campo, Text dato) {
  static const QRegularExpression un_mes("^\\s*(=|<>|)([^=<>%_]+)$"), un_ano("^\\s*(19|20)\\d\\d\\s*$");
  const auto partes = un_mes.match(dato.text());
  if (!dw_1.is_query_mode() || campo != "periodos_mensuales_nombre" || !partes.hasMatch()) return 0;
  const Text tecleado = partes.captured(2);
  Text nombre = "%" + trim(tecleado);
  if (!un_ano.match(tecleado.text()).hasMatch()) {
    DataStore meses("dddw_periodos_mensuales_version2");
    meses.set_transaction(conexionbd.of_bd());
    meses.set_dates_meant(DatesMeant::up_to(dw_1.dates_meant()->last));
    if (meses.retrieve(empresa.id()) < 0) return refused_and_told;
    nombre = meses.get(ws_periodos_mensuales::wf_nombrado(meses, tecleado), "nombre");
    if (nombre.is_null()) return wf_mensaje_error(dw_1, "No encuentro el mes \"" + trim(tecleado) + "\".");
  }
  dw_1.set(fila, campo, partes.captured(1) + nombre);
  return 2;
}

int w_consulta_documentos::wf_elegido() {
  const int fila = dw_1.is_query_mode() ? 0 : dw_1.row();
  dw_1.scroll_to_row(fila);
  return fila;
}

void w_consulta_documentos::ue_relacionado() {
  const int fila = wf_elegido();
  if (fila == 0) return;
  const Text relacionado = dw_1.get(fila, "idf_documento_anulacion");
  if (relacionado.is_null())
    messagebox("Mensaje", "Este documento no tiene relación con otros documentos contables");
  else
    f_mostrar_datos_documento(relacionado);
}

void w_consulta_documentos::ue_imprimir() {
  const int fila = wf_elegido();
  if (fila > 0 && gw_ventanaprincipal)
    trigger(*gw_ventanaprincipal, "ue_new", "wr_documento_contable", dw_1.get(fila, "id_documento_contable"));
}

// Asks all questions before it changes anything.
void w_consulta_documentos::ue_revertir() {
  int fila = wf_elegido();
  if (fila == 0 || !empresa.exigir_que_sea_la_actual()) return;
  if (const Fault impedimento = por_que_no_se_revierte(dw_1.get(fila, "estado_del_documento"),
                                                       dw_1.get(fila, "idf_documento_anulacion")))
    return void(messagebox("Restricción del sistema", impedimento.text()));
  const Text documento = dw_1.get(fila, "id_documento_contable");
  if (messagebox("Operación delicada",
                 "¿Está seguro que desea crear un documento de reversión?\r\n\r\n" +
                     documento_en_palabras(documento),
                 icon::Question, button::SiNo, 2) != 1)
    return;
  if (!w_documentos_contables::of_avisar("ue_por_revertir", documento)) return;
  // Saving may have moved the document's row, or removed it from the list because the document no longer
  // matches the search. So the document's month and date are read from the database.
  fila = dw_1.find("id_documento_contable", documento);
  Text su_mes, su_forma;
  Date suya, inicio;
  conexionbd.of_bd()
      .select(
          "SELECT COALESCE(idf_periodo_mensual, ''), fecha, COALESCE(mes, fecha), "
          "COALESCE(forma_que_afecta_iva, '') "
          "FROM documentos_contables LEFT JOIN documentos ON id_documento = idf_documento "
          "LEFT JOIN periodos_mensuales ON id_periodo_mensual = idf_periodo_mensual "
          "WHERE id_documento_contable = :documento",
          documento)
      .into(su_mes, suya, inicio, su_forma);
  Message meses = su_mes;
  meses.object = DatesMeant::since(first_of_month(inicio.date()));
  const Text elegido = open_window<ws_periodos_mensuales>(meses).text;
  if (elegido == "" || !acepta_el_resultado(documento, elegido)) return;
  MesContable mes{elegido, f_nombre_periodo_mensual(elegido), f_inicio_periodo_mensual(elegido)};
  if (mes.id != su_mes && forma::en_libros_de_iva(su_forma) && !mes.acepta_facturas()) return;
  const Date propuesta = mes.tiene(suya) ? suya : mes.inicio;
  Text fecha;
  do {
    fecha = open_window<ws_fecha>("Fecha del documento;" + string(propuesta)).text;
    if (fecha == "") return;
  } while (!mes.acepta(date(fecha)));
  DataStore reversion("dw_documentos_contables");
  const bool se_revirtio = revertir_documento(reversion, documento, mes.id, fecha) == 1;
  const bool se_leyo = fila > 0 && wf_releer(fila);
  if (!se_revirtio) return;
  if (se_leyo)
    wf_mostrar_reversion(fila, reversion);
  else  // the list may lack the reversal, and after a failed read the user might think that it has failed
    messagebox("Mensaje", "El documento sí quedó revertido.");
  for (const Text& uno : {documento, Text(reversion.get(1, "id_documento_contable"))})
    w_documentos_contables::of_avisar("ue_cambiado", uno, this);
}

// Shows a stored document in this row. If the document's definition lacks a column of the list, this column
// keeps its value.
void w_consulta_documentos::wf_mostrar(int fila, const DataStore& documento) {
  for (const Definition::Column& columna : documento.definition().columns)
    if (dw_1.definition().column_index(columna.name) >= 0)
      dw_1.set(fila, columna.name, documento.get(1, columna.name));
  // In the document's definition, this column is the month of the bank reconciliation. But the list must show
  // the month in which the document was entered.
  dw_1.set(fila, "periodos_mensuales_nombre",
           f_nombre_periodo_mensual(documento.get(1, "idf_periodo_mensual")));
}

// Reads the document of a row again, because it may have been changed elsewhere. The other rows and the
// current row stay.
bool w_consulta_documentos::wf_releer(int fila) {
  DataStore documento("dw_documentos_contables");
  documento.set_transaction(conexionbd.of_bd());
  if (documento.retrieve(dw_1.get(fila, "id_documento_contable")) < 1) {
    ue_recuperar();
    return false;
  }
  wf_mostrar(fila, documento);
  dw_1.clear_flags();
  return true;
}

// Shows the reversal in a new last row, until the list is read again.
void w_consulta_documentos::wf_mostrar_reversion(int fila, const DataStore& reversion) {
  dw_1.copy_rows(fila, fila, dw_1, dw_1.row_count() + 1);
  const int ultima = dw_1.row_count();
  wf_mostrar(ultima, reversion);
  dw_1.clear_flags();
}
