// Marks the documents of a bank account with the month in whose bank statement they appeared. Those without a
// mark are still in circulation.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_reconciliacion : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_reconciliacion();

 public slots:
  void on_reopen() override;
  int dw_1_ue_recuperar() override;  // asks for the documents and the month
  int dw_1_ue_tecla(int key);
  void dw_1_doubleclicked(int fila);
  void dw_1_buttonclicked(int fila, Text boton);
  int dw_1_ue_salvar() override;

 private:
  struct Marca {
    Value documento, mes;
    Text nombre;  // as the list showed it
  };

  Text wf_nombre_de_fila(const Lista& lista, int fila) const override;
  bool wf_dejar_marcas();          // asks where they aren't saved yet
  bool wf_marcar();                // the current document; false when it has its month already
  std::vector<Marca> wf_marcas();  // that aren't saved yet
  Text wf_sin_salvar(const std::vector<Marca>& marcas);
  Fault wf_escribir_marcas(int& ajenas);  // counts those that were changed elsewhere meanwhile
  Fault wf_bloquear_meses();

  Text is_documento, is_tipo;                         // the type of its documents, and its name
  Text is_periodo_conciliacion, is_mes_conciliacion;  // with which its documents are marked
};
