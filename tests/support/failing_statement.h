// Makes a connection fail at its n-th statement or commit from now on, once, as a full disk would. So a
// process is tried at each of its steps:
//
//   for (int n = 1, failed = true; failed; ++n) {
//     FailingStatement failing(bd, n);
//     ... run it; where failing.has_failed(), everything must be as before
//     failed = failing.has_failed();
//   }
#pragma once

#include "runtime/database/connection.h"

class FailingStatement {
 public:
  FailingStatement(Connection& connection, int n) : connection_(connection), left_(n) {
    connection.disturb([this] { return --left_ == 0 ? Fault("El disco está lleno.") : Fault(); });
  }
  ~FailingStatement() { connection_.disturb({}); }
  FailingStatement(const FailingStatement&) = delete;

  bool has_failed() const { return left_ <= 0; }

 private:
  Connection& connection_;
  int left_;
};
