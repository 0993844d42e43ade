// Lets the user choose a connection profile, and returns its id. The window is opened with the name of the
// file that contains the profiles. If there is only one profile, or none, the window doesn't ask.
#pragma once

#include "start/perfiles.h"
#include "ui/select/ws_basica.h"

class ws_perfiles_de_conexion : public ws_basica {
  Q_OBJECT

 public:
  ws_perfiles_de_conexion()
      : ws_basica("Zerozez Uvirurur 2. Selección de perfil de conexión a bases de datos",
                  "ds_perfiles_de_conexion", {}, "perfil") {}

  void on_open() override {
    ws_basica::on_open();
    if (dw_1.row_count() < 2) ue_seleccionar();
  }

 private:
  int wf_recuperar(const Text& parametro) override {
    for (const PerfilDeConexion& perfil : perfiles_de_conexion(parametro)) {
      const int fila = dw_1.insert();
      dw_1.set(fila, "perfil", perfil.id);
      dw_1.set(fila, "nombre", perfil.nombre);
    }
    return dw_1.row_count();
  }
};
