// The journal book of one month, entry by entry.
#pragma once

#include "common/periodos.h"
#include "reports/framework/w_ruzavoz_reporte.h"

class wr_libro_diario : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_libro_diario() : wr_libro_diario("Libro Diario", "dwr_libro_diario") {}

 protected:
  // For derived classes, which print the month in another layout.
  wr_libro_diario(const Text& titulo, const char* definicion, const Text& pregunta = "Libro Diario")
      : w_ruzavoz_reporte(titulo, definicion), is_pregunta(pregunta) {}

  Text is_periodo_inicio;
  int il_folio = 1;

 private:
  Preguntas preguntas() override {
    return {is_pregunta, {{"periodo_inicio", is_periodo_inicio}, {"folio", il_folio}}};
  }
  int dw_1_ue_recuperar() override {
    const int filas = dw_1.retrieve(is_periodo_inicio, il_folio, f_fin_periodo_mensual(is_periodo_inicio));
    // The book of a month without entries needs its title, too.
    dw_1.column("titulo_periodo").set_initial(f_nombre_periodo_mensual(is_periodo_inicio));
    return filas;
  }

  const Text is_pregunta;  // the title of the parameter dialog
};

// With summary entries at the end of the month: each adds up the documents of one or more types.
class wr_libro_diario_resumido : public wr_libro_diario {
  Q_OBJECT

 public:
  wr_libro_diario_resumido()
      : wr_libro_diario("Libro Diario resumido", "dwr_libro_diario_resumido", "Libro Diario Resumido") {}
};

// The journal book with the names of the accounts.
class wr_libro_diario_landscape : public wr_libro_diario {
  Q_OBJECT

 public:
  wr_libro_diario_landscape()
      : wr_libro_diario("Libro Diario con nombres de las cuentas", "dwr_libro_diario_landscape") {}
};

// With the names of the accounts, and the document's date above each entry.
class wr_libro_diario_landscape_orden_doctos : public wr_libro_diario {
  Q_OBJECT

 public:
  wr_libro_diario_landscape_orden_doctos()
      : wr_libro_diario("Libro Diario con nombres de las cuentas y ordenado por fecha del documento",
                        "dwr_libro_diario_landscape_fechadoctos",
                        "Libro Diario Ordenado por Fecha de Documentos") {}
};
