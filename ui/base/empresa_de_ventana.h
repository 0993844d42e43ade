// The company for which a window was opened. If the user chooses another company meanwhile, the window still
// shows the rows of its own. But nothing new may be entered, looked up or saved there, because it would end
// up in the other company's books: check exigir_que_sea_la_actual() first.
#pragma once

#include "app/globales.h"
#include "common/messagebox.h"

class EmpresaDeVentana {
 public:
  const Text& id() const { return id_; }  // "" without a company
  const Text& nombre() const { return nombre_; }
  // The format of its account codes, such as "#-##-###", and the number of levels in its chart of accounts.
  const Text& mascara() const { return mascara_; }
  int niveles() const { return niveles_; }

  bool es_la_actual() const { return id_ == gs_id_empresa; }
  // Call this in ue_cambio_de_empresa(), which also runs when the current company gets another name, or
  // another mask with a copied chart. So the window has the latest values once its company isn't current any
  // more.
  void actualizar() {
    if (es_la_actual()) *this = {};
  }
  // Whether rows of this company may be changed now. If not, the user is told.
  bool exigir_que_sea_la_actual() const {
    if (es_la_actual()) return true;
    messagebox("Restricción del sistema",
               "Esta ventana es de la empresa \"" + nombre_ +
                   "\".\r\n\r\nPara seguir trabajando aquí, selecciónela de nuevo.");
    return false;
  }

 private:
  Text id_ = gs_id_empresa, nombre_ = gs_nombre_empresa, mascara_ = gs_mascara_empresa;
  int niveles_ = gi_niveles_nomenclatura;
};
