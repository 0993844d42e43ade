// Deletes a company with all its books. The user must type its NIT (tax number), and confirm twice before
// anything is final.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

class w_eliminar_una_empresa : public Window {
  Q_OBJECT

 public:
  w_eliminar_una_empresa() : Window(Kind::Response, "Eliminar totalmente una empresa", 2500, 1100) {}

 public slots:
  void on_open() override;
  void dw_1_constructor();
  void dw_1_buttonclicked() { wf_empresa(); }
  int dw_1_ue_tecla(int key);
  void pb_1_clicked();
  void pb_cerrar_clicked() { close_window(); }

 private:
  int wf_empresa();   // asks for the company; returns 1 if one was chosen, else -1
  int wf_eliminar();  // 1 if the company was deleted, else -1

  DataWindow dw_1{*this, "dw_1", "d_eliminacion_datos_una_empresa", {18, 20, 2420, 760}};
  PictureButton pb_1{*this, "pb_1", "Delete.jpg", "Eliminar la empresa", {2070, 800, 174, 152}};
  PictureButton pb_cerrar{*this, "pb_cerrar", "Cancel.jpg", "Cerrar", {2262, 800, 174, 152}};
};
