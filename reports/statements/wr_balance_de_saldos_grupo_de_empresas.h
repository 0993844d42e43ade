// The trial balance of a group of companies. Of each company, it shows the month with the same date as the
// chosen one.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

class wr_balance_de_saldos_grupo_de_empresas : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_balance_de_saldos_grupo_de_empresas()
      : w_ruzavoz_reporte("Balance de saldos de un grupo de empresas",
                          "dwr_balance_de_saldos_grupo_de_empresa") {}

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;
  bool sumar_saldos_anteriores();

  Text is_periodo_inicio, is_grupo;
  int ii_nivel = 0;
};
