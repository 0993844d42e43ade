// Whether a tax identification number can be right.
#pragma once

#include "runtime/values/value.h"

// By the rules of the current company's country; where the program knows none, every text is right. Who has
// no NIT is registered by his identity card.
bool f_validar_nit(const Text& as_nit);
// Guatemala: "CF", "C/F", or digits that end in their check character.
bool f_validar_nit_gt(const Text& as_nit);

// Asks about one that can't be right: whether it shall be registered all the same.
bool confirmar_nit(const Text& nit);
