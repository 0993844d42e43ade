// Keys of new rows.
#pragma once

#include "runtime/values/value.h"

class QUuid;

// A new unique key of 32 hexadecimal digits. Keys sort in the order in which they were made. The new key also
// sorts after the key `despues_de`, even if that was made on a computer whose clock is ahead.
Text f_crea_llave(const Text& despues_de = "");
// Writes a UUID in the form of the keys, in which bytes 9 and 10, 11 and 12, 13 and 14, and 15 and 16 are
// swapped.
Text llave_de(const QUuid& uuid);

// Ten random capital letters and digits, for the id of a company.
Text f_llave_aleatoria();
