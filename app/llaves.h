// Keys of new rows.
#pragma once

#include "runtime/values/value.h"

class QUuid;

// 32 hexadecimal digits that no other row has. They sort in the order in which they were made.
Text f_crea_llave();
// How a UUID is written in them: its last eight bytes change places two by two.
Text llave_de(const QUuid& uuid);

// Ten capital letters and digits, for the id of a company.
Text f_llave_aleatoria();
