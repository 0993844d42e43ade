// Another document, whose lines are copied: one that the user chooses, or the template of a NIT.
#pragma once

#include <vector>

#include "journal/impuestos.h"

struct Modelo {
  // With the type that it has, and the rates of its party. A reversal is read as what it reverses.
  bool leer(const Text& id);
  // One serves documents of its own kind, that of an invoice also its credit note.
  bool sirve_para(const DocumentoContable& otro) const;
  // Where a line stands in a document whose total books `alli`, and what of it the line would hold there; 0
  // for what the total is for, which stays where it is. The total and its taxes stand on the accounts of that
  // document, unless the user had put them on one of another type ("Caja" for "Proveedores").
  Monto linea_en(const std::vector<Monto>& alli, int fila) const;
  // Whether it holds a tax that the total of that one lacks.
  bool se_va_en(const std::vector<Monto>& alli, int fila) const;
  // What its total books, on the accounts of that one. Taxes that it lacks are left to fall away.
  std::vector<Monto> montos_en(const std::vector<Monto>& alli) const;
  // The first row of every account that the lines of such a document lack. Where those of its total have been
  // taken away, another one on their accounts stands for them only if it holds the same.
  std::vector<int> las_que_faltan(const DataStore& asiento, const std::vector<Monto>& alli,
                                  bool sin_total = false) const;

  DataStore encabezado{"dw_documentos_contables"}, lineas{"d_copia_de_detalles_contables"},
      tipo{"d_tipo_de_documento"};
  DocumentoContable documento{encabezado, tipo};
  std::vector<Monto> montos;  // what its total books

 private:
  const Monto* parte_del_total(int fila) const;  // that the line stands for; null for what the total is for
};
