// A bank account: its documents between two dates, and its reconciliation at a month's end.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"
#include "runtime/values/functions.h"

// Two reports on one bank account: its movements between two dates, and its reconciliation for one
// month. Each keeps its parameters in fields that preguntas() offers and dw_1_ue_recuperar()
// reads.
class wr_mov_cuentabancaria_periodo : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_mov_cuentabancaria_periodo()
      : w_ruzavoz_reporte("Movimientos de una cuenta bancaria en un periodo",
                          "dwr_mov_cuentabancaria_periodo") {
    ii_help_topic_id = 19;
  }

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;

  // Proposes the current year up to today, worked out when the window is created.
  Date id_fecha_inicio = date(year(today()), 1, 1), id_fecha_final = today();
  Text is_cuentabancaria;
};

class wr_reconciliacion : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_reconciliacion() : w_ruzavoz_reporte("Conciliación de una cuenta bancaria", "dwr_conciliacion") {
    ii_help_topic_id = 19;
  }

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;

  Text is_periodo_inicio, is_cuentabancaria;
  Number idec_saldo_inicial = 0;
};
