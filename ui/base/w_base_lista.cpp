// Sizes the window, and moves the cursor through its lists.
#include "ui/base/w_base_lista.h"

#include <QScrollBar>
#include <algorithm>

#include "app/conexiones.h"
#include "runtime/datawindow/band_painter.h"
#include "runtime/window/help.h"
#include "runtime/window/keys.h"

namespace {

constexpr int margen = 32;
constexpr int borde = 5;  // between a page's edge and its list

bool tiene_el_cursor(const DataWindow& dw) {
  const QWidget* actual = dw.window()->focusWidget();
  return actual == &dw || dw.isAncestorOf(actual);
}

// The column with the records' key; "" if the definition has none.
Name llave_de(const Definition& definicion) {
  const auto llave = std::ranges::find_if(definicion.columns, &Definition::Column::key);
  return llave == definicion.columns.end() ? Name("") : Name(llave->name);
}

}  // namespace

w_base_lista::w_base_lista(const Text& titulo, const char* definicion, Filas filas, Kind tipo, int mas)
    : Window(tipo, titulo, 2843, 1512,
             tipo == Kind::Response ? TitleBar | CloseBox | Centred
                                    : TitleBar | CloseBox | MinimiseBox | Sizable | Centred | mas),
      dw_1(*this, "dw_1", definicion, {}, &tabpage_1),
      is_titulo(titulo) {
  tabpage_1.set_tip("Información esencial");
  wf_agregar_lista({.dw = &dw_1, .filas = filas});
}

void w_base_lista::wf_agregar_lista(const Lista& nueva) {
  DataWindow& dw = *nueva.dw;
  wf_preparar(dw);
  dw.set_family("lista");
  dw.set_tab_through_rows(false);
  if (!listas_.empty()) setTabOrder(listas_.back().dw, &dw);
  listas_.push_back(nueva);
  if (esta_sola(dw)) ajustar_a_la_lista(dw);
}

void w_base_lista::wf_preparar(DataWindow& adw) {
  adw.set_transaction(conexionbd.of_bd());
  adw.set_colour(gl_fondo);
  for (const DrawingObject& objeto : std::vector(adw.definition().objects))
    if (objeto.edit.has_list() && objeto.tab > 0) adw.column(objeto.name).set_background(gl_color_dropdown);
}

Lista& w_base_lista::lista(const DataWindow& dw) {
  return *std::ranges::find(listas_, &dw, [](const Lista& lista) { return lista.dw; });
}

// Returns the list with the cursor or, if the cursor is elsewhere, the first list on the visible page. Skips
// lists to which no rows can be added. If the page has only such lists, returns dw_1.
Lista& w_base_lista::lista_activa() {
  const auto en_la_pagina = [this](const Lista& lista) {
    return !lista.fija && lista.dw->parentWidget() == tab_1.currentWidget();
  };
  auto activa = std::ranges::find_if(
      listas_, [&](const Lista& l) { return en_la_pagina(l) && tiene_el_cursor(*l.dw); });
  if (activa == listas_.end()) activa = std::ranges::find_if(listas_, en_la_pagina);
  return activa == listas_.end() ? listas_.front() : *activa;
}

bool w_base_lista::wf_empresa_actual(const Lista& lista) const {
  return lista.filas == Filas::DeTodos || empresa.exigir_que_sea_la_actual();
}

// ---- sizes

bool w_base_lista::esta_sola(const DataWindow& dw) const {
  return std::ranges::count(listas_, dw.parentWidget(),
                            [](const Lista& lista) { return lista.dw->parentWidget(); }) == 1;
}

// Makes the tab pages as wide as the widest list, and as high as the highest form.
void w_base_lista::ajustar_a_la_lista(DataWindow& dw) {
  const int barra = units_across(dw.verticalScrollBar()->sizeHint().width());
  const int ancho = BandPainter(dw).width() + barra + 2 * margen;
  const int alto = dw.definition().kind == Definition::Kind::Form
                       ? dw.definition().heights[Band::Detail] + 2 * margen
                       : tabpage_1.inner_height();
  const bool es_la_primera = &dw == &dw_1;
  const Place& tab = tab_1.place();
  const int mas_ancho = ancho - tabpage_1.inner_width(), mas_alto = alto - tabpage_1.inner_height();
  tab_1.resize_to(tab.width + (es_la_primera ? mas_ancho : std::max(0, mas_ancho)),
                  tab.height + (es_la_primera ? mas_alto : std::max(0, mas_alto)));
}

void w_base_lista::on_open() {
  if (listas_.front().filas == Filas::DeLaEmpresa && empresa.id() == "") {
    close_window();
    return;
  }
  const Place& tab = tab_1.place();
  set_outer_size(outer_width() - inner_width() + tab.x + tab.width + margen,
                 std::min(outer_height() - inner_height() + tab.y + tab.height + margen, tallest()));
  on_resize(inner_width(), inner_height());
  dw_1.take_focus();
  rechazar_texto_hasta_moverse();
  post(*this, "dw_1_ue_recuperar");
}

// An empty new row takes text at once, because nothing can be overwritten there.
void w_base_lista::rechazar_texto_hasta_moverse() {
  for (const Lista& lista : listas_)
    if (!lista.fija && lista.dw->status(lista.dw->row()) != RowStatus::New)
      lista.dw->refuse_text_until_moved();
}

// The user has chosen the open window in the menu again: it reads its rows anew, but stays at the same
// record.
void w_base_lista::on_reopen() {
  if (on_closequery() != 0) return;
  for (const Lista& lista : listas_) lista.dw->clear_flags();  // the user has agreed to lose his changes
  const Name llave = llave_de(dw_1.definition());
  const Value actual = llave.is_empty() ? null : dw_1.get(dw_1.row(), llave);
  wf_tomar_la_empresa_actual();
  dw_1_ue_recuperar();
  if (!actual.is_null()) dw_1.set_row(dw_1.find(llave, actual));
  rechazar_texto_hasta_moverse();
}

int w_base_lista::dw_1_ue_recuperar() {
  wf_llenar_listas();
  return dw_1.retrieve(empresa.id());
}

void w_base_lista::on_resize(int ancho, int alto) {
  const Place& tab = tab_1.place();
  tab_1.resize_to(ancho - tab.x - margen, alto - tab.y - margen);
  wf_acomodar_tamanos();
}

void w_base_lista::wf_acomodar_tamanos() {
  const Place pagina{borde, borde, tabpage_1.inner_width() - 2 * borde, tabpage_1.inner_height() - 2 * borde};
  for (const Lista& lista : listas_)
    if (&lista == &listas_.front() || esta_sola(*lista.dw)) lista.dw->set_place(pagina);
}

void w_base_lista::mostrar_lista(const DataWindow& dw) { tab_1.setCurrentWidget(dw.parentWidget()); }

void w_base_lista::tab_1_selectionchanged(int) {
  for (const Lista& lista : listas_)
    if (lista.dw->parentWidget() == tab_1.currentWidget()) return lista.dw->take_focus();
}

QRect w_base_lista::subject() {
  DataWindow& dw = *lista_activa().dw;
  const Definition& definicion = dw.definition();
  const auto algo = std::ranges::find(definicion.objects, Band::Detail, &DrawingObject::band);
  if (definicion.kind == Definition::Kind::Form || algo == definicion.objects.end()) return {};
  const QRect lugar = dw.place_of(dw.row(), algo->name);
  return {dw.viewport()->mapToGlobal(QPoint(0, lugar.top())), QSize(dw.viewport()->width(), lugar.height())};
}

void w_base_lista::wf_tomar_la_empresa_actual() {
  empresa = {};
  ue_cambio_de_empresa();
}

void w_base_lista::wf_poner_titulo(const Text& as_titulo) {
  is_titulo = as_titulo;
  ue_cambio_de_empresa();
}

// Rows of another company can't be changed, so the title names that company.
void w_base_lista::ue_cambio_de_empresa() {
  empresa.actualizar();
  const bool es_de_otra =
      empresa.id() != "" && !empresa.es_la_actual() &&
      std::ranges::any_of(listas_, [](const Lista& lista) { return lista.filas == Filas::DeLaEmpresa; });
  set_title(es_de_otra ? is_titulo + " (" + empresa.nombre() + ")" : Value(is_titulo));
}

// ---- changes made elsewhere

void w_base_lista::ue_catalogos_cambiados() {
  wf_llenar_listas();
  ib_por_releer = true;
}

void w_base_lista::on_activate() {
  if (std::exchange(ib_por_releer, false)) post(*this, "ue_releer");
}

// Reads the changed rows again without scrolling, because the user may be about to click on one.
void w_base_lista::wf_leer_cambios(const Value& id_documento_contable) {
  for (const Lista& lista : listas_) {
    if (lista.documento.is_empty()) continue;
    const int primera = lista.dw->first_row_on_page();
    lista.dw->read_again(lista.documento, id_documento_contable);
    lista.dw->scroll_to_row(primera);
  }
}

void w_base_lista::ue_ayuda() { show_help(ii_help_topic_id); }

// ---- keys

// Tab leads from the last field to the buttons, which take no text. A user who goes on typing there has
// forgotten F4, and is told so.
int w_base_lista::on_key(int key, int) {
  DataWindow& dw = *lista_activa().dw;
  if (key >= '0' && key < Key::F1) return lista_textrefused(&dw, "");
  return key == Key::Enter ? 0 : wf_tecla(dw, key);
}

int w_base_lista::wf_tecla(DataWindow& adw, int key) {
  switch (key) {
    case Key::F4: post(*this, "ue_boton_insertar"); return 1;
    case Key::F11: post(*this, "ue_boton_salvar"); return 1;
    case Key::F12: post(*this, "ue_imprimir"); return 1;
    case Key::Enter:
      if (const auto campo = adw.object(adw.column_name()); campo.exists() && campo->edit.multiline) return 0;
      adw.next_field_round(lista(adw).fija ? DataWindow::Round::AllRows : DataWindow::Round::Row);
      return 1;
    default: return 0;
  }
}

int w_base_lista::lista_itemerror(DataWindow* dw) {
  mostrar_lista(*dw);
  return 0;
}

int w_base_lista::wf_mensaje_error(const DataWindow& adw, const Text& as_mensaje) {
  mostrar_lista(adw);
  messagebox("Error", as_mensaje);
  return refused_and_told;
}

int w_base_lista::lista_textrefused(DataWindow* dw, Text ayuda) {
  const Lista& en = lista(*dw);
  if (ayuda == "") ayuda = en.que_ayuda;
  if (ayuda == "" && en.fija) ayuda = "Aquí no hay nada que escribir.";
  return no_se_ingresa(ayuda != "" ? ayuda
                                   : "F4 comienza un registro nuevo. Para cambiar uno que ya existe, "
                                     "haga antes clic en su campo o presione una flecha.");
}

void w_base_lista::lista_scrollvertical(DataWindow* dw) {
  if (ib_sincronizada) dw->set_row(dw->first_row_on_page());
}
