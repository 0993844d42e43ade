// Accounts with a column for each month: their net movement in the month, or their balance at its end.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

class wr_neto_mensual_de_cuentas_por_ano : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_neto_mensual_de_cuentas_por_ano()
      : wr_neto_mensual_de_cuentas_por_ano("Efecto neto mensual por cuenta",
                                           "Valor Neto Mensual del Movimiento de Cuentas",
                                           "d_saldos_de_cuentas_un_ano") {}

 protected:
  wr_neto_mensual_de_cuentas_por_ano(const Text& titulo, const Text& pregunta, const char* definicion)
      : w_ruzavoz_reporte(titulo, definicion), is_pregunta(pregunta) {}
  int dw_1_ue_recuperar() override;

  Text is_cuenta_inicial, is_cuenta_final, is_periodo_inicio, is_periodo_final;

 private:
  Preguntas preguntas() override;

  const Text is_pregunta;  // the title of the parameter dialog
};

class wr_saldos_mensuales_de_cuentas : public wr_neto_mensual_de_cuentas_por_ano {
  Q_OBJECT

 public:
  wr_saldos_mensuales_de_cuentas()
      : wr_neto_mensual_de_cuentas_por_ano("Saldos mensuales de las cuentas",
                                           "Saldos mensuales de las cuentas",
                                           "d_saldos_mensuales_de_cuentas") {}

 private:
  int dw_1_ue_recuperar() override;
};
