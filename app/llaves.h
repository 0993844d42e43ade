// Keys of new rows.
#pragma once

#include "runtime/values/value.h"

// A new unique key of 32 hexadecimal digits. Keys sort in the order in which they were made. The new key also
// sorts after the key `despues_de`, even if that was made on a computer whose clock is ahead.
Text f_crea_llave(const Text& despues_de = "");

// Ten random capital letters and digits, for the id of a company.
Text f_llave_aleatoria();
