// A list of the function keys for data entry. It can stay open beside the other windows.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

class w_ayuda_rapida_teclas : public Window {
  Q_OBJECT

 public:
  w_ayuda_rapida_teclas();

 public slots:
  void dw_1_constructor();
  void pb_ok_clicked() { close_window(); }

 private:
  void wf_insertar(const Text& pantalla, const Text& tecla, const Text& funcion, const Text& descripcion);

  DataWindow dw_1{*this, "dw_1", "dw_ayuda_teclas", {27, 12, 2812, 1276}};
  PictureButton pb_ok{*this, "pb_ok", "Accept.jpg", "Cerrar", {2665, 1304, 174, 152}};
};
