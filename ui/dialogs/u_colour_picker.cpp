// Keeps palette, bars and numbers in step with the colour.
#include "ui/dialogs/u_colour_picker.h"

// ---- u_canal_de_color

u_canal_de_color::u_canal_de_color(QWidget& owner, const char* name, const Text& titulo, const Value& color,
                                   const Place& place)
    : Group(owner, name, place) {
  st.set_text(titulo);
  st.set_text_colour(color);
  st.set_font(8, true);
}

void u_canal_de_color::poner(int valor) {
  hsb.set_position(valor);
  em.set_value(valor);
}

void u_canal_de_color::mover(int pasos) {
  hsb.set_position(hsb.position() + pasos);  // never beyond its ends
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
  dw_std.setFocusPolicy(Qt::NoFocus);  // the keyboard mixes colours
  dw_std.insert();
  st_colour.set_lowered_border();
  uf_set_long(rgb(255, 255, 255));
  red.take_focus();
}

// The bars show the colour as it is drawn, so that one can go on from any part of the desktop.
void u_colour_picker::uf_set_long(const Number& al_colour) {
  const QColor color = colour_of(al_colour);
  red.poner(color.red());
  green.poner(color.green());
  blue.poner(color.blue());
  st_colour.set_background(al_colour);
}

void u_colour_picker::uf_newcolour() {
  st_colour.set_background(rgb(red.valor(), green.valor(), blue.valor()));
}

void u_colour_picker::dw_std_clicked(int, Text objeto) {
  if (objeto != "") uf_set_long(dw_std.object(objeto)->background.fixed);
}
