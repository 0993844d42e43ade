// Account codes, and the masks that divide them into levels. "#-##-###" means three levels of one, two and
// three digits. Codes are stored without the dashes.
#pragma once

#include "runtime/values/value.h"

class DataStore;

Text f_mascara_para_string(const Text& as_mascara);  // the mask as a display format, "@-@@-@@@"
// A code with its dashes, "1-01-001"; an incomplete code gives "1-01". The mask may also be a display format.
Text f_cuenta_con_guiones(const Text& as_cuenta, const Text& as_mascara);
int f_calcular_niveles(const Text& as_mascara);
// Whether a code has as many digits as the mask, and they aren't all zero.
bool f_cuenta_contable_correcta(const Text& as_cuenta, const Text& as_mascara);

// "O" for an account that takes entries or "T" for a title, followed by its level: "O3", "T1".
Text f_clasificar_uso_de_cuenta(const Text& as_cuenta, const Text& as_mascara);

// The code of the title above an account of level `ai_nivel`: the account's code with zeros from that level
// on, such as 101000 for 101001.
Text f_cuenta_consolidadora(const Text& as_mascara, int ai_total_de_niveles, int ai_nivel,
                            const Text& as_cuenta);

// Appends the masks that a company may choose to a drop-down list.
int f_cargar_formatos_de_cuentas(DataStore& adwc);

Text f_mascara_cuenta_empresa(const Text& as_id_empresa);         // "" when there is no such company
Text mascara_de_un_documento(const Text& id_documento_contable);  // its company's mask; "" if there is none
// Returns 1, or -1 after an error of the main connection. The caller must commit.
[[nodiscard]] int f_mascara_cuenta_empresa_cambiar(const Text& as_id_empresa, const Text& as_nueva_mascara);
