// Notes for all companies, and notes of the current one. Notes that are marked as notices are shown when the
// user chooses a company.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_notas : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_notas();

 public slots:
  int dw_1_ue_recuperar() override;

 private:
  Text wf_nombre_de_fila(const Lista& lista, int fila) const override;

  TabPage tabpage_2{tab_1, "tabpage_2", "Notas de la empresa"};
  DataWindow dw_2{*this, "dw_2", "d_notas_empresa", {}, &tabpage_2};
};
