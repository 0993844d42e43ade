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
  std::vector<SaldoDeCuenta> lineas;
};
// The entries that have closed all accounts by the end of a month; empty if the accounts weren't closed, or
// have been opened again. The earliest of these entries has lines on both cash and equity accounts. All
// closing entries after it belong to them, too, except those that distribute a profit.
std::vector<AsientoDeCierre> cierre_total(const Text& id_periodo_mensual);

// What the entries of a month add to each account, except those of `cierre_total()`. Additional rows with the
// opposite amounts cancel these entries, so an account may have several rows.
Saldos movimiento_sin_el_cierre_total(const Text& id_periodo_mensual);

// The cash with which a cash flow statement begins: the cash at the end of the month before, plus the cash in
// the opening and closing entries of the statement's months. The statement doesn't list these entries, so
// otherwise its final cash would differ from the balance sheet. The entries of `cierre_total()` don't count,
// because the balance sheet leaves them out, too.
Number f_saldo_inicial_efectivo(const Text& as_id_empresa, const Text& as_id_periodo,
                                const Text& as_id_periodo_final);

// Whether a closing entry with these lines contains an adjustment, such as the final inventory or a
// depreciation. Adjustments belong in other entries, because income statements leave out closing entries. The
// column `cuenta_contable` of `lineas` holds the keys of the accounts.
bool es_un_ajuste(const DataStore& lineas);
// A warning for the user after books have been imported or restored: income statements leave out closing
// entries, and with them the adjustments that somebody has entered there. The warning names the document
// types of these entries; "" if there are none. An empty id checks all companies.
Text cierres_con_ajustes(const Text& id_empresa);
