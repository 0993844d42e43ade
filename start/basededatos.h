// The program's database: connecting to it at the start, and what keeps it whole and quick.
#pragma once

#include "runtime/values/fault.h"

class Connection;

// Lets the user choose a profile, opens both connections and puts the starting data in order: 1, or -1 when
// the program can't go on, which the user has been told if it wasn't his own wish.
int f_basededatos_conectar();

// Puts in order what every database must hold, and commits: at each start, and after rows came from an
// archive, which may be older than the program.
Fault reparar_datos();

// Adds the account types that are missing and sets the signs by which balances show as positive figures.
// Commits.
Fault f_crear_tipos_de_cuentas();

// Clears away what interrupted and undone work has left in the tables, and shows how far it is. The database
// never does so by itself. Nothing for another maker's.
void limpiar_tablas();

// Tells the database how its indexes are filled today; after large changes it would read far too much. Those
// that came into the program later are added. Does nothing for another maker's database.
void f_estadisticas_bdd(const Text& as_vendedor);
// The same without a message, for whoever has stored what was asked of him.
void estadisticas_despues_de_un_cierre();
// The same for whoever prepares a report: only when the journal has doubled since the last time, and without
// a message. Else it costs one look at the months' counters.
void estadisticas_antes_de_un_reporte();

// Holds off every full backup and restore that another workstation begins, until it is called with false: 1,
// or -1 when another one was first.
int f_bloquear_bdd(bool ab_esbloqueo, Connection& atr_bd);
