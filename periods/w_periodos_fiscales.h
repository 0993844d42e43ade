// The company's fiscal years, and below them the months of the current row's year.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_periodos_fiscales : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_periodos_fiscales();

 public slots:
  void dw_1_ue_insertar() override;  // creates the next year with its months
  int dw_1_itemchanged(int fila, Text campo, Text texto);
  int dw_2_ue_recuperar();
  int dw_2_itemchanged(int fila, Text campo, Text texto);

 private:
  Text ano_propuesto();  // "" if the user cancels
  void wf_acomodar_tamanos() override;
  bool wf_dejar_fila() override;
  Fault wf_revisar() override;
  Fault wf_antes_de_salvar() override;
  Fault wf_despues_de_salvar() override;

  DataWindow dw_2{*this, "dw_2", "dw_periodos_mensuales", {}, &tabpage_1};
};
