// Places, hides and shows the button bar of the frame. Every choice takes effect at once, and lasts until the
// program ends.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/frame.h"

class w_a_ruzavoz_toolbars : public Window {
  Q_OBJECT

 public:
  w_a_ruzavoz_toolbars() : Window(Kind::Response, "Barra de botones", 1157, 856) {
    cb_visible.set_default();
    cb_done.set_cancel();
  }

 public slots:
  void on_open() override;
  void rb_left_clicked() { iw_window->set_bar_place(Frame::BarPlace::Left); }
  void rb_top_clicked() { iw_window->set_bar_place(Frame::BarPlace::Top); }
  void rb_right_clicked() { iw_window->set_bar_place(Frame::BarPlace::Right); }
  void rb_bottom_clicked() { iw_window->set_bar_place(Frame::BarPlace::Bottom); }
  void rb_floating_clicked() { iw_window->set_bar_place(Frame::BarPlace::Floating); }
  void cbx_showtext_clicked() { ButtonBar::show_texts(cbx_showtext.is_checked()); }
  void cbx_showtips_clicked() { ButtonBar::show_tips(cbx_showtips.is_checked()); }
  void cb_visible_clicked();
  void cb_done_clicked() { close_window(); }

 private:
  void nombrar_accion() { cb_visible.set_text(iw_window->is_bar_shown() ? "&Esconder" : "&Mostrar"); }

  Frame* iw_window = nullptr;

  GroupBox gb_options{*this, "gb_options", "Ubicación", {27, 16, 600, 520}};
  RadioButton rb_left{*this, "rb_left", "&Izquierda", {36, 72, 500, 80}, &gb_options};
  RadioButton rb_top{*this, "rb_top", "&Arriba", {36, 160, 500, 80}, &gb_options};
  RadioButton rb_right{*this, "rb_right", "&Derecha", {36, 248, 500, 80}, &gb_options};
  RadioButton rb_bottom{*this, "rb_bottom", "&Abajo", {36, 336, 500, 80}, &gb_options};
  RadioButton rb_floating{*this, "rb_floating", "&Flotante", {36, 424, 500, 80}, &gb_options};
  CheckBox cbx_showtext{*this, "cbx_showtext", "Mostrar Te&xto", {36, 560, 600, 80}};
  CheckBox cbx_showtips{*this, "cbx_showtips", "Mostrar &Tips", {36, 648, 600, 80}};
  CommandButton cb_visible{*this, "cb_visible", "&Esconder", {690, 32, 402, 112}};
  CommandButton cb_done{*this, "cb_done", "&Terminar", {690, 156, 402, 112}};
};
