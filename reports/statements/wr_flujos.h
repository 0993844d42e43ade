// The cash flow, and the sources and uses of funds, between two months.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"
#include "runtime/values/functions.h"

// Two report windows hand their questions and their retrieval to w_ruzavoz_reporte by overriding
// its virtual methods. The questions are tied to the fields, and the retrieval reads its arguments
// from the same fields, so a new question needs a change in both methods.
class wr_estado_de_flujo_de_efectivo : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_estado_de_flujo_de_efectivo()
      : w_ruzavoz_reporte("Estado de Flujo de Efectivo", "d_estado_flujo_de_efectivo") {
    ii_help_topic_id = 6;
  }

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;
  void agregar_resultado();

  Text is_periodo_inicio, is_periodo_final, is_certificar = "S";
  // Set once, when the window is created. It's only the first value, because the questions offer
  // this field too.
  Date id_fecha_final = today();  // the date on the certificate
  int ii_folio = 1;
};

class wr_estado_de_origen_y_aplicacion : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_estado_de_origen_y_aplicacion()
      : w_ruzavoz_reporte("Estado de Origen y Aplicación de los Fondos",
                          "d_estado_de_origen_y_aplicacion_de_fondo") {
    ii_help_topic_id = 6;
  }

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;

  Text is_periodo_inicio, is_periodo_final;
};
