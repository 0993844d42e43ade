// Calculates the total of a special invoice from the amount that remains after income tax. It can stay open,
// and saves nothing.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

class w_calculadora_facturas_especiales : public Window {
  Q_OBJECT

 public:
  w_calculadora_facturas_especiales()
      : Window(Kind::Popup, "Calculadora FE", 1409, 1688, TitleBar | CloseBox | MinimiseBox | Centred) {
    pb_2.set_cancel();
  }

 public slots:
  void dw_1_constructor();
  // Enter goes through the fields, never to a button, which would close the window. After a new amount the
  // cursor stays, so that the next amount replaces it.
  int dw_1_ue_tecla(int key);
  void pb_1_clicked() { close_window(); }
  void pb_2_clicked() { close_window(); }

 private:
  DataWindow dw_1{*this, "dw_1", "d_calculadora_fact_esp", {32, 28, 1313, 1356}};
  PictureButton pb_1{*this, "pb_1", "Accept.jpg", "Cerrar", {979, 1408, 174, 152}};
  PictureButton pb_2{*this, "pb_2", "Cancel.jpg", "Cerrar", {1171, 1408, 174, 152}};
};
