// Encrypts a database password for the profile file. Whoever sets up an office copies the result into that
// file.
#pragma once

#include "start/w_dialogo_de_inicio.h"

class w_generador_password_ini : public w_dialogo_de_inicio {
  Q_OBJECT

 public:
  w_generador_password_ini();

 public slots:
  void dw_1_constructor();
  void on_open() override;
  void pb_aceptar_clicked() override;
};
