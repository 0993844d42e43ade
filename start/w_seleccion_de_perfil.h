// Lets the user choose a connection profile. It is opened with the name of the profile file, and returns the
// id of the profile.
#pragma once

#include "start/w_dialogo_de_inicio.h"

class w_seleccion_de_perfil : public w_dialogo_de_inicio {
  Q_OBJECT

 public:
  w_seleccion_de_perfil();

 public slots:
  void on_open() override { wf_recuperar(message().text); }
  void pb_aceptar_clicked() override;
  void dw_1_rowfocuschanged(int currentrow);
  void dw_1_doubleclicked() { pb_aceptar_clicked(); }

 private:
  void wf_recuperar(const Text& parametro);

  StaticText st_1{*this, "st_1", "Escoja perfil de conexión a la base de datos", {786, 48, 1463, 64}};
  Picture p_1{*this, "p_1", "Splashv2.JPG", {55, 48, 667, 720}};
};
