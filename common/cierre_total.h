// Some offices close all accounts at the end of a year and open them again in the next one. The balance that
// such entries leave isn't what the company has: the statements of that month go without them.
#pragma once

#include <map>

#include "common/saldos.h"

struct AsientoDeCierre {
  Text id_documento_contable;
  std::map<Text, Number> cantidades;  // by account
};

// The entries of a month behind which the balance sheet holds nothing. Those that were opened again in the
// same month don't count.
std::vector<AsientoDeCierre> cierre_total(const Text& id_periodo_mensual);

// What the entries of a month add to each account, without these. The one that distributes the year's profit
// counts.
Saldos movimiento_sin_el_cierre_total(const Text& id_periodo_mensual);
