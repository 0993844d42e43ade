// The button bar of the maintenance windows. Each button triggers an event, such as ue_boton_salvar or
// ue_boton_insertar, and its window decides what that event does.
#pragma once

#include "ui/base/vo_botones.h"

class vo_barra_de_botones : public vo_botones {
 public:
  vo_barra_de_botones(QWidget& owner, const char* name, const Place& place);

  // These take the number of a button: 1 save, 2 retrieve, 3 add, 4 first, 5 previous, 6 next, 7 last,
  // 8 delete, 9 sort, 10 import, 11 help. Sort and import are hidden until they are enabled.
  int of_habilitar(int ai_indice) { return mostrar(ai_indice, true); }
  int of_deshabilitar(int ai_indice) { return mostrar(ai_indice, false); }
  int of_habilitar_importar() { return of_habilitar(10); }

 private:
  int mostrar(int indice, bool habilitado);
};
