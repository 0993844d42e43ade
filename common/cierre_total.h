// Some offices close all accounts at the end of a year, not only those of results, and open them again. What
// such entries leave isn't what the company has: the statements of that month go without them.
#pragma once

#include "common/saldos.h"

// What the entries of a month add to each account, without those that close all of them and the opening ones
// behind them. The entry that distributes the year's profit counts.
Saldos movimiento_sin_el_cierre_total(const Text& id_periodo_mensual);

// The keys of those that close all accounts in the month, each between commas; "" for none.
Text cierres_totales(const Text& id_periodo_mensual);
