// The trial balance of one month, down to a level of the chart.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

class wr_balance_de_saldos : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_balance_de_saldos() : w_ruzavoz_reporte("Balance de Saldos", "dwr_balance_de_saldos") {}

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;
  void quitar_cuentas_en_cero();

  Text is_periodo_inicio, is_ceros;
  int ii_nivel = 0, il_folio = 1;
};
