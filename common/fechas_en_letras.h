// Dates in words, as in the certification below a financial statement.
#pragma once

#include "runtime/values/value.h"

// "quince del mes de marzo del año dos mil veinticuatro"
Text f_fecha_en_string(const Number& ai_ano, const Number& ai_mes, const Number& ai_dia);
Text f_numero_a_string(const Number& ai_numero);    // for 1 to 31; otherwise a text that tells the error
Text f_fecha_en_texto(const Date& d);               // "5 de marzo de 2,024"
Text del_al(const Date& desde, const Date& hasta);  // "Del 1 de enero de 2,024 al 29 de febrero de 2,024"
