// Another document, whose lines are copied: one that the user chooses, or the template of a NIT.
#pragma once

#include <map>

#include "journal/impuestos.h"
#include "runtime/datawindow/store.h"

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

// Lines that were copied into an entry. As long as nobody has touched them, they follow its total.
struct Copia {
  std::map<QString, Number> lineas;  // by their keys, with the amounts of the model
  std::vector<Monto> montos;         // what its total booked there
  Number valor;                      // and that total
  bool cuadra = false;               // what is left over is due to rounding, or to other taxes
  bool es_todo = false;              // the entry has no other lines
  QString asiento, cuentas;          // as the copy has left them
};
