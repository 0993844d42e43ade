// Repairs what older versions and other programs have left in the books.
#pragma once

#include "runtime/values/fault.h"

class Connection;

// Makes all repairs or none, and commits. If there is nothing to repair, it only reads.
Fault f_correcciones_datos_bd(Connection& bd);
