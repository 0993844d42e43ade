// Changes in texts.
#pragma once

#include "runtime/values/value.h"

// Every occurrence, from the left; what was put in isn't searched again. A null `look_for` changes nothing.
Text f_global_replace(const Text& source, const Text& look_for, const Text& replace_with);

// Without that one character. Longer texts remove nothing.
Text f_eliminar_caracter(const Text& as_texto, const Text& as_caracter);

// Accents, capitals, blanks and points make no other name. One letter does: Mario isn't María.
bool es_el_mismo_nombre(const Text& uno, const Text& otro);
