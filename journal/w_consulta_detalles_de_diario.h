// A window that searches all journal lines of the company.
#pragma once

#include "common/documentos.h"
#include "ui/base/w_base_consultas.h"

class w_consulta_detalles_de_diario : public w_base_consultas {
  Q_OBJECT

 public:
  w_consulta_detalles_de_diario()
      : w_base_consultas("Consulta de detalles de diario", "dwc_detalles_de_diario") {
    ii_help_topic_id = 16;
    lista(dw_1).documento = "idf_documento_contable";
  }

 public slots:
  void ue_relacionado() override {  // tells the user the month of the line's document
    if (dw_1.row() > 0 && !dw_1.is_query_mode())
      f_mostrar_datos_documento(dw_1.get(dw_1.row(), "idf_documento_contable"));
  }
};
