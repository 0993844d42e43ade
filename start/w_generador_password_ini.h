// Writes a database password as the profile file wants it. Whoever sets up an office copies the result there.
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
