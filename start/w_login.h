// The sign-in dialog. Returns the id of the user, or "" if he has cancelled or failed three times.
#pragma once

#include "start/w_dialogo_de_inicio.h"

class w_login : public w_dialogo_de_inicio {
  Q_OBJECT

 public:
  w_login();

 public slots:
  void dw_1_constructor();
  int dw_1_ue_tecla(int key) override;
  void pb_aceptar_clicked() override;

 private:
  void rechazar();

  Picture p_1{*this, "p_1", "Splashv2.JPG", {55, 48, 667, 720}};
  int ii_conteovecesfallidas = 0;
};
