// The document types of the company: how the documents of each kind are entered, booked and reported.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_documentos : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_documentos();

 public slots:
  void dw_1_ue_insertar() override;
  void dw_1_itemchanged(int fila, Text campo, Text texto);
  void dw_1_buttonclicked(int fila, Text boton);
  void ue_elegir_color();
  void ue_importar() override;  // copies a document type of this or another company

 private:
  // In the colour field, F2 or the space bar opens the colour picker.
  int wf_tecla(DataWindow& adw, int key) override;
  void wf_llenar_listas() override;
  Fault wf_revisar() override;  // refuses types that lack a VAT account, or the choice of debit or credit
  bool wf_confirmar() override;
  Fault wf_antes_de_salvar() override;
  bool wf_confirmar_contradicciones();
  void wf_volver_a_lo_guardado(int fila, const Name& cambiado, const Value& elegido);
  void wf_proponer_lados(int fila, int lado);
  void wf_proponer_saldos(int fila, const Text& relacion, const Value& cuenta_del_total);
  void wf_seguir_al_total(int fila, const Value& cuenta);
  bool wf_es_al_credito(int fila, const Value& cuenta);  // `cuenta`: the account for the total
  void wf_proponer_cuenta_del_total(int fila, const Text& banco);
  void wf_ir_a(int fila, const Name& campo);
  void wf_copiar_de(DataStore& origen, int fila);
};
