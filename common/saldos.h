// Balances of accounts, customers and suppliers. Debits are positive, as in the journal.
#pragma once

#include <optional>
#include <vector>

#include "app/globales.h"
#include "common/cuentas.h"

// An account with its balance, and the data that tell where a financial statement shows it.
struct SaldoDeCuenta {
  Text id_cuenta_contable, cuenta, nombre;
  Text uso_de_la_cuenta;  // "O" takes entries, "T" is a title
  Number nivel_de_la_cuenta;
  // The account's section in the cash flow statement: "E" for cash.
  Text es_cuenta_de_isr;
  Text es_efectivo;  // "S" if the account is cash, by its type or by its section in the cash flow statement
  Text idf_sucursal;
  // `clasificacion` is from 1 (assets) to 6 (expenses). `signo` is -1 if credits are shown as positive.
  Number clasificacion, signo;
  Number saldo;
};

// The balances on which all statements, ledgers and closings are based: one row for each account that has had
// entries, in the order of the codes. One query reads all accounts, so never call this for each account.
// Returns nullopt after an error, which the user has been told.
//
// The balances are the stored ones of `ultimo_mes_con_saldos()`, plus the entries of all later months.
using Saldos = std::optional<std::vector<SaldoDeCuenta>>;
Saldos saldos_al_fin_del_mes(const Text& id_periodo_mensual, const Text& cuenta_inicial = null,
                             const Text& cuenta_final = null);
// The balances at the end of the month before; no rows for a company's first month.
Saldos saldos_al_inicio_del_mes(const Text& id_periodo_mensual, const Text& cuenta_inicial = null,
                                const Text& cuenta_final = null);

// Adds a row with the balance 0 for each account of the current company that `saldos` lacks, except titles.
Saldos con_las_cuentas_sin_saldo(Saldos saldos, const Text& cuenta_inicial = null,
                                 const Text& cuenta_final = null);

// The last month, up to the given one, whose stored balances can be used, because this month and all months
// before it are closed. "" if there is none.
Text ultimo_mes_con_saldos(const Text& id_periodo_mensual);

// Whether closing entries count. They set income, costs and expenses to zero, so income statements leave them
// out.
enum class AsientosDeCierre { Cuentan, NoCuentan };
// What the entries of a month add to each account, or those of the earlier months of its fiscal year.
Saldos movimiento_del_mes(const Text& id_periodo_mensual,
                          AsientosDeCierre cierres = AsientosDeCierre::Cuentan);
Saldos movimiento_del_ano_antes_del_mes(const Text& id_periodo_mensual,
                                        AsientosDeCierre cierres = AsientosDeCierre::Cuentan);

// The same balances as above, for callers that have already written in the main connection's transaction.
// They return errors instead of showing them, because the caller must roll back before the user reads the
// message.
Fault leer_saldos_al_fin_del_mes(const Text& id_periodo_mensual, std::vector<SaldoDeCuenta>& saldos);
Fault leer_saldos_al_inicio_del_mes(const Text& id_periodo_mensual, std::vector<SaldoDeCuenta>& saldos);
Fault leer_movimiento_del_mes(const Text& id_periodo_mensual, std::vector<SaldoDeCuenta>& movimiento);

// The name under which the period's profit is shown if a chart has no account for it. The titles above it get
// this name, too.
inline const Text utilidad_sin_cuenta = "Utilidad del período (cuenta automática)";
// Turns balances into those of a balance sheet: one row of the equity, the period's profit, replaces income,
// costs and expenses. `cuenta` is the account for this row. Callers that need two balance sheets should look
// it up once and pass it.
Saldos con_la_utilidad_en_su_cuenta(Saldos saldos, const Text& cuenta = f_cuenta_utilidad(gs_id_empresa));

// The sum of an account's entries up to the end of a month, which is given by its numeric key (202405).
Number f_saldo_cta_contable_periodo_mensual(const Text& as_id_cuenta_contable,
                                            const Number& al_periodo_serializado);

// What a customer owes, or the company owes a supplier, before a date.
Number f_saldo_anterior_cxc(const Text& as_empresa, const Text& nit, const Date& adate_fecha);
Number f_saldo_anterior_cxp(const Text& as_empresa, const Text& as_nit, const Date& adate_fecha);

// The profit of some months, negative for a loss; opening and closing entries don't count.
Number f_utilidad_periodo(const Text& as_id_empresa, const Text& as_id_periodo_inicio,
                          const Text& as_id_periodo_final);
