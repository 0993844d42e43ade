// Changes in texts, and texts as hexadecimal digits.
#pragma once

#include <QByteArray>

#include "runtime/values/value.h"

// Every occurrence, from the left; what was put in isn't searched again. A null `look_for` changes nothing.
Text f_global_replace(const Text& source, const Text& look_for, const Text& replace_with);

// Without that one character. Longer texts remove nothing.
Text f_eliminar_caracter(const Text& as_texto, const Text& as_caracter);
// The same, but of a longer text it cuts the first character, again and again until it occurs no more.
Text f_elimina_caracter(const Text& as_texto, const Text& as_caracter);

// The digits of these differ, so that none reads what another one wrote.
Text f_uchar_to_hex(const Text& caracter);        // four for a character, its low byte first
Text f_tohex(const QByteArray& ablb_blob);        // the same for the UTF-16 text that the bytes are
QByteArray f_fromhex(const Text& as_string);      // four for a character, its high byte first; ANSI bytes
Text f_string_a_hex(const Text& as_texto);        // two for a character, its low byte
Text f_hex_a_string(const Text& as_hexadecimal);  // the same back, shown pair by pair; "" when one is wrong
