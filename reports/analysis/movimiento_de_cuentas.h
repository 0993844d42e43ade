// The entries of several accounts in some months, with opening balances, and of one account between two
// dates.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"
#include "runtime/values/functions.h"

// The first report takes a range of accounts and a range of months and adds opening balances to
// the retrieved entries; the second takes one account and two exact dates. Both keep the user's
// answers in private fields between preguntas() and dw_1_ue_recuperar().
class wr_movimiento_de_una_cuenta : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_movimiento_de_una_cuenta() : w_ruzavoz_reporte("Movimiento de cuenta", "dwr_movimiento_de_una_cuenta") {}

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;
  bool agregar_saldos_anteriores();

  Text is_id_cuenta_inicial, is_id_cuenta_final, is_periodo_inicio, is_periodo_final;
};

class wr_movimiento_cuenta_contable_fechas : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_movimiento_cuenta_contable_fechas()
      : w_ruzavoz_reporte("Movimiento de cuenta entre dos fechas", "dwr_mov_cta_contable_entre_dos_fechas") {}

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;

  Text is_cuenta_inicial;
  // The dates are worked out when the window is created: opened on 15/08/2024, it proposes
  // 01/01/2024 to 15/08/2024.
  Date id_fecha_inicio = date(year(today()), 1, 1), id_fecha_final = today();
};
