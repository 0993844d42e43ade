// What the program remembers about its users: on this computer, and in the database wherever they sign in.
#pragma once

#include "runtime/values/value.h"

// Values of this computer's user; "" for one that was never kept.
Text f_winreg_getstring_v2(const Text& as_subkey, const Text& as_valuename);
int f_winreg_setstring_v2(const Text& as_subkey, const Text& as_valuename, const Text& as_value);  // 1 or -1

// The options of a user of the program. He has one at a time: keeping it forgets the former ones.
void f_opcion_usuario_guardar(const Text& as_usuario, const Text& as_opcion, const Text& as_valor);
Text f_opcion_usuario_recuperar(const Text& as_usuario, const Text& as_opcion);
