// What parties owe or are owed on a date, and what they bought or sold in each month.
#pragma once

#include "app/globales.h"
#include "reports/framework/w_ruzavoz_reporte.h"
#include "runtime/values/functions.h"

// Shows balances on one date and matrices of months between two dates, for customers and for
// suppliers. There are two families: in each, the first class holds the questions, the answers and
// the retrieval, and the second only supplies other texts and another definition. The members
// named in preguntas() are the ones that dw_1_ue_recuperar() passes on, so both methods must
// change together.
class wr_saldos_a_clientes : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_saldos_a_clientes() : wr_saldos_a_clientes("Saldos de CxC", "Saldos de CxC", "dwr_saldos_a_clientes") {}

 protected:
  wr_saldos_a_clientes(const Text& titulo, const Text& pregunta, const char* definicion)
      : w_ruzavoz_reporte(titulo, definicion), is_pregunta(pregunta) {
    ii_help_topic_id = 5;
  }

 private:
  // The cut-off date is the only question; there is no first date, since these are balances and
  // not movements.
  Preguntas preguntas() override { return {is_pregunta, {{"fecha_final", id_fecha_final}}}; }
  int dw_1_ue_recuperar() override { return dw_1.retrieve(gs_id_empresa, id_fecha_final); }

  // Kept apart from the window's title because the two may differ: the suppliers' report has the
  // title "Saldos de CxP" but asks under "Saldos a Proveedores".
  const Text is_pregunta;
  Date id_fecha_final = today();
};

class wr_saldos_a_proveedores : public wr_saldos_a_clientes {
  Q_OBJECT

 public:
  wr_saldos_a_proveedores()
      : wr_saldos_a_clientes("Saldos de CxP", "Saldos a Proveedores", "dwr_saldos_a_proveedores") {}
};

class wrc_compras_x_proveedor_mes : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wrc_compras_x_proveedor_mes()
      : wrc_compras_x_proveedor_mes("Matriz de Compras. Proveedores vrs Meses",
                                    "d_compras_periodo_por_proveedor") {}

 protected:
  wrc_compras_x_proveedor_mes(const Text& titulo, const char* definicion)
      : w_ruzavoz_reporte(titulo, definicion), is_pregunta(titulo) {
    // Set in the protected constructor, so the sales matrix gets the same help topic.
    ii_help_topic_id = 5;
  }

 private:
  Preguntas preguntas() override {
    return {is_pregunta, {{"fecha_inicio", id_fecha_inicio}, {"fecha_final", id_fecha_final}}};
  }
  // A definition passed by a derived class must accept these three arguments in this order:
  // company, first date, last date.
  int dw_1_ue_recuperar() override { return dw_1.retrieve(gs_id_empresa, id_fecha_inicio, id_fecha_final); }

  const Text is_pregunta;
  // Proposes the current year to date: on 10 March 2024, 1 January to 10 March 2024.
  Date id_fecha_inicio = date(year(today()), 1, 1), id_fecha_final = today();
};

class wrc_ventas_x_cliente_mes : public wrc_compras_x_proveedor_mes {
  Q_OBJECT

 public:
  wrc_ventas_x_cliente_mes()
      : wrc_compras_x_proveedor_mes("Matriz de ventas. Clientes vrs Meses", "d_ventas_periodo_por_cliente") {}
};
