// Saves what the user has typed: everything or nothing.
#pragma once

#include <functional>
#include <vector>

#include "runtime/values/fault.h"

class DataStore;

// Saves the changes of several lists, in this order, in one transaction of the main connection. Returns 1, or
// -1 after a message: then nothing was stored, and the lists keep their changes, for another try. But if the
// connection breaks during the commit, the changes may have been stored, and the message asks the user to
// check.
//
// `antes` runs before the lists are written, `despues` after that. If one returns a fault, everything is
// rolled back.
int salvar_listas(const std::vector<DataStore*>& listas, const std::function<Fault()>& antes = {},
                  const std::function<Fault()>& despues = {});

// Gives up a save after a fault: rolls back the main connection, shows the reason and returns true. Without a
// fault, only returns false.
//
//   if (deshacer_si_fallo(bd.fault())) return false;
[[nodiscard]] bool deshacer_si_fallo(const Fault& fallo);
