// Lists that ask nothing: companies, NITs to review, the chart of accounts.
#pragma once

#include "app/globales.h"
#include "common/mascaras.h"
#include "reports/framework/w_ruzavoz_reporte.h"

class wr_listado_empresas : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_listado_empresas()
      : w_ruzavoz_reporte("Listado de empresas en la base de datos", "dwr_listado_de_empresas") {}

 private:
  bool wf_es_de_la_empresa() const override { return false; }
};

class wr_listado_nits_problema : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_listado_nits_problema()
      : w_ruzavoz_reporte("Listado de NITs problema", "dwr_nits_problema", "m_ruzavoz_frame") {
    ii_help_topic_id = 5;
  }

 private:
  bool wf_es_de_la_empresa() const override { return false; }
};

class wr_nomenclatura : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_nomenclatura() : wr_nomenclatura("Listado de cuentas contables", "dwr_nomenclatura") {}

 protected:
  wr_nomenclatura(const Text& titulo, const char* definicion) : w_ruzavoz_reporte(titulo, definicion) {
    ii_help_topic_id = 6;
  }

 private:
  // Also retrieves the positions of the mask's first two dashes. The report doesn't show them, but saved
  // files have a column for each.
  int dw_1_ue_recuperar() override {
    const QString mascara = gs_mascara_empresa.text();
    const qsizetype primera = mascara.indexOf(u'-'), segunda = mascara.indexOf(u'-', primera + 1);
    is_detalle_del_nombre = gs_nombre_empresa;
    return dw_1.retrieve(gs_id_empresa, primera, segunda, f_mascara_para_string(gs_mascara_empresa));
  }
};

// The balance sheet accounts by their section of the cash flow statement.
class wr_nomenclatura_fde : public wr_nomenclatura {
  Q_OBJECT

 public:
  wr_nomenclatura_fde()
      : wr_nomenclatura("Clasificación cuentas Estado de Flujo de Efectivo", "dwr_nomenclatura_fde") {}
};
