// Saves, annuls, deletes and prints the document in the journal editor, and tells other sheets that show it.
#include "common/salvar.h"

#include <algorithm>

#include "common/asientos.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"
#include "common/periodos.h"
#include "journal/descripcion.h"
#include "journal/w_documentos_contables.h"
#include "runtime/values/functions.h"

namespace {

// Removes the lines that aren't to be stored: empty ones, and those without an amount, because the journal
// would print them with neither debit nor credit. In an entry whose amounts are all 0 the lines with a 0
// stay.
void quitar_lineas_vacias(DataStore& lineas) {
  const bool hay_cantidades = lineas.find_where("cantidad <> 0") > 0;
  for (int fila = lineas.row_count(); fila > 0; --fila) {
    const Value cantidad = lineas.get(fila, "cantidad");
    const bool se_va = lineas.get(fila, "cuenta_contable").is_null()
                           ? is_new(lineas.status(fila))  // stored ones stay: old books have such lines
                           : hay_cantidades || cantidad.is_null();
    if (espera_cuenta(lineas, fila))
      lineas.set_status(fila, RowStatus::New);  // the empty line isn't stored, even with a description
    else if (coalesce(cantidad, 0) == 0 && se_va)
      lineas.remove(fila);
  }
}

}  // namespace

// ---- the same document in other sheets

bool w_documentos_contables::wf_muestra(const Text& as_id) const {
  return documento.existe() && dw_1.get(1, "id_documento_contable") == as_id;
}

bool w_documentos_contables::of_avisar(const char* evento, const Text& id_documento_contable,
                                       const Window* de) {
  return std::ranges::all_of(std::vector(Windows::all()), [&](Window* ventana) {
    return ventana == de || trigger(*ventana, evento, id_documento_contable) >= 0;
  });
}

int w_documentos_contables::ue_por_revertir(Text id_documento_contable) {
  if (!wf_muestra(id_documento_contable) || wf_pregunta_salvar() > 0) return 0;
  come_forward();
  return -1;
}

int w_documentos_contables::ue_por_cambiar(Text id_documento_contable) {
  if (!wf_muestra(id_documento_contable) || !wf_hay_cambios() ||
      messagebox("Hay cambios que no se han salvado...",
                 "Este mismo documento tiene otros cambios en otra ventana. ¿Está seguro que desea "
                 "perderlos?\r\n\r\n" +
                     documento_en_palabras(id_documento_contable),
                 icon::StopSign, button::SiNo, 2) == 1)
    return 0;
  come_forward();
  return -1;
}

void w_documentos_contables::ue_cambiado(Text id_documento_contable) {
  if (!wf_muestra(id_documento_contable)) return;
  wf_recuperar_documento(id_documento_contable);
  wf_seguir();
}

void w_documentos_contables::ue_eliminado(Text id_documento_contable) {
  if (wf_muestra(id_documento_contable)) wf_limpiar();
}

// Reads the document again. If it has unsaved changes, only the customer's name is taken from the register,
// and not even that while the user is typing it. The name beside the NIT is always read again, because the
// register may have changed, too.
void w_documentos_contables::ue_documentos_cambiados() {
  forget_database_results();
  if (!documento.existe()) return;
  if (documento.esta_guardado() && !wf_hay_cambios()) {
    const Text linea = dw_2.get(dw_2.row(), "id_detalle_de_diario"), campo = dw_2.column_name();
    ue_cambiado(dw_1.get(1, "id_documento_contable"));
    if (const int fila = dw_2.find("id_detalle_de_diario", linea); fila > 0) dw_2.go_to(fila, campo);
    return;
  }
  if (!dw_1.is_typing() || dw_1.column_name() != "nombre") {
    if (!deshacer_si_fallo(nombre_de_cliente.poner_al_dia())) nombre_de_cliente.leer_guardado();
  }
  wf_mostrar_documento();
}

// ---- commands

Text w_documentos_contables::wf_cual() const {
  return documento.esta_guardado() ? documento_en_palabras(Text(documento.get("id_documento_contable")))
                                   : wf_en_palabras();
}

// Annuls the document: it keeps its number, and the next save removes its amounts and its lines. A new
// document only needs a number, because an invoice may be spoiled on paper before it has amounts. The user is
// asked about a missing NIT only in sales, because only the sales book shows annulled documents.
void w_documentos_contables::ue_anular() {
  if (!wf_exigir_documento() || !wf_aceptar()) return;
  if (!documento.esta_guardado() && coalesce(documento.get("numero"), "") == "")
    return void(messagebox("Lo lamento",
                           "No puedo anular  un documento que no ha sido grabado. Escriba antes su número, o "
                           "sálvelo con F11."));
  if (documento.fue_revertido())
    return void(messagebox("Lo lamento", "No puedo anular un documento que tiene reversión"));
  if (!wf_exigir_que_se_pueda_cambiar() || (documento.es_de_ventas() && !wf_confirmar_sin_nit()) ||
      !wf_confirmar_si_conciliado() ||
      messagebox("Operación delicada...",
                 "¿Está seguro que desea hacer una ANULACIÓN POR REDUCCIÓN A CERO?\r\n\r\n" + wf_cual(),
                 icon::StopSign, button::SiNo, 2) != 1)
    return;
  total.olvidar();
  while (dw_2.row_count() > 0) dw_2.remove(dw_2.row_count());
  dw_1.set(1, "estado_del_documento", estado::Anulado);
  for (const char* importe : importes_de_documento) dw_1.set(1, importe, 0);
  wf_mostrar_documento();
}

void w_documentos_contables::ue_eliminar() {
  if (!wf_exigir_documento() || !empresa.exigir_que_sea_la_actual()) return;
  if (documento.fue_revertido())
    return void(messagebox("No puedo eliminar el documento",
                           "No puedo borrar documentos que tengan documento de reversión. Elimine antes la "
                           "reversión."));
  if (!wf_confirmar_si_conciliado()) return;
  Text cual = wf_cual();
  if (documento.get("estado_del_documento") == estado::Reversion)
    cual += "\r\n\r\nEs una reversión. Sin ella, el documento que revierte vuelve a contar:\r\n" +
            documento_en_palabras(Text(documento.get("idf_documento_anulacion")));
  if (messagebox("Eliminar un documento",
                 "Esto es una tarea delicada porque afectará el correlativo de los números de asiento. ¿Está "
                 "seguro que desea eliminarlo?\r\n\r\n" +
                     cual,
                 icon::Question, button::SiNo, 2) != 1)
    return;
  if (documento.esta_guardado() && !wf_documento_eliminado()) return;
  wf_limpiar();
}

bool w_documentos_contables::wf_documento_eliminado() {
  const Text id = dw_1.get(1, "id_documento_contable");
  if (!of_avisar("ue_por_cambiar", id, this) || eliminar_asiento(dw_1, dw_2, mes.id) != 1) return false;
  of_avisar("ue_eliminado", id, this);
  const Text revertido = dw_1.get(1, "idf_documento_anulacion");
  if (!revertido.is_null()) of_avisar("ue_cambiado", revertido, this);
  return true;
}

// Prints the document as it is stored. A user who meant F11 (save) may have pressed F12, and types on. So
// `es_previsible` is false, or these keys would answer the question about unsaved changes.
void w_documentos_contables::wf_imprimir(const char* reporte) {
  if (wf_pregunta_salvar(false) < 0) return;
  if (!documento.esta_guardado())
    return void(messagebox("Mensaje", "No hay documento salvado que imprimir."));
  if (gw_ventanaprincipal)
    trigger(*gw_ventanaprincipal, "ue_new", reporte, dw_1.get(1, "id_documento_contable"));
}

// ---- saving

// If a text was refused, `es_previsible` is false: an Enter typed ahead would choose "Sí", and the save would
// ask about the refused text again.
int w_documentos_contables::wf_pregunta_salvar(bool ab_es_previsible) {
  if (!wf_aceptar_al_salir()) return -1;
  if (!wf_hay_cambios()) return 1;
  const bool sigue = dejar_los_cambios(
      {.titulo = "Hay cambios que no se han salvado...",
       .mensaje = "¿Desea salvar los cambios en el documento actual?\r\n\r\n" + wf_en_palabras(),
       .simbolo = icon::StopSign,
       .es_previsible = ab_es_previsible && !dw_1.is_refused() && !dw_2.is_refused()},
      [this] { return wf_documento_salvado(); });  // if the save fails, it tells the user why
  return sigue ? 1 : -1;
}

// Another workstation may have stored this number meanwhile, perhaps in another month. If the key * gave it,
// the document gets the next free number. Returns false if the user must be asked, because he typed the
// number himself, or a cheque of another type already has the next one.
bool w_documentos_contables::wf_numero_libre() {
  if (!numeracion.esta_tomado()) return true;
  if (!numeracion.fue_dado(dw_1.get(1, "numero"))) return false;
  const Text numero = numeracion.siguiente();
  if (numero.is_null()) return false;
  poner_texto(dw_1, dw_2, "numero", numero);
  return !numeracion.se_repite(numero);
}

bool w_documentos_contables::wf_asiento_salvado() {
  int respuesta = 0;
  // If the user has changed nothing, lines without an amount aren't removed, because another sheet may be
  // correcting them.
  const bool cambia = wf_hay_cambios();
  const auto se_acepta = [&] {
    // Now the month is locked. If another workstation was changing the customer's name, this save has waited.
    if (nombre_de_cliente.poner_al_dia() || !wf_numero_libre()) return false;
    if (cambia) quitar_lineas_vacias(dw_2);
    return true;
  };
  do respuesta = salvar_asiento(dw_1, dw_2, mes.id, se_acepta);
  while (respuesta == 0 && wf_repetir_numero());
  if (respuesta == 0 && !documento.esta_guardado()) {
    dw_1.take_focus();
    dw_1.set_column("numero");
  }
  return respuesta == 1;
}

bool w_documentos_contables::wf_documento_salvado() {
  if (!wf_aceptar() || !empresa.exigir_que_sea_la_actual()) return false;
  const bool es_nuevo = !documento.esta_guardado();
  if (!documento.existe()) {
    messagebox("Mensaje", "No hay documento que salvar. F4 comienza uno nuevo.");
    return false;
  }
  if (es_nuevo && !wf_hay_cambios()) return true;  // nobody has typed anything
  const Number retencion = documento.cantidad("retencion_isr");
  if (deshacer_si_fallo(nombre_de_cliente.poner_al_dia()) || !total.poner_al_dia()) return false;
  // The field of the withheld tax may have appeared or disappeared.
  if (retencion != documento.cantidad("retencion_isr")) wf_acomodar();
  if (!wf_esta_completo()) return false;
  const Text id = dw_1.get(1, "id_documento_contable");
  const bool cambia = wf_hay_cambios();
  if (cambia && !of_avisar("ue_por_cambiar", id, this)) return false;
  const Text numero = dw_1.get(1, "numero");
  const bool esta_salvado = wf_asiento_salvado();
  if (esta_salvado) wf_seguir();
  if (esta_salvado && es_nuevo) {
    f_ingresar_en_el_mes(empresa.id(), first_of_month(mes.inicio.date()));  // December for a closing month
    numeracion.seguir_a(dw_1.get(1, "numero"));
    // The cursor goes to a locked field. So if the user forgets F4 (new document), he doesn't overwrite the
    // stored one.
    dw_1.go_to(1, "secuencia");
  }
  if (esta_salvado && cambia) of_avisar("ue_cambiado", id, this);
  if (!numero.same_as(dw_1.get(1, "numero")))
    messagebox({.titulo = "Número",
                .mensaje = "Mientras tanto, otro documento tomó el número " + numero + ". Este lleva el " +
                           dw_1.get(1, "numero") + ".",
                .es_previsible = false});
  return esta_salvado;
}
