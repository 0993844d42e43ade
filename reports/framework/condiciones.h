// Turns the conditions of the filter builder into filters that a DataWindow understands.
#pragma once

#include "runtime/datawindow/titles.h"
#include "runtime/values/fault.h"

// One condition; "" for a field that can't be filtered. What one reads on the sheet can be typed, and what
// can be typed into a field of its kind: 1-01-002 or 101002, 15/02/2024 or 150224, 1,120.00, (8,250.00).
// "contiene ER" looks for several words in their order.
struct Condicion {
  Text expresion;
  Text valor;   // as it was read: "15/02/2024"
  Fault fallo;  // when it is none for this field
};
Condicion f_convertir_a_filtro(const TitledField& campo, Value::Kind tipo, const Text& operacion,
                               const Text& valor, const DatesMeant& fechas);

// Of two filters both; "" is none.
Text f_ambos_filtros(const Text& uno, const Text& otro);

// All lines of the grid, each joined to the next by its connector: as a filter, and as one reads it.
struct Filtro {
  Text expresion, en_palabras;
  Fault fallo;
  int fila = 0;  // that has it, and where
  const char* campo = "filtro";
};
Filtro f_unir_condiciones(const DataStore& condiciones, const DataStore& reporte);

// What the filter builder leaves in force.
struct FiltroPuesto {
  Text en_palabras;   // "" while the one found is in force
  Filtro sin_marcas;  // what is left of it when the report is retrieved again: new rows bear no marks
};

// By which titles the rows stand in order: "Proveedor, Total (descendente)".
Text f_orden_en_palabras(const DataStore& reporte);
