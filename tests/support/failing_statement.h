// Makes one statement or commit of a connection fail, the n-th from now on, as if the disk were full. With it
// a test lets a process fail at each of its steps:
//
//   for (int n = 1, failed = true; failed; ++n) {
//     FailingStatement failing(bd, n);
//     ... run the process; if failing.has_failed(), everything must be as before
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
