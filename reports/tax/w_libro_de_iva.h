// The base of the VAT books: the purchases or sales of a month, of the company or of one of its branches.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

class w_libro_de_iva : public w_ruzavoz_reporte {
  Q_OBJECT

 protected:
  struct Libro {
    int version = 1;  // of its layout
    bool de_sucursal = false;
    bool recuerda = true;  // the last answers, to offer them again
    bool por_dia = false;  // one line for the documents of a day and a series
  };
  w_libro_de_iva(const Text& titulo, const char* definicion, const Libro& libro,
                 const Text& pregunta = "IVA Crédito")
      : w_ruzavoz_reporte(titulo, definicion), libro_(libro), is_pregunta(pregunta) {}

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;
  Text wf_lo_que_falta() const override;
  int leer(DataStore& documentos, const Text& sucursal) const;
  int reunir_por_dia();
  void sin_movimiento();

  const Libro libro_;
  const Text is_pregunta;  // the title of the parameter dialog
  Text is_periodo_inicio, is_sucursal;
  int il_folio = 1;
};
