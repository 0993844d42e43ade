// Repeats a statement while another workstation has locked its rows.
#pragma once

#include <QElapsedTimer>

#include "runtime/database/connection.h"

// Runs a statement, and repeats it while another workstation has locked a row, in total about as long as the
// database itself waits for a lock. A single attempt may fail sooner: the database may report a conflict
// although the row has just become free.
template <class Statement>
void retry_while_locked(const Connection& connection, Statement statement) {
  // A second less than the database itself waits for a lock. The database may give up a little before its ten
  // seconds are over, and with ten seconds here the statement would then wait a second time.
  constexpr int patience_ms = 9'000;
  QElapsedTimer waited;
  waited.start();
  do statement();
  while (connection.was_locked() && waited.elapsed() < patience_ms);
}
