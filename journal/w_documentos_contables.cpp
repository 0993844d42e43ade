// Chooses month and type, starts documents and opens them.
#include "journal/w_documentos_contables.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "app/llaves.h"
#include "common/asientos.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"
#include "ui/select/ws_documentos.h"
#include "ui/select/ws_documentos_contables.h"
#include "ui/select/ws_periodos_mensuales.h"

// The lambda raises its own counter before each use, so the order of the calls is the order of the
// buttons: "Recuperar" is the second call and gets position 2. wf_a_los_botones() starts at that
// same 2, so a button put before it must change that number too.
void w_documentos_contables::uo_botones_constructor() {
  auto boton = [this, posicion = 0](const char* dibujo, const char* evento, const char* tip) mutable {
    uo_botones.of_activar_boton(++posicion, dibujo, "", evento, tip);
  };
  boton("SaveToDisk.jpg", "ue_salvar", "Salvar (F11)");
  boton("Retrieve.jpg", "ue_abrir", "Recuperar");
  boton("Blank.jpg", "ue_nuevo", "Nuevo documento (F4)");
  boton("Erase.jpg", "ue_limpiar", "Limpiar");
  boton("Delete.jpg", "ue_eliminar", "Eliminar el documento");
  boton("Anular.jpg", "ue_anular", "Anulación por reducción cero");
  boton("DeleteRow.jpg", "ue_eliminar_detalle", "Eliminar detalle contable");
  boton("Copy.jpg", "ue_copiar", "Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  boton("Print1.jpg", "ue_imprimir2", "Imprimir");
  boton("Print2.jpg", "ue_imprimir", "Imprimir formato alterno");
  boton("Help.png", "ue_ayuda", "Ayuda");
}

// ---- the window

void w_documentos_contables::on_open() {
  w_ruzavoz_basesheet::on_open();
  set_icon("thunder16x16.ico");
  fill_frame();
  if (empresa.id() == "") close_window();
}

void w_documentos_contables::ue_postopen() {
  const Text mes_elegido = open_window<ws_periodos_mensuales>("").text;
  if (mes_elegido == "" || !mes.leer(mes_elegido)) return void(close_window());
  idate_fecha = mes.inicio;
  dw_1.set_dates_meant(DatesMeant::near(mes.inicio.date()));
  const Text tipo_elegido = open_window<ws_documentos>(mes.id).text;
  if (tipo_elegido == "" || !wf_ajustar_documento(tipo_elegido)) return void(close_window());
  w_ruzavoz_basesheet::ue_postopen();
  wf_titular();
  dw_1.take_focus();
}

int w_documentos_contables::on_key(int key, int) {
  // Esc or a character typed while the button bar has the focus is used up here. Function keys
  // such as F4 go on to the switch, even from the bar.
  if (wf_de_los_botones(key)) return 1;
  const char* evento = nullptr;
  switch (key) {
    case Key::F4: evento = "ue_nuevo"; break;
    case Key::F7: evento = "ue_plantilla_aplicar"; break;
    case Key::WithShift + Key::F7: evento = "ue_plantilla_guardar"; break;
    case Key::F9: evento = "ue_seleccionar_documento"; break;
    case Key::F11: evento = "ue_salvar"; break;
    case Key::F12: evento = "ue_imprimir"; break;
    default: break;
  }
  if (evento) post(*this, evento);
  return evento ? 1 : 0;
}

// Returns 0 to let the window close and 1 to keep it open. "No" is the preselected button 2, and
// only the answer 1 gives up the changes.
int w_documentos_contables::on_closequery() {
  if (!wf_hay_cambios()) return 0;
  come_forward();
  return messagebox("Abandonar la ventana",
                    "¿Está seguro que desea abandonar y perder los cambios?\r\n\r\n" + wf_en_palabras(),
                    icon::StopSign, button::SiNo, 2) != 1;
}

// ---- month and type

void w_documentos_contables::ue_seleccionar_documento() {
  if (!wf_aceptar_al_salir() || !empresa.exigir_que_sea_la_actual()) return;
  const Text elegido = open_window<ws_documentos>(mes.id).text;
  // The question comes after the choice, so cancelling the list leaves the open document as it is.
  if (elegido == "" || wf_pregunta_salvar() < 0) return;
  wf_limpiar();
  st_campo.set_text("");
  wf_ajustar_documento(elegido);
}

// ---- documents

void w_documentos_contables::ue_nuevo() {
  if (!empresa.exigir_que_sea_la_actual()) return;
  const auto es_inactivo = [this] { return documento.del_tipo("activo") == "N"; };
  // Reads an inactive type again before refusing a new document: it may be active by now.
  if (es_inactivo() && wf_ajustar_documento(is_documento) && es_inactivo())
    return void(
        messagebox("Tipo inactivo", "\"" + documento.del_tipo("nombre") +
                                        "\" está inactivo: sus documentos se pueden corregir, pero no "
                                        "recibe nuevos.\r\n\r\nElija otro tipo con F9, o actívelo en "
                                        "Configuración > Tipos de documentos."));
  if (wf_pregunta_salvar() > 0) wf_agregar_documento();
}

void w_documentos_contables::wf_agregar_documento() {
  is_marca_de_tiempo = marca_de_tiempo();
  // The sheet is emptied before the type is read: if the reading fails, it stays empty and keeps
  // the former type.
  wf_limpiar();
  // Reads the type again, because the user may have corrected it after seeing how it booked the last
  // document.
  if (!wf_ajustar_documento(is_documento)) return;
  dw_1.insert();
  dw_1.set(1, "id_documento_contable", f_crea_llave());
  dw_1.set(1, "idf_documento", is_documento);
  dw_1.set(1, "idf_periodo_mensual", mes.id);
  dw_1.set(1, "fecha", idate_fecha);
  dw_1.set(1, "serie", documento.del_tipo("inicial_serie"));
  dw_1.set(1, "usuario", gs_usuario);
  dw_1.set_status(1, RowStatus::New);  // the values set here don't count as changes
  ue_enfocar();
}

void w_documentos_contables::ue_limpiar() {
  if (wf_exigir_documento()) wf_limpiar();
}

// The type, the month and the date for new documents stay, so F4 can go on from here. `total` and
// `nombre_de_cliente` must forget the former document together with its rows.
void w_documentos_contables::wf_limpiar() {
  dw_1.reset();
  dw_2.reset();
  total.olvidar();
  nombre_de_cliente.olvidar();
}

void w_documentos_contables::ue_abrir() {
  if (!empresa.exigir_que_sea_la_actual()) return;
  const Text elegido = open_window<ws_documentos_contables>(mes.id + "." + is_documento).text;
  if (elegido == "") return;
  wf_recuperar_documento(elegido);
  dw_1.take_focus();
  if (!dw_1.first_field()) dw_1.go_to(1, "secuencia");  // all fields may be locked
}

void w_documentos_contables::wf_recuperar_documento(const Text& as_id) {
  total.olvidar();
  nombre_de_cliente.olvidar();
  const int leidos = dw_1.retrieve(as_id);
  if (leidos == 0) messagebox("Error", "El documento ya no existe.");
  // Stops at the first failure and then empties the whole sheet, so that no header stays without
  // its lines or its type. Zero lines are no failure: with 1 header and 0 lines, the type is still
  // read. It is the document's own type, so opening a document can change the type of the sheet.
  if (leidos < 1 || dw_2.retrieve(as_id) < 0 || !wf_ajustar_documento(dw_1.get(1, "idf_documento")))
    wf_limpiar();
}
