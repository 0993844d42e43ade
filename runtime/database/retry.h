// Repeats a statement while another workstation has locked its rows.
#pragma once

#include <QElapsedTimer>

#include "runtime/database/connection.h"

// Runs a statement, and repeats it while another workstation has locked a row, in total about as long as the
// database itself waits for a lock. One attempt isn't enough: the database may report a conflict although the
// row has just become free.
template <class Statement>
void retry_while_locked(const Connection& connection, Statement statement) {
  // The database waits ten seconds for a lock, but may give up a little sooner. With ten seconds here, the
  // statement would then be repeated, and wait ten more.
  constexpr int patience_ms = 9'000;
  QElapsedTimer waited;
  waited.start();
  do statement();
  while (connection.was_locked() && waited.elapsed() < patience_ms);
}
