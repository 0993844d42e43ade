// Saving what was typed: everything or nothing.
#pragma once

#include <functional>
#include <vector>

class DataStore;

// Writes the changes of several lists in one transaction of the main connection, in their order. `antes` may
// write more, before them; it gives false on an error. The answer is 1, or -1 after a message: then nothing
// was stored, and all lists keep their changes for the next time.
int salvar_listas(const std::vector<DataStore*>& listas, const std::function<bool()>& antes = {});
