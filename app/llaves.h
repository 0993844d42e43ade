// Keys of new rows.
#pragma once

#include "runtime/values/value.h"

class QUuid;

// A new unique key of 32 hexadecimal digits. Keys sort in the order in which they were made. This one also
// sorts after `despues_de`, which may come from a computer whose clock is ahead.
Text f_crea_llave(const Text& despues_de = "");
// Writes a UUID in the form of these keys: its last eight bytes are swapped in pairs.
Text llave_de(const QUuid& uuid);

// Ten random capital letters and digits, for the id of a company.
Text f_llave_aleatoria();
