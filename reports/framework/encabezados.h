// Fills in the values that all rows of a report have in common, such as the company's name.
#pragma once

#include "runtime/datawindow/store.h"

// Gives initial values to the columns that a page's heading, folio and certificate show. A page takes them
// from one of its rows. If the report has inserted this row, the heading would be empty without initial
// values. They are set for the columns that the query reads from tables like `empresas`, and for the
// arguments that the query returns as columns (`CAST(:ARG_NIVEL AS INTEGER) nivel_solicitado`).
void f_poner_encabezados(DataStore& filas);
