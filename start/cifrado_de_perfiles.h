// The database passwords that stand in the profile file. Who has the file can read them back: the cipher only
// keeps them from passing glances.
#pragma once

#include "runtime/values/value.h"

// The key is the maker of the profile's database. Null for a password that can't be written this way, as one
// with signs that Windows-1252 lacks.
Text f_encriptarstring_codificar(const Text& as_key, const Text& as_texto_plano);
Text f_encriptarstring_decodificar(const Text& as_key, const Text& as_texto_encriptado);
