// Turns the conditions that the user has entered in the filter builder, the window `w_vorovevivov`, into
// filters that a DataWindow understands.
#pragma once

#include "runtime/datawindow/titles.h"
#include "runtime/values/fault.h"

// The filter for a condition that the user has typed. He may type a value as the report shows it, or as he
// would type it into a field: 1-01-002 or 101002, 15/02/2024 or 150224. "contiene ER" finds several words in
// the given order.
struct Condicion {
  Text expresion;  // "" if the field can't be filtered
  Text valor;      // the value as the program has read it: "15/02/2024"
  Fault fallo;     // set if the value doesn't fit the field
};
Condicion f_convertir_a_filtro(const TitledField& campo, Value::Kind tipo, const Text& operacion,
                               const Text& valor, const DatesMeant& fechas);

// Joins two filters, so that rows must meet both; "" means no filter.
Text f_ambos_filtros(const Text& uno, const Text& otro);

// All conditions of the filter builder, joined by AND or OR: as a filter for the report, and in words for the
// user.
struct Filtro {
  Text expresion, en_palabras;
  Fault fallo;
  // If there is a `fallo`: the row and the field in the filter builder's list that the user must correct. The
  // cursor goes there.
  int fila = 0;
  const char* campo = "filtro";
};
Filtro f_unir_condiciones(const DataStore& condiciones, const DataStore& reporte);

// The filter that the user has set in the filter builder.
struct FiltroPuesto {
  Text en_palabras;  // "" if the user has set no new filter: then the former one stays active
  // The filter without its condition on marked rows. It is used when the report is retrieved again, because
  // new rows aren't marked.
  Filtro sin_marcas;
};

// The titles by which the rows are sorted: "Proveedor, Total (descendente)".
Text f_orden_en_palabras(const DataStore& reporte);
