// Turns the conditions of the filter builder into filters that a DataWindow understands.
#pragma once

#include "runtime/datawindow/store.h"

// One condition; "" for a column that can't be filtered. "contiene ER" looks for several words in their
// order.
Text f_convertir_a_filtro(const ColumnType& tipo, const Text& campo, const Text& operacion,
                          const Text& valor);

// All lines of the grid, each joined to the next by its connector: as a filter, and as one reads it.
struct Filtro {
  Text expresion, en_palabras;
};
Filtro f_unir_condiciones(const DataStore& condiciones, const DataStore& reporte);

// By which headings the rows stand in order: "Proveedor, Total (descendente)".
Text f_orden_en_palabras(const DataStore& reporte);
