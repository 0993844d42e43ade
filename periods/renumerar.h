// Gives the documents of a month new numbers.
#pragma once

#include <vector>

#include "runtime/values/fault.h"

// Numbers the documents from 1 in the given order; the month's next new document gets the number after the
// last one. The caller commits. Fails if the month is closed, or if documents have been added or deleted
// since `documentos` was read.
Fault renumerar_mes(const Text& id_periodo_mensual, const std::vector<Text>& documentos);
