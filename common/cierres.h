// Entries that close all accounts or open them again, and how the financial statements treat them.
//
// Some offices close all accounts at the end of a year, those of the balance sheet too, and open them again
// in the next year. After such a closing entry the accounts no longer show what the company has, so the
// statements of that month leave the entry out.
#pragma once

#include "common/saldos.h"

class DataStore;

struct AsientoDeCierre {
  Text id_documento_contable;
  Text idf_cuentabancaria;  // the bank account of the entry's document type; null if it has none
  std::vector<SaldoDeCuenta> lineas;
};
// The entries that have closed all accounts by the end of a month, even those of the balance sheet. Empty if
// the accounts weren't closed, or have been opened again. Closing entries after them are included, except
// those that move a profit to the equity.
std::vector<AsientoDeCierre> cierre_total(const Text& id_periodo_mensual);

// What the entries of a month add to each account, without those of `cierre_total()`. An account may have
// several rows, which must be added up.
Saldos movimiento_sin_el_cierre_total(const Text& id_periodo_mensual);

// The cash with which a cash flow statement begins: the cash at the end of the month before, plus the cash in
// the opening and closing entries of the statement's months. The statement doesn't list these entries, so
// otherwise its final cash would differ from the balance sheet. Both statements leave out the entries of
// `cierre_total()`.
Number f_saldo_inicial_efectivo(const Text& as_id_empresa, const Text& as_id_periodo,
                                const Text& as_id_periodo_final);

// Whether a closing entry with these lines contains an adjustment, such as the final inventory or a
// depreciation. Adjustments belong in other entries, because income statements leave out closing entries. The
// column `cuenta_contable` of `lineas` holds the keys of the accounts.
bool es_un_ajuste(const DataStore& lineas);
// A warning to show after books have been imported or restored: closing entries contain adjustments, which
// income statements leave out. "" if there are none. An empty id checks all companies.
Text cierres_con_ajustes(const Text& id_empresa);
