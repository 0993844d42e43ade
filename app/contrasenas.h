// The passwords of the program's users, as the table of users keeps them.
#pragma once

#include "runtime/values/value.h"

// What is stored for a new password, which nobody can read back. Null when the computer has no memory left
// for it.
Text contrasena_para_guardar(const Text& as_password);

// Whether a stored text stands for the password. Those of earlier versions hold the user's id too.
bool es_la_contrasena(const Text& as_guardada, const Text& as_password, const Text& as_usuario);

// Whether it is one of an earlier version, which whoever has a backup can read back.
bool se_puede_leer(const Text& as_guardada);

// How earlier versions wrote a password, in two ways that differ in their rounding.
enum class Redondeo { HaciaAbajo, AlMasCercano };
Text f_hashear(const Text& as_cadena, const Text& as_aderezo, Redondeo redondeo = Redondeo::HaciaAbajo);
