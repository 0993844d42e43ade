// New numbers for the documents of a month.
#pragma once

#include <vector>

#include "runtime/values/fault.h"

// Numbers them from 1 in the given order, and the month's next document goes on from there. Part of the main
// connection's transaction. A month that is closed, or has other documents by now, is refused.
Fault renumerar_mes(const Text& id_periodo_mensual, const std::vector<Text>& documentos);
