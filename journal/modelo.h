// Another document, whose lines are copied: one that the user chooses, or the template of a NIT.
#pragma once

#include <vector>

#include "journal/documento_contable.h"

struct Modelo {
  // With the type that it has, and the rates of its party. A reversal is read as what it reverses.
  bool leer(const Text& id);
  // One serves documents of its own kind, that of an invoice also its credit note.
  bool sirve_para(const DocumentoContable& otro) const;
  // The first row of every account that those lines lack.
  std::vector<int> las_que_faltan(const DataStore& asiento) const;

  DataStore encabezado{"dw_documentos_contables"}, lineas{"d_copia_de_detalles_contables"},
      tipo{"d_tipo_de_documento"};
  DocumentoContable documento{encabezado, tipo};
};
