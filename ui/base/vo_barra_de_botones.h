// The button bar of the maintenance windows. Each button triggers an event of its window, which decides what
// is done: ue_boton_salvar, ue_boton_recuperar, ue_boton_insertar and so on.
#pragma once

#include "ui/base/vo_botones.h"

class vo_barra_de_botones : public vo_botones {
 public:
  vo_barra_de_botones(QWidget& owner, const char* name, const Place& place);

  // By their numbers: 1 save, 2 retrieve, 3 add, 4 first, 5 previous, 6 next, 7 last, 8 delete, 9 sort,
  // 10 import, 11 help. Sort and import stay away until they are enabled.
  int of_habilitar(int ai_indice) { return mostrar(ai_indice, true); }
  int of_deshabilitar(int ai_indice) { return mostrar(ai_indice, false); }
  int of_habilitar_importar() { return of_habilitar(10); }

 private:
  int mostrar(int indice, bool habilitado);
};
