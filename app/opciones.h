// Settings that the program remembers: on this computer, or in the database for each user of the program.
#pragma once

#include "runtime/values/value.h"

// Settings of the operating system's user; "" for one that was never stored.
Text f_winreg_getstring_v2(const Text& as_subkey, const Text& as_valuename);
// Returns 1, or -1 after an error.
int f_winreg_setstring_v2(const Text& as_subkey, const Text& as_valuename, const Text& as_value);

// The month in which the user is doing some work, such as "Conciliaciones", in a company. It is proposed
// again for a week after he has begun with it or last went on, and then forgotten: "".
Text f_mes_en_curso(const Text& as_trabajo, const Text& as_id_empresa);
void f_seguir_en_el_mes(const Text& as_trabajo, const Text& as_id_empresa, const Text& as_mes);

// An option of a user of the program. Each user has only one option: saving another one deletes it.
void f_opcion_usuario_guardar(const Text& as_usuario, const Text& as_opcion, const Text& as_valor);
Text f_opcion_usuario_recuperar(const Text& as_usuario, const Text& as_opcion);
