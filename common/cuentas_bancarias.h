// Data and balances of bank accounts.
#pragma once

#include "runtime/values/value.h"

// These return "" if there is no such bank account.
Text f_cuentabancaria(const Text& as_id_cuentabancaria);  // the bank account's code
Text f_nombre_cuentabancaria(const Text& as_id_cuentabancaria);
// The key of the ledger account on which the bank account is booked.
Text f_cuenta_contable_de_cta_bancaria(const Text& as_id_cuentabancaria);

// A bank account's balance at the end of a month or a day. The month is given as a number, 202405, or by its
// id. Without any documents the balance is null for a month, but 0 for a day.
Number f_saldo_cuentabancaria_periodomensual(const Text& as_id_cuentabancaria,
                                             const Number& al_numero_periodo_mensual);
inline Number f_saldo_cuentabancaria_periodomensual(const Text& as_id_cuentabancaria,
                                                    int al_numero_periodo_mensual) {
  return f_saldo_cuentabancaria_periodomensual(as_id_cuentabancaria, Number(al_numero_periodo_mensual));
}
Number f_saldo_cuentabancaria_periodomensual(const Text& as_id_cuentabancaria,
                                             const Text& as_id_periodomensual);
Number f_saldo_cuentabancaria_fecha(const Text& as_id_cuentabancaria, const Date& adate_fecha);
