// The numbers that the database hands out one by one, also to workstations that ask at the same moment. Each
// is above all that the books hold.
//
// Each function gives the new number, 0 for a company or month that doesn't exist, and -1 after an error, of
// which the connection's text tells more; another workstation that keeps the counter for over ten seconds is
// one.
#pragma once

#include "runtime/values/fault.h"

class Connection;

// Given for good at once, on the second connection.
int f_sq_anos_fiscales(const Text& as_id_empresa);
// The last one of so many, which all follow one another.
int f_sq_periodos_mensuales(const Text& as_id_empresa, int cuantos = 1);

// Given together with the document: the caller commits both or rolls both back.
int f_sq_documentos_en_periodo(const Text& as_periodo_mensual, Connection& atr_bd);
// The same, and the month's `periodo_abierto`, which stays as it is until then.
int f_sq_documentos_en_periodo(const Text& as_periodo_mensual, Connection& atr_bd, Text& abierto);

// Books from an archive may hold higher numbers than their counters say. Part of the main connection's
// transaction.
Fault poner_contadores_al_dia();
