// The dialog in which the user divides the total of a document among the columns of the VAT books. Answers
// "1" after writing the new distribution into the document's row, and "" if the user has cancelled.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

struct structdef_parametros_iva {
  DataWindow* interna_dw = nullptr;  // the document's header, whose total is divided
  Text interna_nit;
  int interna_forma_del_iva = 0;  // below 0 for purchases, whose "exports" are exempt amounts
};

// Whether the current company's country has the tax on fuel: only Guatemala does.
bool hay_impuesto_de_combustibles();

class w_iva_de_documento : public Window {
  Q_OBJECT

 public:
  w_iva_de_documento();

 public slots:
  void on_open() override;
  int on_key(int tecla, int) override;
  int dw_1_ue_tecla(int tecla);
  int dw_1_itemchanged(int fila, Text campo, Text dato);
  void pb_ok_clicked();
  void pb_cerrar_clicked() { close_window(); }

 private:
  void wf_sin_impuesto_de_combustibles();
  void wf_asignar_lo_pendiente();

  DataWindow dw_1{*this, "dw_1", "dw_iva_de_documento", {18, 12, 2788, 1204}};
  PictureButton pb_ok{*this, "pb_ok", "Accept.jpg", "Aceptar la distribución (/)", {2422, 1228, 183, 140}};
  PictureButton pb_cerrar{*this, "pb_cerrar", "Cancel.jpg", "Cancelar (Esc)", {2623, 1228, 183, 140}};
  DataWindow* idw = nullptr;  // the document's header, in the window that opened this one
};
