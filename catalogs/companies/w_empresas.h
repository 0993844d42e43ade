// The companies whose books are kept. Users see those that they may open, "admin" sees all.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_empresas : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_empresas();

 public slots:
  int dw_1_ue_recuperar() override;
  int dw_1_itemchanged(int fila, Text campo, Text texto);
  void dw_1_ue_eliminar() override;
  int dw_1_ue_salvar() override;
  // Adds an imported company to the list, or removes a deleted one. Unsaved work in other rows stays.
  void ue_empresa_cambiada(Text id) { dw_1.read_again("id_empresa", id); }

 private:
  void wf_cambio_iso_pais(int fila, const Text& as_texto);
  Fault wf_antes_de_salvar() override;
  Fault wf_despues_de_salvar() override;
};
