// Fills in the values that all rows of a report have in common, such as the company's name.
#pragma once

#include "runtime/datawindow/store.h"

// Gives new rows the values that all rows share, such as the company's name. A page takes its heading from
// one of its rows: without these values, a row that the report has inserted would leave the heading empty.
// The values come from tables like `empresas`, and from arguments that the query returns as columns
// (`CAST(:ARG_NIVEL AS INTEGER) nivel_solicitado`).
void f_poner_encabezados(DataStore& filas);
