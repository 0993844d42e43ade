// The lines of the document in the journal editor: lists after dw_detalle_de_diario.
#pragma once

#include "runtime/values/value.h"

class DataStore;

// What new lines of a document begin with.
struct LineaNueva {
  Text idf_documento_contable, descripcion, marca_de_tiempo;
};

// The key of a line that comes behind all others: they are read again in the order of their keys.
Text llave_al_final(const DataStore& lineas);
// Whether it is the empty line at the end, where the entry goes on.
bool espera_cuenta(const DataStore& lineas, int fila);
// That line, begun where there is none. It counts as untouched until something is entered.
int linea_libre(DataStore& lineas, const LineaNueva& nueva);
// A new line comes behind all others, and gets the key for that.
Text pasar_al_final(DataStore& lineas, int fila);

// An account by its key, with its code and its name.
struct Cuenta {
  Text id, codigo, nombre;
};
void poner_cuenta(DataStore& lineas, int fila, const Cuenta& cuenta);
// The amount as it is stored, and on its side for the eye; null leaves the line without one.
void poner_cantidad(DataStore& lineas, int fila, const Number& cantidad);

// Whether two amounts are the same, but for the cents by which taxes are rounded.
bool concuerdan(const Number& una, const Number& otra);
// What the debits exceed the credits by.
Number diferencia(const DataStore& lineas);
