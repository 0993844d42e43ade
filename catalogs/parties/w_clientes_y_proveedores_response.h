// Registers a NIT that the journal editor hasn't found. The window is opened with that NIT; F8 saves and
// returns to the document.
#pragma once

#include "catalogs/parties/w_clientes_y_proveedores.h"

class w_clientes_y_proveedores_response : public w_clientes_y_proveedores {
  Q_OBJECT

 public:
  w_clientes_y_proveedores_response();

 public slots:
  void on_open() override;
  void ue_agregar_nit();
  void ue_salvar_y_cerrar();
  int dw_1_ue_salvar() override;

 private:
  int wf_tecla(DataWindow& adw, int key) override;
  Text wf_siguiente_paso() override { return "F8 salva el NIT y vuelve al documento"; }
};
