// Fills in the values that all rows of a report have in common, such as the company's name.
#pragma once

#include "runtime/datawindow/store.h"

// Gives initial values to the columns for a page's heading, folio and certificate, because a page takes these
// from one of its rows, which may be an inserted one. These are the columns that the query reads from tables
// like `empresas`, and the arguments that it returns as columns (`CAST(:ARG_NIVEL AS INTEGER)
// nivel_solicitado`).
void f_poner_encabezados(DataStore& filas);
