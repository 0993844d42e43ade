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

  // Completes an income statement whose accounts have their amounts, with the signs of the journal. It adds
  // them up to the titles, removes rows deeper than `nivel`, and shows income as a positive amount. The
  // definition gets the total of each class as `ventas_cantidad`, `costos_cantidad` and `gastos_cantidad`.
  void wf_presentar(int nivel, const Montos& montos);
};
