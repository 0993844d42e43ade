// Repeats a statement while another workstation has locked its rows.
#pragma once

#include <QElapsedTimer>

#include "runtime/database/connection.h"

// Runs a statement, and repeats it if it fails because another workstation has locked a row. One attempt
// isn't enough: the database may report a conflict although the row has just become free. The attempts end
// after about ten seconds, the time that the database itself waits for a lock.
template <class Statement>
void retry_while_locked(const Connection& connection, Statement statement) {
  // After nine seconds, a failed statement isn't repeated any more. Ten would be too many: the database waits
  // ten seconds for a lock, but may give up a little sooner. The statement would then be repeated, and the
  // user would wait ten more seconds.
  constexpr int patience_ms = 9'000;
  QElapsedTimer waited;
  waited.start();
  do statement();
  while (connection.was_locked() && waited.elapsed() < patience_ms);
}
