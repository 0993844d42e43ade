// A small editor of entries: a header, its lines, and F11 to save.
#pragma once

#include "runtime/window/datawindow.h"

class w_asiento : public Window {
  Q_OBJECT

 public:
  w_asiento() : Window(Kind::Main, "Asiento", 3200, 2200) {}

 public slots:
  void on_open() override;
  void dw_2_getfocus();
  int dw_2_itemchanged(int row, Text column, Text data);
  int dw_1_ue_tecla(int key, int) { return tecla(dw_1, key); }
  int dw_2_ue_tecla(int key, int) { return tecla(dw_2, key); }
  void salvar();

 private:
  int tecla(DataWindow& dw, int key);

  DataWindow dw_1{*this, "dw_1", "dw_documentos_contables", {5, 8, 3127, 916}};
  DataWindow dw_2{*this, "dw_2", "dw_detalle_de_diario", {5, 932, 3127, 1100}};
};
