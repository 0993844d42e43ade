// Signing in.
#pragma once

#include "runtime/values/value.h"

// The id of the user who signed in, "" when nobody did.
Text f_login();

// Whether there is such a user with that password. After a false, the error code of `conexionbd` tells
// whether the database could answer at all.
bool f_validar_usuario_password(const Text& as_usuario, const Text& as_password);
