// The books of some months as flat tables, from which other programs make their own reports.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

// A row for each document, with its taxes.
class wr_exportacion_tablasdinamicas_no_conta : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_exportacion_tablasdinamicas_no_conta()
      : wr_exportacion_tablasdinamicas_no_conta("Exportacion de datos para Excel. Sin contabilidad",
                                                "d_exportar_para_tablas_dinamicas_noconta") {}

 protected:
  wr_exportacion_tablasdinamicas_no_conta(const Text& titulo, const char* definicion)
      : w_ruzavoz_reporte(titulo, definicion) {}
  int dw_1_ue_recuperar() override;

 private:
  Preguntas preguntas() override;

  Text is_periodo_inicio, is_periodo_final;
};

// Every journal line with its document and its account.
class wr_exportacion_tablas_dinamicas : public wr_exportacion_tablasdinamicas_no_conta {
  Q_OBJECT

 public:
  wr_exportacion_tablas_dinamicas()
      : wr_exportacion_tablasdinamicas_no_conta(
            "Exportacion de datos para  usar con tablas dinámicas y filtros (Excel, OpenOffice y "
            "LibreOffice)",
            "d_exportar_para_tablas_dinamicas") {}

 private:
  int dw_1_ue_recuperar() override;
};
