// The document types of the company: how the documents of each kind are entered, booked and reported.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_documentos : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_documentos();

 public slots:
  int dw_1_ue_recuperar() override;
  void dw_1_ue_insertar() override;
  void dw_1_itemchanged(int fila, Text campo, Text texto);
  void dw_1_buttonclicked(int fila, Text boton);
  void ue_importar() override;  // copies a type, also one of another company

 private:
  void wf_copiar_de(DataStore& origen, int fila);
};
