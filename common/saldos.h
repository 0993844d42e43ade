// Balances of accounts, customers and suppliers. Debits are positive, as in the journal.
#pragma once

#include <optional>
#include <vector>

#include "app/globales.h"
#include "common/cuentas.h"

// An account with its balance, and what statements go by.
struct SaldoDeCuenta {
  Text id_cuenta_contable, cuenta, nombre;
  Text uso_de_la_cuenta;  // "O" takes entries, "T" is a title
  Number nivel_de_la_cuenta;
  Text es_cuenta_de_isr;  // its place in the cash flow, "E" for cash
  Text es_efectivo;       // "S" by that, or by its type
  Text idf_sucursal;
  Number clasificacion, signo;  // of its type: 1 assets to 6 expenses, see common/cuentas.h
  Number saldo;
};

// The balances with which every statement, ledger and closing works: one row for each account that has had
// entries, by their codes; only those from one code to another, if these are given. Nothing after an error,
// which the user has been told.
//
// They are the stored balances of the last month that is closed with all before it, and the entries of the
// months behind it. It is one query for all accounts: never ask for one account after the other.
using Saldos = std::optional<std::vector<SaldoDeCuenta>>;
Saldos saldos_al_fin_del_mes(const Text& id_periodo_mensual, const Text& cuenta_inicial = null,
                             const Text& cuenta_final = null);
// Those at the end of the month before; no rows for a company's first month.
Saldos saldos_al_inicio_del_mes(const Text& id_periodo_mensual, const Text& cuenta_inicial = null,
                                const Text& cuenta_final = null);

// Those with the current company's other accounts that take entries, which hold 0.
Saldos con_las_cuentas_sin_saldo(Saldos saldos, const Text& cuenta_inicial = null,
                                 const Text& cuenta_final = null);

// The last month up to the one given that is closed with all before it, whose balances are stored; "" for
// none.
Text ultimo_mes_con_saldos(const Text& id_periodo_mensual);

// What the entries of a month add to each account, and those of the months before it in its fiscal year. The
// entries that close a year turn the result accounts to zero: statements of results leave them out.
enum class AsientosDeCierre { Cuentan, NoCuentan };
Saldos movimiento_del_mes(const Text& id_periodo_mensual,
                          AsientosDeCierre cierres = AsientosDeCierre::Cuentan);
Saldos movimiento_del_ano_antes_del_mes(const Text& id_periodo_mensual,
                                        AsientosDeCierre cierres = AsientosDeCierre::Cuentan);

// For whoever writes by them in the same transaction, which sees what it has written already. An error is
// left for him to tell, once he has rolled back.
Fault leer_saldos_al_fin_del_mes(const Text& id_periodo_mensual, std::vector<SaldoDeCuenta>& saldos);
Fault leer_saldos_al_inicio_del_mes(const Text& id_periodo_mensual, std::vector<SaldoDeCuenta>& saldos);
Fault leer_movimiento_del_mes(const Text& id_periodo_mensual, std::vector<SaldoDeCuenta>& movimiento);

// What the account for the period's profit is called, and every title above it, where a chart has none.
inline const Text utilidad_sin_cuenta = "Utilidad del período (cuenta automática)";
// As a balance sheet shows them: what income, costs and expenses hold stands in the equity, as one more
// amount of the current company's account for the period's profit. Whoever needs it twice looks for it once.
Saldos con_la_utilidad_en_su_cuenta(Saldos saldos, const Text& cuenta = f_cuenta_utilidad(gs_id_empresa));

// The sum of an account's entries up to the end of a month, given by its numeric key.
Number f_saldo_cta_contable_periodo_mensual(const Text& as_id_cuenta_contable,
                                            const Number& al_periodo_serializado);

// What a customer owes, or the company owes a supplier, before a date.
Number f_saldo_anterior_cxc(const Text& as_empresa, const Text& nit, const Date& adate_fecha);
Number f_saldo_anterior_cxp(const Text& as_empresa, const Text& as_nit, const Date& adate_fecha);

// The profit of some months, negative for a loss; opening and closing entries don't count.
Number f_utilidad_periodo(const Text& as_id_empresa, const Text& as_id_periodo_inicio,
                          const Text& as_id_periodo_final);
