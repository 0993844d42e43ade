// The income statement of a month, of the whole company or of a branch.
#pragma once

#include "reports/statements/w_resultados.h"

// Asks for a month, a level and the certificate, and shows the income statement of the company or
// of one branch. Both classes share the retrieval, which filters by is_sucursal; the branch report
// only adds the question that fills it and changes texts and defaults. The totals and signs come
// from w_resultados.
class wr_estado_de_resultados : public w_resultados {
  Q_OBJECT

 public:
  wr_estado_de_resultados() : wr_estado_de_resultados("Estado de resultados", "dwr_estado_de_resultados") {}

 protected:
  wr_estado_de_resultados(const Text& titulo, const char* definicion) : w_resultados(titulo, definicion) {}

  Preguntas preguntas() override {
    return {"Estado de Resultados",
            {{"periodo_final", is_periodo_final},
             {"nivel", ii_nivel},
             {"folio", il_folio},
             {"certificar", is_certificar}},
            sin_cuentas};
  }
  Text is_sucursal;  // "" for the whole company
  // Protected, so the branch report can propose another level.
  int ii_nivel = 4;

 private:
  int dw_1_ue_recuperar() override;
  Saldos de_sus_cuentas(Saldos saldos) const;

  // Private: the branch report reaches these answers only through the questions it takes from this
  // class.
  Text is_periodo_final, is_certificar = "S";
  int il_folio = 1;
};

class wr_estado_de_resultados_sucursal : public wr_estado_de_resultados {
  Q_OBJECT

 public:
  wr_estado_de_resultados_sucursal()
      : wr_estado_de_resultados("Estado de resultados de sucursal", "dwr_estado_de_resultados_sucursal") {
    // Replaces the topic 6 that w_resultados has already set.
    ii_help_topic_id = 4;
    ii_nivel = 0;  // with 0, the dialog proposes the deepest level
  }

 private:
  Preguntas preguntas() override {
    // Starts from the base's list, so a question added there also appears here. The title and the
    // message for an empty result are replaced, since they speak of the company.
    Preguntas preguntas = wr_estado_de_resultados::preguntas();
    preguntas.titulo = "Estado de Resultados de Sucursal";
    preguntas.campos.push_back({"sucursal", is_sucursal});
    preguntas.si_no_hay_nada = "La sucursal no tiene cuentas de ingresos, costos ni gastos.";
    return preguntas;
  }
};
