// Graphs: one account month by month, and a month's expenses or costs by account.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

// Both graph reports use one scheme: preguntas() describes the parameters, and dw_1_ue_recuperar()
// retrieves the rows with the values held in the private fields. The first class keeps a range of
// months and one account, the second a single month with a level and a category.
class wr_grafica_una_cuenta_periodo : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_grafica_una_cuenta_periodo()
      : w_ruzavoz_reporte("Gráfica de Gastos o Costos  Mensuales", "d_grafica_cuentacontable_periodos") {}

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;

  Text is_periodo_inicio, is_periodo_final, is_cuenta_inicial;
};

class wr_saldos_grafica_gastos : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_saldos_grafica_gastos()
      : w_ruzavoz_reporte("Gráfica de Cuentas de Gastos o Costos  en un Periodo",
                          "dwr_saldos_grafica_gastos") {}

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;

  Text is_periodo_inicio;
  int ii_nivel = 4, ii_categoria = 6;
};
