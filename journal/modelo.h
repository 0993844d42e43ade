// Another document, whose lines are copied: one that the user chooses, or the template of a NIT.
#pragma once

#include "journal/impuestos.h"
#include "runtime/datawindow/store.h"

class TotalDeDocumento;

struct Modelo {
  // With the rates of its party, as they are in the month of the document that it is for. False after a
  // message when it can't be read.
  bool leer(const Text& id, const TotalDeDocumento& para);

  DataStore documento{"dw_documentos_contables"}, lineas{"d_copia_de_detalles_contables"},
      tipo{"d_tipo_de_documento"};
  Tasas tasas;
};
