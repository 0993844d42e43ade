// Connects the palette, the bars and the numbers of the colour picker.
#include "ui/dialogs/u_colour_picker.h"

#include <algorithm>

#include "runtime/window/keys.h"

static QRect lugar_de(const DrawingObject& objeto) {
  return {objeto.x, objeto.y, objeto.width, objeto.height};
}

// ---- u_canal_de_color

u_canal_de_color::u_canal_de_color(QWidget& owner, const char* name, const Text& titulo, const Value& color,
                                   const Place& place)
    : Group(owner, name, place) {
  st.set_text(titulo);
  st.set_text_colour(color);
  st.set_font(8, true);
}

// Unlike mover() and em_changed(), this doesn't tell "changed" itself, because uf_set_long() sets
// the shown colour once all three channels have their values.
void u_canal_de_color::poner(int valor) {
  hsb.set_position(valor);
  em.set_value(valor);
}

void u_canal_de_color::mover(int pasos) {
  hsb.set_position(hsb.position() + pasos);  // the bar accepts only 0 to 255
  // Reads the position back instead of adding the steps again: from 250, 10 steps give 255 in both
  // the bar and the number.
  em.set_value(hsb.position());
  tell("changed");
}

void u_canal_de_color::em_changed() {
  hsb.set_position(em.value());
  tell("changed");
}

// ---- u_colour_picker

u_colour_picker::u_colour_picker(QWidget& owner, const char* name, const Place& place)
    : Group(owner, name, place) {
  gb_1.set_font(8, true);
  dw_std.set_border(false);
  dw_std.set_scroll_bars(false);
  dw_std.insert();
  st_colour.set_lowered_border();
  uf_set_long(rgb(255, 255, 255));
}

// For a system colour, such as that of buttons, the bars show its present shade, so that the user can start
// from there.
void u_colour_picker::uf_set_long(const Number& al_colour) {
  const QColor color = colour_of(al_colour);
  red.poner(color.red());
  green.poner(color.green());
  blue.poner(color.blue());
  // Takes the colour as it was given, not the sum of the bars, so a system colour stays one until
  // uf_newcolour() replaces it with a plain RGB value.
  st_colour.set_background(al_colour);
}

void u_colour_picker::uf_newcolour() {
  st_colour.set_background(rgb(red.valor(), green.valor(), blue.valor()));
}

// Finds the cell under the marker's centre, moved by `paso`, and returns its index, or -1 in a gap
// or beyond the palette. The marker must be the last object of the definition, as its place is
// taken from there.
int u_colour_picker::celda_en(QPoint paso) const {
  const auto& objetos = dw_std.definition().objects;
  const QPoint punto = lugar_de(objetos.back()).center() + paso;
  const auto celda = std::ranges::find_if(objetos, [&](const DrawingObject& objeto) {
    return objeto.kind == DrawingObject::Kind::Text && lugar_de(objeto).contains(punto);
  });
  return celda == objetos.end() ? -1 : int(celda - objetos.begin());
}

void u_colour_picker::tomar(int numero) {
  if (numero < 0) return;  // a click between the cells
  const DrawingObject celda = dw_std.definition().objects[std::size_t(numero)];
  // The frame grows evenly around the cell, so its centre stays the cell's centre, on which
  // celda_en() relies. A cell of 80 by 50 at (100, 100) gets a marker of 98 by 66 at (91, 92).
  if (celda.kind == DrawingObject::Kind::Text)
    dw_std.object("marca").set_place(lugar_de(celda).adjusted(-9, -8, 9, 8));
  uf_set_long(celda.background.fixed);
}

void u_colour_picker::dw_std_clicked(int, Text objeto) {
  // The marker covers its cell, so a click on it counts as one on the cell beneath.
  tomar(objeto == "marca" ? celda_en({}) : dw_std.definition().object_index(objeto));
}

int u_colour_picker::dw_std_ue_tecla(int key) {
  constexpr int ancho = 105, alto = 72;  // the distance between two cells
  const QPoint paso = key == Key::Left    ? QPoint(-ancho, 0)
                      : key == Key::Right ? QPoint(ancho, 0)
                      : key == Key::Up    ? QPoint(0, -alto)
                      : key == Key::Down  ? QPoint(0, alto)
                                          : QPoint();
  if (paso.isNull()) return 0;
  const int celda = celda_en(paso);
  // At the edge of the palette there is no next cell, so the marker stays and the present cell's
  // colour is taken again.
  tomar(celda < 0 ? celda_en({}) : celda);
  return 1;
}
