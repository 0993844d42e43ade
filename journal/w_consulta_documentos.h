// A window that searches all documents of the company, and reverses them. For a reversed document it also
// shows the month of its reversal, for a reversal the month of the reversed document.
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

  // These functions make the commands act on the document that was clicked or reached last, even if the user
  // has scrolled away from it. Before there is one, they act on the first document in view.
  int dw_1_ue_recuperar() override;
  void dw_1_rowfocuschanged(int fila);
  int dw_1_itemchanged(int fila, Text campo, Text dato);
  void dw_1_clicked(int fila) {
    if (fila > 0) wf_sincronizar_firstrowonpage(false);
  }

 private:
  int wf_elegido();  // the row for a command, scrolled into view; 0 if there is none
  void wf_mostrar(int fila, const DataStore& documento);
  bool wf_releer(int fila);  // false if the document can't be read: then all rows are read again
  void wf_mostrar_reversion(int fila, const DataStore& reversion);
};
