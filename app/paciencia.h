// Waiting for a row that another workstation keeps, as the books call it.
#pragma once

#include "runtime/database/patience.h"

template <class Sentencia>
void con_paciencia(const Connection& bd, Sentencia sentencia) {
  with_patience(bd, sentencia);
}
