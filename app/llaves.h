// Keys of new rows.
#pragma once

#include "runtime/values/value.h"

class QUuid;

// 32 hexadecimal digits that no other row has. They sort in the order in which they were made, and behind
// another key, which may come from a computer whose clock is ahead.
Text f_crea_llave(const Text& despues_de = "");
// How a UUID is written in them: its last eight bytes change places two by two.
Text llave_de(const QUuid& uuid);

// Ten capital letters and digits, for the id of a company.
Text f_llave_aleatoria();
