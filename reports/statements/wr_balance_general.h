// The balance sheet at the end of a month, and the inventory book, which shows it down to the last account.
#pragma once

#include "app/globales.h"
#include "reports/framework/w_ruzavoz_reporte.h"

// Asks for a month and shows the balance sheet accounts at its end, down to a level. The inventory
// book uses the same retrieval and members with another definition, and replaces the question
// about the level with a fixed value. So ii_nivel must be set before dw_1_ue_recuperar() runs, by
// the user's answer or by preguntas().
class wr_balance_general : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_balance_general() : wr_balance_general("Balance General", "dwr_balance_general") {}

 protected:
  wr_balance_general(const Text& titulo, const char* definicion) : w_ruzavoz_reporte(titulo, definicion) {
    ii_help_topic_id = 6;
  }

  Preguntas preguntas() override {
    return {"Balance General",
            {{"periodo_final", is_periodo_final},
             {"nivel", ii_nivel},
             {"folio", il_folio},
             {"certificar", is_certificar}}};
  }
  int dw_1_ue_recuperar() override;

  Text is_periodo_final, is_certificar = "S";
  // The first values proposed; the inventory book overwrites the level.
  int ii_nivel = 4, il_folio = 1;
};

class wr_libro_inventarios : public wr_balance_general {
  Q_OBJECT

 public:
  wr_libro_inventarios() : wr_balance_general("Libro de Inventarios", "dwr_inventarios") {}

 private:
  Preguntas preguntas() override {
    // The level isn't asked here, so it is set to the full depth of the chart. Doing it with the
    // questions, and not in the constructor, takes the value in force when the report is asked
    // for.
    ii_nivel = gi_niveles_nomenclatura;
    return {"Libro de Inventarios",
            {{"periodo_final", is_periodo_final}, {"folio", il_folio}, {"certificar", is_certificar}}};
  }
};
