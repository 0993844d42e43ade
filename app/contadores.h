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
// Reserves `cuantos` consecutive numbers for new months, and returns the last one.
int f_sq_periodos_mensuales(const Text& as_id_empresa, int cuantos = 1);

// Returns the number of a new document in its month. The month's counter is raised in the transaction that
// also stores the document: the caller commits both or rolls both back.
int f_sq_documentos_en_periodo(const Text& as_periodo_mensual, Connection& atr_bd);
// Returns the number of a new document in its month, and sets `abierto` to "S" if the month is open. Until
// the caller's transaction ends, no other workstation can close or reopen the month.
int f_sq_documentos_en_periodo(const Text& as_periodo_mensual, Connection& atr_bd, Text& abierto);

// Raises counters that are below the highest number in the books, which may happen when an archive is read.
// Uses the main connection; the caller must commit.
Fault poner_contadores_al_dia();
