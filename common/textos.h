// Replaces and removes parts of texts, and converts texts to and from hexadecimal digits.
#pragma once

#include <QByteArray>

#include "runtime/values/value.h"

// Replaces every occurrence, from the left; inserted text isn't searched again. A null `look_for` changes
// nothing.
Text f_global_replace(const Text& source, const Text& look_for, const Text& replace_with);

// Removes every occurrence of one character. If `as_caracter` is longer, removes nothing.
Text f_eliminar_caracter(const Text& as_texto, const Text& as_caracter);
// Removes every occurrence of one character. Don't pass a longer text: "aabb" without "ab" gives "bb",
// because only the first character of each occurrence is removed.
Text f_elimina_caracter(const Text& as_texto, const Text& as_caracter);

// Conversions to and from hexadecimal digits. Only f_string_a_hex() and f_hex_a_string() reverse each other.
// The others differ in the number or order of their digits.
Text f_uchar_to_hex(const Text& caracter);    // 4 digits, low byte first: "A" is 4100
Text f_tohex(const QByteArray& ablb_blob);    // 2 digits for each byte; drops the last byte of an odd number
QByteArray f_fromhex(const Text& as_string);  // reads 4 digits for each byte, such as 0041 for "A"
Text f_string_a_hex(const Text& as_texto);    // 2 digits for each character: its code modulo 256
// Reads 2 digits for each character, and shows each character in a message box. "" if a digit is wrong.
Text f_hex_a_string(const Text& as_hexadecimal);

// Whether two names are the same except for accents, letter case, blanks and punctuation: "Café" and "CAFE".
bool es_el_mismo_nombre(const Text& uno, const Text& otro);
