// What changed in the last versions of the program.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

class w_historia_de_versiones : public Window {
  Q_OBJECT

 public:
  w_historia_de_versiones() : Window(Kind::Response, "Historial de versiones", 3118, 1520) {
    pb_1.set_default();
    pb_1.set_cancel();
  }

 public slots:
  void on_open() override;
  void pb_1_clicked() { close_window(); }

 private:
  void wf_agrega_historia(const Text& as_version, int ai_correlativo, const Text& as_cambio);

  DataWindow dw_1{*this, "dw_1", "d_historial_de_versiones", {18, 20, 3050, 1196}};
  PictureButton pb_1{*this, "pb_1", "Accept.jpg", "Cerrar", {2894, 1232, 174, 152}};
};
