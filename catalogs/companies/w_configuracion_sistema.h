// Shows the settings of the whole database. They can't be changed here.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_configuracion_sistema : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_configuracion_sistema()
      : w_base_1_entidad("Configuración de la base de datos actual", "d_parametros_sistema", Filas::DeTodos) {
    lista(dw_1).fija = true;
    uo_botones.hide();
  }
};
