// Encrypts the database passwords in the profile file. Anybody who has the file can decrypt them: the cipher
// only hides them from a passing glance.
#pragma once

#include "runtime/values/value.h"

// `as_key` is the database vendor that the profile names. Returns null if the password can't be encrypted,
// for example because Windows-1252 lacks one of its characters.
Text f_encriptarstring_codificar(const Text& as_key, const Text& as_texto_plano);
Text f_encriptarstring_decodificar(const Text& as_key, const Text& as_texto_encriptado);
