// The income statement of a fiscal year, month by month: its first half, or all of it.
#pragma once

#include "reports/statements/w_resultados.h"

// Two report windows share the same questions, the year and the level, and the same retrieval.
// They differ only in the report definition that each constructor passes up to w_resultados. A
// change to the half-year class also reaches the whole-year one, which derives from it.
class wr_estado_de_resultados_acumulado_1semes : public w_resultados {
  Q_OBJECT

 public:
  wr_estado_de_resultados_acumulado_1semes()
      : wr_estado_de_resultados_acumulado_1semes("dwr_estado_de_resultados_acumulado_1sem") {}

 protected:
  // Lets the derived class replace the definition, while the title stays the same for both.
  explicit wr_estado_de_resultados_acumulado_1semes(const char* definicion)
      : w_resultados("Estado de resultados detallado por mes", definicion) {}

 private:
  Preguntas preguntas() override {
    return {"Estado de Resultados", {{"ano", is_ano}, {"nivel", ii_nivel}}, sin_cuentas};
  }
  int dw_1_ue_recuperar() override;
  void nombrar_meses();

  Text is_ano;
  int ii_nivel = 4;
};

class wr_estado_de_resultados_acumulado : public wr_estado_de_resultados_acumulado_1semes {
  Q_OBJECT

 public:
  wr_estado_de_resultados_acumulado()
      : wr_estado_de_resultados_acumulado_1semes("dwr_estado_de_resultados_acumulado") {}
};
