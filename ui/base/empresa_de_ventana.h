// The company that a window was opened for. Another one may be chosen while it stays open: it goes on showing
// the rows of its own, but nothing new may be typed, looked up or saved, or it would land in the other one.
#pragma once

#include "app/globales.h"
#include "common/messagebox.h"

class EmpresaDeVentana {
 public:
  const Text& id() const { return id_; }  // "" without a company
  const Text& nombre() const { return nombre_; }
  // Of its account codes, "#-##-###", and the levels of its chart.
  const Text& mascara() const { return mascara_; }
  int niveles() const { return niveles_; }

  bool es_la_actual() const { return id_ == gs_id_empresa; }
  // In ue_cambio_de_empresa(), which runs also when the current one has got another name, or another mask
  // with a copied chart: the window remembers them once it isn't current any more.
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
