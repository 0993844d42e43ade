// Waiting for a row that another workstation keeps.
#pragma once

#include <QElapsedTimer>

#include "runtime/database/connection.h"

// Runs a statement, and again for as long as the database waits for a row altogether: its wait may end in a
// conflict although the row is free by then.
template <class Sentencia>
void con_paciencia(const Connection& bd, Sentencia sentencia) {
  constexpr int paciencia_ms = 9'000;  // the database counts its ten seconds in whole ones
  QElapsedTimer espera;
  espera.start();
  do sentencia();
  while (bd.was_locked() && espera.elapsed() < paciencia_ms);
}
