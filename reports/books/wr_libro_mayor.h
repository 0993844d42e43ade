// The general ledger of a month: by entry, by document date, or with summary entries.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

class wr_libro_mayor : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_libro_mayor() : wr_libro_mayor("Mayor", "Libro Mayor", "dwr_libro_mayor") {}

 protected:
  wr_libro_mayor(const Text& titulo, const Text& pregunta, const char* definicion)
      : w_ruzavoz_reporte(titulo, definicion), is_pregunta(pregunta) {}
  // The text for an account without entries.
  Campos campos_sin_movimiento{{"descripcion_del_detalle", "Sin movimiento en el período"}};

 private:
  Preguntas preguntas() override {
    return {is_pregunta, {{"periodo_inicio", is_periodo_inicio}, {"folio", il_folio}}};
  }
  int dw_1_ue_recuperar() override;

  const Text is_pregunta;  // the title of the parameter dialog
  Text is_periodo_inicio;
  int il_folio = 1;
};

class wr_libro_mayor_orden_fechas : public wr_libro_mayor {
  Q_OBJECT

 public:
  wr_libro_mayor_orden_fechas()
      : wr_libro_mayor("Mayor ordenado por fecha de documentos",
                       "Libro Mayor Ordenado por Fechas de Documentos", "dwr_libro_mayor_ordenado_fechas") {}
};

class wr_libro_mayor_resumido : public wr_libro_mayor {
  Q_OBJECT

 public:
  wr_libro_mayor_resumido() : wr_libro_mayor("Mayor", "Libro Mayor Resumido", "dwr_libro_mayor_resumido") {
    campos_sin_movimiento = {{"descripcion_poliza_resumen", "Sin movimiento en "}};
  }
};
