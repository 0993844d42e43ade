// The company that a window was opened for. Another one may be chosen while it stays open: it goes on showing
// the rows of its own, but nothing new may be typed, looked up or saved, or it would land in the other one.
#pragma once

#include "app/globales.h"
#include "common/messagebox.h"

class EmpresaDeVentana {
 public:
  const Text& id() const { return id_; }  // "" without a company

  // Whether it is still the current one. If not, the user is told.
  bool es_la_actual() const {
    if (id_ == gs_id_empresa) return true;
    messagebox("Restricción del sistema",
               "Esta ventana es de la empresa \"" + nombre_ +
                   "\".\r\n\r\nPara seguir trabajando aquí, selecciónela de nuevo.");
    return false;
  }

 private:
  const Text id_ = gs_id_empresa, nombre_ = gs_nombre_empresa;
};
