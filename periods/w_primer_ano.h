// Asks for a company's first fiscal year: the answer is the year, "" when the user cancelled.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

class w_primer_ano : public Window {
  Q_OBJECT

 public:
  w_primer_ano();

 public slots:
  void dw_1_constructor();
  void pb_1_clicked();
  void pb_2_clicked() { close_window(); }

 private:
  DataWindow dw_1{*this, "dw_1", "dw_primer_ano", {18, 20, 1600, 680}};
  PictureButton pb_1{*this, "pb_1", "Accept.jpg", "Aceptar", {1252, 720, 174, 152}};
  PictureButton pb_2{*this, "pb_2", "Cancel.jpg", "Cancelar", {1444, 720, 174, 152}};
};
