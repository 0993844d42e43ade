// The register of customers and suppliers that all companies share, one row for each NIT, and the template
// after which the company books the documents of the current one.
#pragma once

#include "catalogs/parties/nits_borrados.h"
#include "ui/base/w_base_1_entidad.h"

class w_clientes_y_proveedores : public w_base_1_entidad {
  Q_OBJECT

 public:
  explicit w_clientes_y_proveedores(Kind tipo = Kind::Popup);

 public slots:
  int dw_1_ue_recuperar() override;
  int dw_1_itemchanged(int fila, Text campo, Text texto);
  void dw_1_ue_eliminar() override;
  int dw_1_ue_salvar() override;

  int dw_2_ue_recuperar();
  void tab_1_selectionchanged(int pagina);

 private:
  bool wf_es_otro(const Text& nit) const;  // than those registered in other writing, or the user wants it so
  Fault wf_revisar() override;             // that nobody else registers a new one
  bool wf_confirmar() override;            // new names of who has documents in closed months
  Fault wf_bloquear();
  Fault wf_antes_de_salvar() override;
  Fault wf_despues_de_salvar() override;

  NitsBorrados borrados_;  // since the last save
  // The NITs whose new name holds from now on: the sales books of closed months keep the former one.
  QStringList con_nombre_nuevo_;
  // The NITs with documents whose withholding rate the last save has changed.
  QStringList con_otra_retencion_;

  TabPage tabpage_2{tab_1, "tabpage_2", "Plantilla de jornalización"};
  DataWindow dw_2{*this, "dw_2", "d_plantilla_visualizacion", {}, &tabpage_2};
};
