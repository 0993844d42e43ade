// The sales book with one line for the documents of a day and a series.
#pragma once

class DataStore;

// Adds them up in `libro`, which has the same definition as `documentos`. Their numbers become "A-99 al 101".
void reunir_ventas_por_dia(DataStore& documentos, DataStore& libro);
