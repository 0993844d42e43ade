// The sales book with one line for all documents of the same day and series.
#pragma once

class DataStore;

// Adds up `documentos` in `libro`, which has the same definition. Their numbers become a range: "A-99 al
// 101".
void reunir_ventas_por_dia(DataStore& documentos, DataStore& libro);
