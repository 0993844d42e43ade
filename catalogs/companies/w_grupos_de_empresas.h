// Groups of companies that share one trial balance, and the members of each group.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_grupos_de_empresas : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_grupos_de_empresas();

 public slots:
  int dw_2_ue_recuperar();

 private:
  Fault wf_antes_de_salvar() override;

  TabPage tabpage_2{tab_1, "tabpage_2", "Miembros"};
  DataWindow dw_2{*this, "dw_2", "d_miembros_de_grupo_de_empresas", {}, &tabpage_2};
};
