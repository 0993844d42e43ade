// Connects to the program's database at the start, repairs its data and keeps it fast.
#pragma once

#include "runtime/values/fault.h"

class Connection;

// Lets the user choose a profile, opens both connections and repairs the data. Returns 1, or -1 if the
// program can't go on: the user has cancelled or has been told why.
int f_basededatos_conectar();

// Adds or repairs the data that every database must have, and commits. Runs at each start, and after an
// archive was read, because that may be older than the program.
Fault reparar_datos();

// Adds missing account types, and sets the sign of each type, so that statements show credit balances as
// positive figures. Commits.
Fault f_crear_tipos_de_cuentas();

// Adds a user, and commits. An existing user keeps his name and password. `as_password` is stored as it is,
// so it must come from contrasena_para_guardar().
Fault f_crear_usuario(const Text& as_usuario, const Text& as_password, const Text& as_descripcion);

// Removes what interrupted and rolled back transactions have left in the tables, and shows its progress. The
// database no longer does so by itself: see `Connection::sweep_when_asked_only()`. Does nothing if the
// profile names an unknown database vendor.
void limpiar_tablas();

// Measures the indexes, so that the database chooses the right ones: after large changes it would otherwise
// read far too many rows. Does nothing for an unknown database vendor.
void f_estadisticas_bdd(const Text& as_vendedor);
// Measures the indexes after a closing, if the number of closed months or of documents has doubled since the
// last time. Doesn't show errors, because the closing for which the user asked is already stored.
void estadisticas_despues_de_un_cierre();
// Measures the indexes before a report, if the number of documents has doubled since the last time. Doesn't
// show errors, because without measuring the report is only slower.
void estadisticas_antes_de_un_reporte();

// Called with true, prevents full backups and restores by other workstations until it is called with false.
// Returns 1, or -1 after an error, for example if another workstation is still making a backup after ten
// seconds.
int f_bloquear_bdd(bool ab_esbloqueo, Connection& atr_bd);
