// Adds, deletes and saves rows, and asks before changes are lost.
#include "ui/base/w_base_1_entidad.h"

#include <algorithm>

#include "app/conexiones.h"
#include "app/llaves.h"
#include "common/salvar.h"
#include "common/ventanas.h"
#include "runtime/database/query.h"
#include "runtime/values/functions.h"
#include "runtime/window/services.h"

namespace {

bool tiene_cambios(const Lista& lista) { return lista.dw->modified_count() + lista.dw->deleted_count() > 0; }

bool perder_los_cambios(const Text& cuales = "") {
  return messagebox("Ha modificado los datos y no los guardó",
                    cuales + "¿Está seguro que desea perder los cambios?", icon::StopSign, button::SiNo,
                    2) == 1;
}

}  // namespace

void w_base_1_entidad::on_open() {
  if (uo_botones.isHidden()) tab_1.move_to(tab_1.place().x, uo_botones.place().y);
  w_base_lista::on_open();
}

void w_base_1_entidad::on_activate() {
  w_base_lista::on_activate();
  post(*this, "ue_siguiente_paso");
}

void w_base_1_entidad::wf_registrar_entidad(const Text& as_entidad, const Name& as_campo_nombre,
                                            const Name& as_campo_codigo) {
  lista(dw_1).entidad = as_entidad;
  lista(dw_1).nombre = as_campo_nombre;
  lista(dw_1).codigo = as_campo_codigo;
}

void w_base_1_entidad::wf_campos_con_historia(const std::vector<Historia>& campos,
                                              const Text& as_como_conservarla) {
  campos_con_historia_ = campos;
  como_conservarla_ = as_como_conservarla;
}

void w_base_1_entidad::wf_campo_protegido(DataWindow& adw, const Name& as_campo) {
  const int color = coalesce(adw.column(as_campo)->background.fixed, rgb(255, 255, 255));
  const QString guardado = "original(" + as_campo.folded() + ")";
  const QString se_escribe = "isrownew() or isnull(" + guardado + ") or string(" + guardado + ")=''";
  adw.column(as_campo)
      .set_protect("if(" + se_escribe + ",0,1)")
      .set_background(QString("if(%1,%2,%3)").arg(se_escribe).arg(color).arg(gl_fondo));
}

int w_base_1_entidad::wf_copiar_al_clipboard(const Text& as_texto) {
  copy_to_clipboard(as_texto);
  return 1;
}

int w_base_1_entidad::wf_colorear_dropdown(DataWindow& adw_main, DataStore& adw_child, const Name& as_campo,
                                           int al_color_dropdown) {
  adw_child.set_colour(al_color_dropdown);
  adw_main.column(as_campo).set_background(al_color_dropdown);
  return 1;
}

// ---- rows

void w_base_1_entidad::ue_boton_insertar() {
  const Lista& lista = lista_activa();
  if (lista.fija || !wf_empresa_actual(lista)) return;
  lista.dw->raise("ue_insertar");
  comenzada_ = lista.dw;
}

void w_base_1_entidad::ue_boton_eliminar() {
  const Lista& lista = lista_activa();
  if (lista.fija) return;
  lista.dw->scroll_to_row(lista.dw->row());  // shows what is deleted: the user may have scrolled away
  lista.dw->raise("ue_eliminar");
}

void w_base_1_entidad::ue_boton_importar() {
  if (wf_empresa_actual(listas().front())) ue_importar();
}

void w_base_1_entidad::lista_ue_insertar(DataWindow* dw) {
  if (dw->accept() < 0 || lista_rowfocuschanging(dw) == 1) return;
  const Lista& en = lista(*dw);
  if (!en.llave.is_empty()) dw->column(en.llave).set_initial(f_crea_llave());
  if (en.filas == Filas::DeLaEmpresa) dw->column("idf_empresa").set_initial(empresa.id());
  mostrar_lista(*dw);  // the user may have pressed F4 while another tab page was shown
  dw->set_row(dw->insert());
  dw->first_field();
  dw->take_focus();
}

Text w_base_1_entidad::wf_nombre_de_fila(const Lista& lista, int fila) const {
  if (lista.nombre.is_empty()) return "";
  DataWindow& dw = *lista.dw;
  const Value nombre = dw.get(fila, lista.nombre);
  const Text codigo = dw.shown_text(fila, lista.codigo);
  if (codigo != "") return trim(codigo + " " + coalesce(nombre, ""));
  // A name that the user is still typing isn't in the row yet, only in the editor.
  const Name campo = dw.column_name();
  if (nombre.is_null() && dw.is_typing() && (campo == lista.nombre || campo == lista.codigo))
    return dw.edit_text();
  return coalesce(nombre, "(no hay descripcion en el campo " + Text(lista.nombre.folded()) + ")");
}

void w_base_1_entidad::lista_ue_eliminar(DataWindow* dw) {
  const int fila = dw->row();
  if (fila == 0) return;
  const Lista& de = lista(*dw);
  const bool tiene_algo =
      dw->status(fila) != RowStatus::New || dw->is_typing() || (dw == &dw_1 && hay_cambios(true));
  if (!tiene_algo) {
    dw->remove(fila);
    return;
  }
  const Text pregunta = " '" + wf_nombre_de_fila(de, fila) + "'\r\n\r\n¿Está seguro que desea hacerlo?";
  if (messagebox("Borrar " + de.entidad, pregunta, icon::StopSign, button::SiNo) == 1) dw->remove(fila);
}

void w_base_1_entidad::ir_a(int fila) {
  DataWindow& dw = *lista_activa().dw;
  if (fila >= 1 && fila <= dw.row_count()) dw.set_row(fila);
}

// ---- lists that belong to a row

void w_base_1_entidad::wf_completar_llaves(DataWindow& adw, const Name& columna, const Value& llave) {
  for (int fila = 1; fila <= adw.row_count(); ++fila) {
    if (adw.status(fila) == RowStatus::Stored || !adw.original(fila, columna).is_null()) continue;
    adw.set(fila, columna, llave);
    adw.set(fila, "idf_empresa", adw.get(fila, "id_empresa"));
  }
}

bool w_base_1_entidad::hay_cambios(bool solo_de_la_fila) const {
  return std::ranges::any_of(listas(), [&](const Lista& lista) {
    return (lista.de_la_fila || !solo_de_la_fila) && tiene_cambios(lista);
  });
}

int w_base_1_entidad::lista_rowfocuschanging(DataWindow* dw) {
  if (dw != &dw_1) return 0;
  if (!aceptar_lo_escrito()) return 1;
  return hay_cambios(true) && !wf_dejar_fila();
}

// If a row can't be saved, the cursor normally moves to it. Returns 1 to leave the cursor where it is if the
// lists of the current row have unsaved changes, because these would be lost.
int w_base_1_entidad::lista_rowrefused(DataWindow* dw) {
  w_base_lista::lista_rowrefused(dw);
  return dw == &dw_1 && hay_cambios(true);
}

bool w_base_1_entidad::wf_dejar_fila() {
  const int fila = dw_1.row();
  const Text de_quien = dw_1.status(fila) == RowStatus::New  // it has no name yet
                            ? Text("")
                            : " para \"" + wf_nombre_de_fila(lista(dw_1), fila) + "\"";
  if (!perder_los_cambios("Lo que marcó" + de_quien +
                          " todavía no está guardado. Para guardarlo, conteste No y presione F11.\r\n\r\n"))
    return false;
  for (const Lista& lista : listas())
    if (lista.de_la_fila) lista.dw->clear_flags();
  return true;
}

// After a save, a row added with F4 refuses text: the user may have forgotten to press F4 again, and believe
// that he is typing the next row. A row that he has clicked on still accepts text.
void w_base_1_entidad::lista_clicked(DataWindow* dw) {
  if (dw == comenzada_) comenzada_ = nullptr;
}

// Reads the lists of the current row only after this event, because one command may move through several
// rows.
void w_base_1_entidad::lista_rowfocuschanged(DataWindow* dw) {
  lista_clicked(dw);
  if (dw != &dw_1) return;
  post(*this, "ue_siguiente_paso");
  for (const Lista& lista : listas())
    if (lista.de_la_fila) post(*this, lista.dw->name() + "_ue_recuperar");
}

void w_base_1_entidad::ue_siguiente_paso() {
  if (gw_ventanaprincipal) trigger(*gw_ventanaprincipal, "ue_indicar", wf_siguiente_paso());
}

Text w_base_1_entidad::wf_siguiente_paso() {
  if (lista(dw_1).fija) return "";
  if (dw_1.row_count() == 0)
    return uo_botones.boton(10).isEnabled()
               ? "F4 agrega un registro. El botón \"Importar\" copia los de otra empresa"
               : "F4 agrega un registro";
  const bool es_la_primera = dw_1.row_count() == 1 && dw_1.status(1) <= RowStatus::NewModified;
  return es_la_primera ? "Enter pasa al campo siguiente y F11 salva" : "";
}

// Another window has saved a catalogue. Reads the lists that belong to the current row again, so that a new
// company, for example, appears there and can be ticked.
void w_base_1_entidad::ue_catalogos_cambiados() {
  w_base_lista::ue_catalogos_cambiados();
  leer_lo_de_la_fila();
}

void w_base_1_entidad::leer_lo_de_la_fila() {
  for (const Lista& lista : listas()) {
    if (!lista.de_la_fila || tiene_cambios(lista) || lista.dw->is_typing()) continue;
    const int fila = lista.dw->row();
    lista.dw->raise("ue_recuperar");
    if (fila <= lista.dw->row_count()) lista.dw->set_row(fila);
  }
}

// ---- saving and closing

bool w_base_1_entidad::aceptar_lo_escrito() {
  return std::ranges::all_of(listas(), [](const Lista& lista) { return lista.dw->accept() > 0; });
}

bool w_base_1_entidad::wf_cambio(int fila, const Name& campo) const {
  return dw_1.status(fila) == RowStatus::StoredModified &&
         !dw_1.get(fila, campo).same_as(dw_1.original(fila, campo));
}

// Counts a document once, even if several changes affect it.
Fault w_base_1_entidad::contar_documentos_que_siguen(int fila, Number& documentos) {
  QStringList siguen;
  for (const auto& [campos, suyos] : campos_con_historia_)
    if (std::ranges::any_of(campos, [&](const Name& campo) { return wf_cambio(fila, campo); }))
      siguen << suyos;
  if (siguen.isEmpty()) return {};
  Connection& bd = conexionbd.of_bd();
  Query consulta(bd, "SELECT COUNT(DISTINCT llave) FROM (" + siguen.join(" UNION ALL ") + ") siguen (llave)");
  std::vector<Value> valores;
  for (const QString& campo : consulta.argument_names()) valores.push_back(dw_1.get(fila, campo));
  if (consulta.open(valores) && consulta.fetch()) documentos = consulta.value(0);
  return bd.fault();
}

bool w_base_1_entidad::wf_confirmar_otra_historia() {
  const Lista& registro = listas().front();
  QStringList cambiados;
  Number documentos;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    Number suyos;
    if (deshacer_si_fallo(contar_documentos_que_siguen(fila, suyos))) return false;
    if (suyos == 0) continue;
    documentos += suyos;
    cambiados << wf_nombre_de_fila(registro, fila).text();
  }
  return wf_confirmar_documentos_que_siguen(cambiados, documentos, como_conservarla_);
}

bool w_base_1_entidad::wf_confirmar_documentos_que_siguen(const QStringList& cambiados,
                                                          const Number& documentos, const Text& as_consejo) {
  return documentos == 0 ||
         confirmar_lo_inusual(
             "Confirmación", "Documentos ya contabilizados que siguen el cambio de \"" +
                                 Text(cambiados.join("\", \"")) + "\": " + string(documentos, "#,##0") +
                                 ", también en meses cerrados y en libros ya impresos.\r\n\r\n" + as_consejo +
                                 "\r\n\r\n¿Desea salvar el cambio?");
}

int w_base_1_entidad::dw_1_ue_salvar() {
  if (!aceptar_lo_escrito()) return -1;
  std::vector<DataStore*> por_salvar;
  for (const Lista& lista : listas()) {
    if (tiene_cambios(lista) && !wf_empresa_actual(lista)) return -1;
    por_salvar.push_back(lista.dw);
  }
  if (!dw_1.has_mandatory() || deshacer_si_fallo(wf_revisar())) return -1;
  if (!wf_confirmar() || !wf_confirmar_otra_historia()) return -1;
  if (salvar_listas(
          por_salvar, [this] { return wf_antes_de_salvar(); }, [this] { return wf_despues_de_salvar(); }) < 0)
    return -1;
  leer_lo_de_la_fila();
  avisar_a_las_ventanas("ue_catalogos_cambiados", this);
  if (comenzada_) comenzada_->refuse_text_until_moved();
  ue_siguiente_paso();
  return 1;
}

bool w_base_1_entidad::hay_algo_sin_guardar() const {
  // Text that is still being typed doesn't count as a change until its field has accepted it.
  const auto se_escribe = [](const Lista& lista) { return lista.dw->is_typing(); };
  return hay_cambios(false) || std::ranges::any_of(listas(), se_escribe);
}

// If there is unsaved work, doesn't read the rows again, so that the user can go on with it. But if he has
// chosen another company meanwhile, he can't save this work, so he is asked whether to drop it.
void w_base_1_entidad::on_reopen() {
  const auto es_de_ahora = [this](const Lista& lista) {
    return lista.filas == Filas::DeTodos || empresa.es_la_actual();
  };
  if (hay_algo_sin_guardar() && std::ranges::all_of(listas(), es_de_ahora))
    return rechazar_texto_hasta_moverse();
  w_base_lista::on_reopen();
}

int w_base_1_entidad::on_closequery() {
  if (hay_algo_sin_guardar()) come_forward();
  return !aceptar_lo_escrito() || (hay_cambios(false) && !perder_los_cambios());
}

void w_base_1_entidad::on_doubleclicked() { mostrar_clase(*this); }
