// The lines of the document in the journal editor: lists after dw_detalle_de_diario.
#pragma once

#include "runtime/values/value.h"

class DataStore;

// What new lines of a document begin with.
struct LineaNueva {
  Text idf_documento_contable, descripcion, marca_de_tiempo;
};

// Appends an empty line and gives its number. It counts as untouched until something is entered.
int agregar_linea(DataStore& lineas, const LineaNueva& nueva);
// The last line while it has neither account nor amount, else a new one.
int linea_libre(DataStore& lineas, const LineaNueva& nueva);

// An account by its key, with its code and its name.
struct Cuenta {
  Text id, codigo, nombre;
};
void poner_cuenta(DataStore& lineas, int fila, const Cuenta& cuenta);
// The amount as it is stored, and on its side for the eye; null leaves the line without one.
void poner_cantidad(DataStore& lineas, int fila, const Number& cantidad);

// What the debits exceed the credits by.
Number diferencia(const DataStore& lineas);
