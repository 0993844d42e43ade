// The lines of the document in the journal editor: lists after dw_detalle_de_diario.
#pragma once

#include "journal/impuestos.h"

class DataStore;

// What new lines of a document begin with.
struct LineaNueva {
  Text idf_documento_contable, descripcion, marca_de_tiempo;
};

// Appends an empty line and gives its number. It counts as untouched until something is entered.
int agregar_linea(DataStore& lineas, const LineaNueva& nueva);

void poner_cuenta(DataStore& lineas, int fila, const Text& cuenta_contable, const Text& cuenta);
// The amount as it is stored, and on its side for the eye; null leaves the line without one.
void poner_cantidad(DataStore& lineas, int fila, const Number& cantidad);

// What the debits exceed the credits by.
Number diferencia(const DataStore& lineas);

// Books what the type books by itself: each amount on the first line of its account, or on a new one. What is
// then missing goes to the account `complemento`, if there is one. False after a message when an account
// can't be read: then nothing is booked.
[[nodiscard]] bool llevar_a_sus_lineas(DataStore& lineas, const std::vector<Monto>& montos,
                                       const Text& complemento, const LineaNueva& nueva);
