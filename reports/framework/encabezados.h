// What all rows of a report have in common.
#pragma once

#include "runtime/datawindow/store.h"

// A page takes its head, its folio and its certificate from one of its rows. What the query reads from
// `empresas`, and its arguments where it gives them back as columns (`CAST(:ARG_NIVEL AS INTEGER)
// nivel_solicitado`), becomes the initial value of these columns: every row that is inserted from now on can
// head or end a page.
void f_poner_encabezados(DataStore& filas);
