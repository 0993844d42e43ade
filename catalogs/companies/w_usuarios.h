// The users who may sign in, and the companies that each of them may open. Only "admin" can open this window.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_usuarios : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_usuarios();

 public slots:
  int dw_1_itemchanged(int fila, Text campo, Text texto);
  void dw_1_ue_eliminar() override;
  int dw_1_ue_salvar() override;

  int dw_derechos_ue_recuperar();
  // Adds an imported company, or removes a deleted one, also while other companies are ticked but not saved.
  void ue_empresa_cambiada(Text id) {
    if (dw_derechos.row_count() > 0) dw_derechos.read_again("id_empresa", id);
  }

 private:
  int cambiar_usuario(int fila, const Text& texto);
  int cambiar_password(int fila, const Text& texto);
  Text wf_cambiados_sin_contrasena() const;  // changed users without a password: "ana, beto"
  bool wf_confirmar() override;
  Fault wf_antes_de_salvar() override;
  Text wf_siguiente_paso() override;
  void wf_acomodar_tamanos() override;

  // The user list is as wide as the page is now. Later the constructor widens the page for the companies.
  const int il_ancho_de_usuarios = tabpage_1.inner_width();
  DataWindow dw_derechos{*this, "dw_derechos", "d_usuarios_empresas", {}, &tabpage_1};
};
