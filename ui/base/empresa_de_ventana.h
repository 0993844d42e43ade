// The company for which a window was opened. If the user chooses another company meanwhile, the window goes
// on showing the rows of the first one. But nothing new may be entered, looked up or saved in it, because
// that would end up in the other company's books: check exigir_que_sea_la_actual() first.
#pragma once

#include "app/globales.h"
#include "common/messagebox.h"

class EmpresaDeVentana {
 public:
  const Text& id() const { return id_; }  // "" without a company
  const Text& nombre() const { return nombre_; }
  // The format of the company's account codes, such as "#-##-###", and the number of levels in its chart.
  const Text& mascara() const { return mascara_; }
  int niveles() const { return niveles_; }

  bool es_la_actual() const { return id_ == gs_id_empresa; }
  // Call this in ue_cambio_de_empresa(): the current company may have got another name or chart. The window
  // needs the new data even after the user has chosen another company.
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
