// Waiting for a row that another workstation keeps.
#pragma once

#include <QElapsedTimer>

#include "runtime/database/connection.h"

// Runs a statement, and again for as long as the database waits for a row altogether: its wait may end in a
// conflict although the row is free by then.
template <class Statement>
void with_patience(const Connection& connection, Statement statement) {
  constexpr int patience_ms = 9'000;  // the database counts its ten seconds in whole ones
  QElapsedTimer waited;
  waited.start();
  do statement();
  while (connection.was_locked() && waited.elapsed() < patience_ms);
}
