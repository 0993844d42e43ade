// Sizes the window, and moves the cursor through its list.
#include "ui/base/w_base_lista.h"

#include <QScrollBar>

#include "app/conexiones.h"
#include "runtime/datawindow/band_painter.h"
#include "runtime/window/keys.h"

namespace {

constexpr int margen = 18;  // between the window's edge and what stands in it
constexpr int borde = 5;    // between a page's edge and its list

}  // namespace

w_base_lista::w_base_lista(const Text& titulo, const char* definicion, Filas filas)
    : Window(Kind::Popup, titulo, 2843, 1512, TitleBar | CloseBox | MinimiseBox | Sizable | Centred),
      dw_1(*this, "dw_1", definicion, {}, &tabpage_1),
      filas_(filas) {
  tabpage_1.set_tip("Información esencial");
  wf_preparar(dw_1);
  ajustar_al_formulario();
}

void w_base_lista::wf_primera_y_ultima_columnas(const Name& as_primera, const Name& as_ultima) {
  is_primeracolumna = as_primera;
  is_ultimacolumna = as_ultima;
}

void w_base_lista::wf_preparar(DataWindow& adw) {
  adw.set_transaction(conexionbd.of_bd());
  adw.set_colour(gl_fondo);
  for (const DrawingObject& objeto : std::vector(adw.definition().objects)) {
    const bool es_lista =
        objeto.edit.kind == EditStyle::Kind::List || objeto.edit.kind == EditStyle::Kind::DropDown;
    if (es_lista && objeto.tab > 0) adw.column(objeto.name).set_background(gl_color_dropdown);
  }
}

// ---- sizes

// The page takes the width of its list; a form also gives it its height.
void w_base_lista::ajustar_al_formulario() {
  const int barra = units_across(dw_1.verticalScrollBar()->sizeHint().width());
  const int ancho = BandPainter(dw_1).width() + barra + 2 * margen;
  const int alto = dw_1.definition().kind == Definition::Kind::Form
                       ? dw_1.definition().heights[Band::Detail] + 2 * margen
                       : tabpage_1.inner_height();
  const Place& tab = tab_1.place();
  tab_1.resize_to(tab.width + ancho - tabpage_1.inner_width(), tab.height + alto - tabpage_1.inner_height());
}

void w_base_lista::on_open() {
  if (filas_ == Filas::DeLaEmpresa && empresa.id() == "") {
    close_window();
    return;
  }
  const Place& tab = tab_1.place();
  set_outer_size(outer_width() - inner_width() + tab.x + tab.width + margen,
                 std::min(outer_height() - inner_height() + tab.y + tab.height + margen, tallest()));
  on_resize(inner_width(), inner_height());
  dw_1.take_focus();
  post(*this, "dw_1_ue_recuperar");
}

void w_base_lista::on_resize(int ancho, int alto) {
  const Place& tab = tab_1.place();
  tab_1.resize_to(ancho - tab.x - margen, alto - tab.y - margen);
  wf_acomodar_tamanos();
}

void w_base_lista::wf_acomodar_tamanos() {
  dw_1.set_place({borde, borde, tabpage_1.inner_width() - 2 * borde, tabpage_1.inner_height() - 2 * borde});
}

// ---- keys

int w_base_lista::on_key(int key, int) { return key == Key::Enter ? 0 : wf_tecla(dw_1, key); }

int w_base_lista::wf_tecla(DataWindow& adw, int key) {
  switch (key) {
    case Key::F4: post(*this, "ue_boton_insertar"); return 1;
    case Key::F11: post(*this, "ue_boton_salvar"); return 1;
    case Key::Enter:
      if (!is_ultimacolumna.is_empty() && Name(adw.column_name()) == is_ultimacolumna)
        adw.first_field();
      else
        adw.next_field();
      return 1;
    default: return 0;
  }
}

int w_base_lista::dw_1_itemerror() {
  const Text mensaje = std::exchange(is_mensaje_error, "");
  if (mensaje == "") return 0;
  messagebox("Error", mensaje);
  return 1;
}

void w_base_lista::dw_1_scrollvertical() {
  if (ib_sincronizada) dw_1.set_row(dw_1.first_row_on_page());
}
