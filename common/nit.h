// Checks tax identification numbers (NIT).
#pragma once

#include "runtime/values/value.h"

// Checks a NIT by the rules of Guatemala. If the current company is in another country, every text is valid.
// Also accepts identity card numbers, under which people without a NIT are registered.
bool f_validar_nit(const Text& as_nit);
// The rules of Guatemala: "CF", "C/F", or digits followed by their check character.
bool f_validar_nit_gt(const Text& as_nit);

// Asks whether to register a NIT although it seems to be invalid.
bool confirmar_nit(const Text& nit);
