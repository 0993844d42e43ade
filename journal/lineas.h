// The lines of the document in the journal editor: lists with the definition dw_detalle_de_diario.
#pragma once

#include "runtime/values/value.h"

class DataStore;

// The values with which new lines of a document begin.
struct LineaNueva {
  Text idf_documento_contable, descripcion, marca_de_tiempo;
};

// A key for a new last line. Stored lines are read in the order of their keys.
Text llave_al_final(const DataStore& lineas);
// Whether this is the empty line at the end, where the next account is typed.
bool espera_cuenta(const DataStore& lineas, int fila);
// Returns the row of the empty line at the end, and adds this line if it is missing. It counts as unchanged
// until something is entered.
int linea_libre(DataStore& lineas, const LineaNueva& nueva);
// Moves an unsaved line to the end, and returns its new key.
Text pasar_al_final(DataStore& lineas, int fila);

// An account by its key, with its code and its name.
struct Cuenta {
  Text id, codigo, nombre;
};
void poner_cuenta(DataStore& lineas, int fila, const Cuenta& cuenta);
// Sets the amount that is stored, and shows it as a debit or a credit; null clears it.
void poner_cantidad(DataStore& lineas, int fila, const Number& cantidad);

// Whether two amounts are equal except for the few cents that come from rounding taxes.
bool concuerdan(const Number& una, const Number& otra);
// The debits less the credits.
Number diferencia(const DataStore& lineas);
