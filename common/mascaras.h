// The codes of accounts under a company's mask. "#-##-###" means three levels of one, two and three digits; a
// code is stored without the dashes.
#pragma once

#include "runtime/values/value.h"

class DataStore;

Text f_mascara_para_string(const Text& as_mascara);  // the mask as a display format, "@-@@-@@@"
// A code as people read it, "1-01-001"; a part of one without what it lacks, "1-01". The mask may be a
// display format.
Text f_cuenta_con_guiones(const Text& as_cuenta, const Text& as_mascara);
int f_calcular_niveles(const Text& as_mascara);
// Whether a code fills the mask with digits that aren't all zero.
bool f_cuenta_contable_correcta(const Text& as_cuenta, const Text& as_mascara);

// "O" for an account that takes entries or "T" for a title, followed by its level: "O3", "T1".
Text f_clasificar_uso_de_cuenta(const Text& as_cuenta, const Text& as_mascara);

// The account above one of the level `ai_nivel`: its code with zeros from that level on.
Text f_cuenta_consolidadora(const Text& as_mascara, int ai_total_de_niveles, int ai_nivel,
                            const Text& as_cuenta);

// Appends the masks that a company may choose to the list of such a field.
int f_cargar_formatos_de_cuentas(DataStore& adwc);

Text f_mascara_cuenta_empresa(const Text& as_id_empresa);         // "" when there is no such company
Text mascara_de_un_documento(const Text& id_documento_contable);  // of its company; "" when it isn't stored
// 1, or -1 with an error in the main connection. The caller commits.
[[nodiscard]] int f_mascara_cuenta_empresa_cambiar(const Text& as_id_empresa, const Text& as_nueva_mascara);
