// Lists the months of the company. The user closes the chosen one, or opens it again.
#pragma once

#include "ui/base/vo_botones.h"
#include "ui/base/w_base_lista.h"

class w_proceso_abrir_cerrar_periodos : public w_base_lista {
  Q_OBJECT

 public:
  w_proceso_abrir_cerrar_periodos();

 public slots:
  void uo_1_constructor();
  int dw_1_ue_recuperar() override;  // the chosen month stays the current row
  void ue_catalogos_cambiados() override { dw_1_ue_recuperar(); }
  int dw_1_ue_tecla(int tecla);
  void dw_1_doubleclicked(int fila);

  void ue_cambiar();

 private:
  void wf_cerrar(const Text& id_mes, const Text& mes);
  void wf_abrir(const Text& id_mes, const Text& mes);

  vo_botones uo_1{*this, "uo_1", {18, 12, 2217, 168}};
};
