// Saving what was typed: everything or nothing.
#pragma once

#include <functional>
#include <vector>

#include "runtime/values/fault.h"

class DataStore;

// Writes the changes of several lists in one transaction of the main connection, in their order. `antes` may
// write more before them, `despues` may look at what they wrote: a fault of either undoes all. The answer is
// 1, or -1 after a message: then nothing was stored, and all lists keep their changes for the next time.
int salvar_listas(const std::vector<DataStore*>& listas, const std::function<Fault()>& antes = {},
                  const std::function<Fault()>& despues = {});

// For work that is given up before its lists are saved. After a fault it undoes what the transaction of the
// main connection has written, tells why and answers true:
//
//   if (desistir_si_fallo(bd.fault())) return false;
[[nodiscard]] bool desistir_si_fallo(const Fault& fallo);
