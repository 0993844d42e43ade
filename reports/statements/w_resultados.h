// The base of the income statements: accounts of income, costs and expenses, down to a level of the chart.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

class w_resultados : public w_ruzavoz_reporte {
  Q_OBJECT

 protected:
  w_resultados(const Text& titulo, const char* definicion) : w_ruzavoz_reporte(titulo, definicion) {
    ii_help_topic_id = 6;
  }

  static constexpr const char* sin_cuentas = "La empresa no tiene cuentas de ingresos, costos ni gastos.";

  // Once all accounts have their amounts, as they stand in the journal: tells the definition what each class
  // holds (`ventas_cantidad`, `costos_cantidad`, `gastos_cantidad`), adds the accounts up to their titles,
  // cuts at the level, and shows income as a positive amount.
  void wf_presentar(int nivel, const Montos& montos);
};
