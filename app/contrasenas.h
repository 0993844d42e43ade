// The passwords of the program's users, as they are stored in the table of users.
#pragma once

#include "runtime/values/value.h"

// Returns the hash that is stored for a new password. Null if the computer hasn't enough memory to calculate
// it.
Text contrasena_para_guardar(const Text& as_password);

// Whether a stored text belongs to the password. The user's id is needed for texts of earlier versions, which
// also contain it.
bool es_la_contrasena(const Text& as_guardada, const Text& as_password, const Text& as_usuario);

// Whether a stored text is from an earlier version. From such a text, anybody who has a backup can decode the
// password.
bool es_contrasena_descifrable(const Text& as_guardada);

// Encodes a password as earlier versions did. Some of them rounded down when they divided a character's code,
// others to the nearest number, so a stored text may be of either kind.
enum class Redondeo { HaciaAbajo, AlMasCercano };
Text f_hashear(const Text& as_cadena, const Text& as_aderezo, Redondeo redondeo = Redondeo::HaciaAbajo);
