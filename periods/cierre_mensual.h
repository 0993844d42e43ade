// Closes and opens months. Closing a month stores the balances that all statements use; opening it deletes
// them.
//
// The months of a fiscal year are closed in order: when March is closed or opened, all later months of its
// year become open. Closed months of later years stay closed, and get new balances when March is closed.
#pragma once

#include "runtime/values/fault.h"

// Return 1, or -1 after a message; then nothing has changed.
int cerrar_mes(const Text& id_periodo_mensual);
int abrir_mes(const Text& id_periodo_mensual);

// Returns why a month can't be closed yet. Call it before asking the user to confirm; cerrar_mes() checks
// again.
Fault revisar_que_le_toque_cerrarse(const Text& id_periodo_mensual);

// Call this before closing or opening a month, or closing a year. It locks the company's first month until
// the transaction ends, so that only one workstation at a time can do this. Otherwise two closings at once
// would each miss the other's changes.
Fault bloquear_cierres(const Text& id_periodo_mensual);
