// Windows with a fixed list of lines, and a button that closes them: what changed in each version, and how to
// do by hand what the program doesn't do.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

class w_mensaje_por_lineas : public Window {
  Q_OBJECT

 public slots:
  void pb_1_clicked() { close_window(); }

 protected:
  w_mensaje_por_lineas(const Text& titulo, const char* lista = "d_mensaje_por_lineas");
  // Lines may be added in any order, because the list sorts them by version and number.
  int wf_agrega_linea(const Text& as_version, int ai_correlativo, const Text& as_cambio);

  DataWindow dw_1;

 private:
  PictureButton pb_1{*this, "pb_1", "Accept.jpg", "Cerrar", {2894, 1232, 174, 152}};
};

class w_historia_de_versiones : public w_mensaje_por_lineas {
  Q_OBJECT

 public:
  w_historia_de_versiones() : w_mensaje_por_lineas("Historial de versiones", "d_historial_de_versiones") {}

 public slots:
  void on_open() override;
};

class w_instructivo_backup : public w_mensaje_por_lineas {
  Q_OBJECT

 public:
  w_instructivo_backup() : w_mensaje_por_lineas("Instructivo de backup") {}

 public slots:
  void on_open() override;
};

class w_instructivo_nerd : public w_mensaje_por_lineas {
  Q_OBJECT

 public:
  w_instructivo_nerd() : w_mensaje_por_lineas("Instructivo NERD de la base de datos") {}

 public slots:
  void on_open() override;
};
