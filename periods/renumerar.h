// Gives the documents of a month new numbers.
#pragma once

#include <vector>

#include "runtime/values/fault.h"

// Numbers the documents from 1 in the given order; the month's next document continues from there. Part of
// the main connection's transaction. Fails if the month is closed, or has other documents by now.
Fault renumerar_mes(const Text& id_periodo_mensual, const std::vector<Text>& documentos);
