// What entries do that close accounts or open them, and what the statements make of it.
//
// Some offices close all accounts at the end of a year and open them again in the next one. The balance that
// such entries leave isn't what the company has: the statements of that month go without them.
#pragma once

#include "common/saldos.h"

class DataStore;

struct AsientoDeCierre {
  Text id_documento_contable;
  std::vector<SaldoDeCuenta> lineas;
};
// The entries that have closed all accounts by the end of a month, and were not opened again: the first
// closing entry that takes cash and equity, and those behind it that don't distribute a profit.
std::vector<AsientoDeCierre> cierre_total(const Text& id_periodo_mensual);

// What the entries of a month add to each account, without these.
Saldos movimiento_sin_el_cierre_total(const Text& id_periodo_mensual);

// The cash with which some months begin, so that it ends as the balance sheet shows it: that at the end of
// the month before, and what was opened or closed since.
Number f_saldo_inicial_efectivo(const Text& as_id_empresa, const Text& as_id_periodo,
                                const Text& as_id_periodo_final);

// Statements of results go without closing entries, and would lack the final inventory or a depreciation.
// Whether one with these lines, in which the column `cuenta_contable` names the account, holds such a thing.
bool es_un_ajuste(const DataStore& lineas);
// Once the books of a company are stored, those of all for an empty id: names the types for closings with
// which adjustments were entered. "" when there are none.
Text cierres_con_ajustes(const Text& id_empresa);
