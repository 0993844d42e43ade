// The net movement of each account in each month of a range.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

class wr_neto_mensual_de_cuentas_por_ano : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_neto_mensual_de_cuentas_por_ano()
      : w_ruzavoz_reporte("Efecto neto mensual por cuenta", "d_saldos_de_cuentas_un_ano") {}

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;

  Text is_cuenta_inicial, is_cuenta_final, is_periodo_inicio, is_periodo_final;
};
