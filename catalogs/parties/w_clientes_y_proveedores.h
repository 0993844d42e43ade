// The register of customers and suppliers that all companies share, one row for each NIT, and the template
// after which the company books the documents of the current one.
#pragma once

#include <map>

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
  // Whether the NIT may be deleted: 1 when it has no documents, or when `destino` shall take them over.
  int wf_validar_documentos_nit(const Text& as_nit, Text& destino);
  // A NIT and those whose documents it takes over with the next save.
  std::vector<Text> con_los_que_recibe(const Text& nit) const;
  int documentos_de(const Text& nit) const;  // of all these
  bool wf_confirmar_repetidos(const Text& de, const Text& a) const;
  bool wf_confirmar_traslado(const Text& de, const Text& a) const;
  Fault antes_de_borrar(const Text& nit);
  Fault wf_revisar() override;   // that nobody else registers a new one
  bool wf_confirmar() override;  // new names of who has documents in closed months
  Fault wf_bloquear();
  Fault wf_antes_de_salvar() override;
  Fault wf_despues_de_salvar() override;

  // The rows deleted since the last save, by their NIT, and to which other one their documents go with it.
  std::map<QString, Text> borrados_;
  // The NITs whose new name holds from now on: the sales books of closed months keep the former one.
  QStringList con_nombre_nuevo_;
  // The NITs with documents whose withholding rate the last save has changed.
  QStringList con_otra_retencion_;

  TabPage tabpage_2{tab_1, "tabpage_2", "Plantilla de jornalización"};
  DataWindow dw_2{*this, "dw_2", "d_plantilla_visualizacion", {}, &tabpage_2};
};
