// Marks the documents of a bank account with the month in whose bank statement they appeared. Documents
// without a mark are still outstanding.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_reconciliacion : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_reconciliacion();

 public slots:
  void on_reopen() override;
  int dw_1_ue_recuperar() override;  // asks for the document type and the month
  int dw_1_ue_tecla(int key);
  void dw_1_doubleclicked(int fila);
  void dw_1_buttonclicked(int fila, Text boton);
  int dw_1_ue_salvar() override;

 private:
  struct Marca {
    Value documento, mes;
    Text nombre;  // names the document in messages
  };

  Text wf_nombre_de_fila(const Lista& lista, int fila) const override;
  bool wf_dejar_marcas();          // asks about unsaved marks; false if the user stays in this list
  bool wf_marcar();                // marks the current document; false if it already has a mark
  std::vector<Marca> wf_marcas();  // the unsaved marks
  Text wf_sin_salvar(const std::vector<Marca>& marcas);
  Fault wf_escribir_marcas(int& ajenas);  // `ajenas` counts documents that others have changed
  Fault wf_bloquear_meses();

  Text is_documento, is_tipo;                         // the type of the listed documents, and its name
  Text is_periodo_conciliacion, is_mes_conciliacion;  // the month that new marks get, and its name
};
