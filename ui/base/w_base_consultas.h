// The base of the query windows: a list of the company's rows, which the user narrows by typing search
// criteria into an empty form. A derived class gives a title, a definition whose argument is the company's
// id, and its own commands:
//
//   class w_consulta_detalles_de_diario : public w_base_consultas {
//    public:
//     w_consulta_detalles_de_diario()
//         : w_base_consultas("Consulta de detalles de diario", "dwc_detalles_de_diario") {
//       ii_help_topic_id = 16;
//     }
//   };
//
// The title of the page tells what the list shows: all rows, the form for criteria, or the rows found.
#pragma once

#include "ui/base/vo_botones.h"
#include "ui/base/w_base_lista.h"

class w_base_consultas : public w_base_lista {
  Q_OBJECT

 public slots:
  virtual void uo_botones_constructor();

  void on_reopen() override;
  void ue_recuperar();  // shows all rows again
  void ue_consulta();   // shows the form for criteria; if it is open, the rows found
  virtual void ue_relacionado() {}
  void ue_boton_salvar() { dw_1_ue_salvar(); }  // F11, if a derived class allows changes
  virtual int dw_1_ue_salvar();

 protected:
  w_base_consultas(const Text& titulo, const char* definicion);

  void wf_olvidar_lo_buscado();

  vo_botones_consultas uo_botones{*this, "uo_botones", {32, 8, 3177, 168}};
};
