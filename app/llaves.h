// Keys of new rows.
#pragma once

#include "runtime/values/value.h"

class QUuid;

// A new unique key of 32 hexadecimal digits. Keys sort in the order in which they were made. The new key also
// sorts after the key `despues_de`, even if that was made on a computer whose clock is ahead.
Text f_crea_llave(const Text& despues_de = "");
// Turns a UUID into a key. From the ninth byte on, each pair of bytes is swapped: 9 and 10, 11 and 12.
Text llave_de(const QUuid& uuid);

// Ten random capital letters and digits, for the id of a company.
Text f_llave_aleatoria();
