// Counters in the database. Even if several workstations ask at once, each gets its own number, higher than
// all in the books.
//
// Each function returns the new number, 0 if there is no such company or month, or -1 after an error, which
// the connection's sqlerrtext() describes. One such error is that another workstation has locked the counter
// for more than ten seconds.
#pragma once

#include "runtime/values/fault.h"

class Connection;

// The numbers of new years and months are committed at once, on the second connection, apart from the user's
// unsaved work.
int f_sq_anos_fiscales(const Text& as_id_empresa);
// Takes `cuantos` consecutive numbers and returns the last one.
int f_sq_periodos_mensuales(const Text& as_id_empresa, int cuantos = 1);

// Takes a document's number in its month, in the transaction that also stores the document: the caller
// commits both or rolls both back.
int f_sq_documentos_en_periodo(const Text& as_periodo_mensual, Connection& atr_bd);
// Takes a document's number, and reads the month's `periodo_abierto`, which no other workstation can change
// until the caller's transaction ends.
int f_sq_documentos_en_periodo(const Text& as_periodo_mensual, Connection& atr_bd, Text& abierto);

// Raises counters that are below the highest number in the books, as after reading an archive. Uses the main
// connection; the caller must commit.
Fault poner_contadores_al_dia();
