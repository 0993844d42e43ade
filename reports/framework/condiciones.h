// Turns the conditions of the filter builder into filters that a DataWindow understands.
#pragma once

#include "runtime/datawindow/store.h"

// One condition; "" for a column that can't be filtered. "contiene ER" looks for several words in their
// order.
Text f_convertir_a_filtro(const ColumnType& tipo, const Text& campo, const Text& operacion,
                          const Text& valor);

// All lines of the grid together, with the choice about marked rows: "T", "S" or "N".
Text f_filtro_de_condiciones(const DataStore& condiciones, const DataStore& reporte, const Text& marcador);
