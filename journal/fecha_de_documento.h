// The date of a document, which may lie outside the month that it is entered into.
#pragma once

#include "runtime/values/value.h"

bool es_del_mes(const Date& fecha, const Date& mes);  // that begins there
// The same, or the user wants it so.
bool aceptar_fecha(const Date& fecha, const Date& mes, const Text& nombre_del_mes);
