// The register of customers and suppliers, which all companies share. It has one row for each NIT (tax
// number). The second page shows the party's template: the document whose lines the current company copies
// into new documents of this party.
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
  // Whether the NIT isn't registered yet in another spelling, or the user wants both spellings.
  bool wf_confirmar_otra_escritura(const Text& nit) const;
  Fault wf_revisar() override;   // refuses a NIT that another workstation is registering
  bool wf_confirmar() override;  // asks before a party with documents in closed months is renamed
  Fault wf_bloquear();
  Fault wf_antes_de_salvar() override;
  Fault wf_despues_de_salvar() override;

  NitsBorrados borrados_;
  // NITs whose new name is valid only from now on: the sales books of closed months keep the former one.
  QStringList con_nombre_nuevo_;
  // NITs that have documents, and whose rate of withheld tax the last save has changed.
  QStringList con_otra_retencion_;

  TabPage tabpage_2{tab_1, "tabpage_2", "Plantilla de jornalización"};
  DataWindow dw_2{*this, "dw_2", "d_plantilla_visualizacion", {}, &tabpage_2};
};
