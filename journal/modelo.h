// Another document, whose lines are copied: one that the user chooses, or the template of a NIT.
#pragma once

#include "journal/impuestos.h"
#include "runtime/datawindow/store.h"

// Filled by `TotalDeDocumento::leer()`.
struct Modelo {
  // The first row of every account that those lines lack.
  std::vector<int> las_que_faltan(const DataStore& asiento) const;

  DataStore encabezado{"dw_documentos_contables"}, lineas{"d_copia_de_detalles_contables"},
      tipo{"d_tipo_de_documento"};
  DocumentoContable documento{encabezado, tipo};
  Tasas tasas;                // of its party, in the month of the document that it is for
  bool ya_hay_otras = false;  // its total has written lines: beside them, all would be booked twice
};
