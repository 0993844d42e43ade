// Signing in.
#pragma once

#include "runtime/values/value.h"

// Shows the sign-in dialog. Returns the id of the user, or "" if nobody has signed in.
Text f_login();

// Whether there is a user with this password. If this returns false, the error of `conexionbd` tells whether
// the database could answer at all.
bool f_validar_usuario_password(const Text& as_usuario, const Text& as_password);
