// Asks for a colour. The window is opened with the number of the present colour, and returns the number of
// the chosen colour, or "" if the user cancels.
#pragma once

#include "ui/dialogs/u_colour_picker.h"

class w_colour_picker : public Window {
  Q_OBJECT

 public:
  w_colour_picker() : Window(Kind::Response, "Seleccionador de colores", 1838, 1680) {
    pb_salir.set_default();
    pb_cerrar.set_cancel();
  }

 public slots:
  void on_open() override { uo_cp.uf_set_long(message().text); }
  void pb_salir_clicked() { close_with(uo_cp.uf_get_long()); }
  void pb_cerrar_clicked() { close_with(""); }
  void uo_cp_ue_stddblclk() { post(*this, "pb_salir_clicked"); }

 private:
  u_colour_picker uo_cp{*this, "uo_cp", {0, 0, 1806, 1384}};
  PictureButton pb_salir{*this, "pb_salir", "Accept.jpg", "Aceptar", {1422, 1400, 174, 152}};
  PictureButton pb_cerrar{*this, "pb_cerrar", "Cancel.jpg", "Cancelar", {1614, 1400, 174, 152}};
};
