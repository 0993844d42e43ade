// Lets the user choose a colour from a palette, or mix one with three bars. A system colour, such as that of
// buttons, keeps its own number until the user changes it.
#pragma once

#include "runtime/values/functions.h"
#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/group.h"

// Red, green or blue: a bar and a number from 0 to 255, which change together.
class u_canal_de_color : public Group {
  Q_OBJECT

 public:
  u_canal_de_color(QWidget& owner, const char* name, const Text& titulo, const Value& color,
                   const Place& place);
  std::vector<const char*> events() const override { return {"changed()"}; }
  Number valor() const { return em.value(); }
  void poner(int valor);
  void take_focus() { em.take_focus(); }

 public slots:
  void hsb_lineleft() { mover(-1); }
  void hsb_lineright() { mover(1); }
  void hsb_pageleft() { mover(-25); }
  void hsb_pageright() { mover(25); }
  void hsb_moved() { mover(0); }
  void em_changed();

 private:
  void mover(int pasos);

  StaticText st{*this, "st", "", {0, 12, 210, 60}};
  ScrollBar hsb{*this, "hsb", 0, 255, {220, 8, 820, 72}};
  NumberField em{*this, "em", 0, 255, {1060, 0, 210, 88}};
};

class u_colour_picker : public Group {
  Q_OBJECT

 public:
  u_colour_picker(QWidget& owner, const char* name, const Place& place);
  // The user has double-clicked a colour in the palette.
  std::vector<const char*> events() const override { return {"ue_stddblclk()"}; }
  Number uf_get_long() const { return st_colour.background(); }
  void uf_set_long(const Number& al_colour);

 public slots:
  void dw_std_clicked(int row, Text objeto);
  int dw_std_ue_tecla(int key);  // the arrow keys choose the next colour
  void dw_std_getfocus() { dw_std.object("marca").set_visible(1); }
  void dw_std_losefocus() { dw_std.object("marca").set_visible(0); }
  void dw_std_doubleclicked() { tell("ue_stddblclk"); }
  void red_changed() { uf_newcolour(); }
  void green_changed() { uf_newcolour(); }
  void blue_changed() { uf_newcolour(); }

 private:
  void uf_newcolour();
  int celda_en(QPoint paso) const;  // the cell at this distance from the marked one, or -1
  void tomar(int celda);

  GroupBox gb_1{*this, "gb_1", "Colores predefinidos", {18, 8, 1770, 964}};
  DataWindow dw_std{*this, "dw_std", "d_colour_picker", {54, 80, 1700, 876}};
  GroupBox gb_2{*this, "gb_2", "Construya su propio color", {18, 988, 1770, 388}};
  u_canal_de_color red{*this, "red", "Rojo", rgb(255, 0, 0), {54, 1064, 1280, 88}};
  u_canal_de_color green{*this, "green", "Verde", rgb(0, 128, 0), {54, 1164, 1280, 88}};
  u_canal_de_color blue{*this, "blue", "Azul", rgb(0, 0, 128), {54, 1264, 1280, 88}};
  StaticText st_colour{*this, "st_colour", "", {1370, 1064, 380, 288}};
};
