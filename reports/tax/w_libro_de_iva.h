// The base of the VAT books: the purchases or sales of a month, of the company or of one of its branches.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

class w_libro_de_iva : public w_ruzavoz_reporte {
  Q_OBJECT

 public slots:
  void ue_recuperar() override;

 protected:
  struct Forma {
    const char *titulo, *definicion;
  };
  struct Libro {
    int version = 1;  // the version of the book's layout
    bool es_de_ventas = false;
    bool por_dia = false;  // one line for all documents of the same day and series
    Forma de_la_empresa;
    Forma de_sucursal = {};  // empty if this layout has no book for a branch
  };
  explicit w_libro_de_iva(const Libro& libro) : w_libro_de_iva(libro, libro.de_la_empresa) {}
  w_libro_de_iva(const Libro& libro, const Forma& forma)
      : w_ruzavoz_reporte(forma.titulo, forma.definicion), libro_(libro) {
    ii_help_topic_id = 3;
  }

 private:
  Preguntas preguntas() override;
  int dw_1_ue_recuperar() override;
  Text wf_aviso_de_datos_omitidos() const override;
  bool elegir_forma();
  void tomar_forma();
  int leer(DataStore& documentos, const Text& sucursal) const;
  int leer(DataStore& documentos) const { return leer(documentos, ib_de_sucursal ? is_sucursal : Text("")); }
  Text sin_sucursal() const;
  int reunir_por_dia();
  void sin_movimiento();

  const Libro libro_;
  Text is_periodo_inicio, is_sucursal;
  int il_folio = 1;
  bool ib_de_sucursal = false;
  // The user has chosen the whole company's book, although the company has branches.
  bool ib_consolidado = false;
};
