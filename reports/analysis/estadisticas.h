// The number of documents between two dates: of the current company by month, or of each company.
#pragma once

#include "app/globales.h"
#include "reports/framework/w_ruzavoz_reporte.h"
#include "runtime/values/functions.h"

// Both reports take their dates from the same dialog, whose answers stay in two members that the
// retrieval reads. The report of all companies inherits the dialog and replaces only the
// retrieval, which then passes no company.
class wr_estadisticas_empresa : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_estadisticas_empresa()
      : wr_estadisticas_empresa("Estadísticas de documentos operados", "dwr_estadisticas") {}

 protected:
  wr_estadisticas_empresa(const Text& titulo, const char* definicion)
      : w_ruzavoz_reporte(titulo, definicion) {}
  // Proposed when the window is created: on 15 March 2024, from 1 January 2024 to that day.
  Date id_fecha_inicio = date(year(today()), 1, 1), id_fecha_final = today();

 private:
  Preguntas preguntas() override {
    return {"Estadísticas de Documentos Operados",
            {{"fecha_inicio", id_fecha_inicio}, {"fecha_final", id_fecha_final}}};
  }
  int dw_1_ue_recuperar() override { return dw_1.retrieve(gs_id_empresa, id_fecha_inicio, id_fecha_final); }
};

class wr_estadisticas_todas_las_empresa : public wr_estadisticas_empresa {
  Q_OBJECT

 public:
  wr_estadisticas_todas_las_empresa()
      : wr_estadisticas_empresa("Documentos operados por empresa", "dwr_estadistica_doctos_todas_empresas") {}

 private:
  // Goes together with the retrieval below, which does not depend on the current company.
  bool wf_es_de_la_empresa() const override { return false; }
  int dw_1_ue_recuperar() override {
    // Built anew at each retrieval, so that it follows the chosen dates, for example "01/01/2024 a
    // 15/03/2024".
    is_detalle_del_nombre =
        string(id_fecha_inicio, "dd/mm/yyyy") + " a " + string(id_fecha_final, "dd/mm/yyyy");
    return dw_1.retrieve(id_fecha_inicio, id_fecha_final);
  }
};
