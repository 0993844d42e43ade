// What the books know about a bank account.
#pragma once

#include "runtime/values/value.h"

// "" when there is no such account.
Text f_cuentabancaria(const Text& as_id_cuentabancaria);  // its code
Text f_nombre_cuentabancaria(const Text& as_id_cuentabancaria);
Text f_cuenta_contable_de_cta_bancaria(const Text& as_id_cuentabancaria);  // the key of its ledger account

// The sum of the documents that move the account, up to the end of a month, given by its numeric key or by
// its id, or of a day. Without any document a month gives null and a day 0.
Number f_saldo_cuentabancaria_periodomensual(const Text& as_id_cuentabancaria,
                                             const Number& al_numero_periodo_mensual);
Number f_saldo_cuentabancaria_periodomensual(const Text& as_id_cuentabancaria,
                                             const Text& as_id_periodomensual);
Number f_saldo_cuentabancaria_fecha(const Text& as_id_cuentabancaria, const Date& adate_fecha);
