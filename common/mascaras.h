// Account codes, and the masks that divide them into levels. "#-##-###" means three levels of one, two and
// three digits. Codes are stored without the dashes.
#pragma once

#include "runtime/values/value.h"

class DataStore;

Text f_mascara_para_string(const Text& as_mascara);  // the mask as a display format, "@-@@-@@@"
// Writes a code with its dashes: "101001" becomes "1-01-001", and the incomplete code "101" becomes "1-01".
// `as_mascara` may be "#-##-###" or "@-@@-@@@".
Text f_cuenta_con_guiones(const Text& as_cuenta, const Text& as_mascara);
int f_calcular_niveles(const Text& as_mascara);
// Whether a code has as many digits as the mask, and they aren't all zero.
bool f_cuenta_contable_correcta(const Text& as_cuenta, const Text& as_mascara);

// "O" for an account that takes entries or "T" for a title, followed by its level: "O3", "T1".
Text f_clasificar_uso_de_cuenta(const Text& as_cuenta, const Text& as_mascara);

// The code of a title above an account: the account's code with zeros from level `ai_nivel` on. With the mask
// #-##-###, the titles above 101001 are 101000 (level 3) and 100000 (level 2).
Text f_cuenta_consolidadora(const Text& as_mascara, int ai_total_de_niveles, int ai_nivel,
                            const Text& as_cuenta);

// Appends the masks that a company may choose to a drop-down list.
int f_cargar_formatos_de_cuentas(DataStore& adwc);

Text f_mascara_cuenta_empresa(const Text& as_id_empresa);  // "" when there is no such company
// The mask of the company to which a document belongs; "" if there is no such document.
Text mascara_de_un_documento(const Text& id_documento_contable);
// Returns 1, or -1 after an error of the main connection. The caller must commit.
[[nodiscard]] int f_mascara_cuenta_empresa_cambiar(const Text& as_id_empresa, const Text& as_nueva_mascara);
