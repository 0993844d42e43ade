// All documents of the company: what one looks for, where the other one of a reversed pair lies, and the
// reversal of a document.
#pragma once

#include "ui/base/w_base_consultas.h"

class w_consulta_documentos : public w_base_consultas {
  Q_OBJECT

 public:
  w_consulta_documentos();

 public slots:
  void uo_botones_constructor() override;
  void ue_revertir();
  void ue_relacionado() override;
  void ue_imprimir();

  // The commands act on the document that was clicked or reached last, wherever one has scrolled since. Until
  // there is one, that is the first in view.
  int dw_1_ue_recuperar() override;
  void dw_1_rowfocuschanged(int fila);
  int dw_1_itemchanged(int fila, Text campo, Text dato);
  void dw_1_clicked(int fila) {
    if (fila > 0) wf_sincronizar_firstrowonpage(false);
  }

 private:
  int wf_elegido();  // and shows it; 0 for none
  void wf_mostrar(int fila, const DataStore& documento);
  bool wf_releer(int fila);  // false: all rows were read again
  void wf_mostrar_reversion(int fila, const DataStore& reversion);
};
