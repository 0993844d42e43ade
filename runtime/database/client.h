// The Firebird client library as the rest of this folder uses it: handles that close themselves, and calls
// that throw their errors, already in the user's words.
//
// The lowest of this folder's layers: client < statement < session < query < connection < schema. Code
// outside the folder uses only the last three layers, and nothing of the library.
#pragma once

#include <firebird/Interface.h>

#include <QString>
#include <memory>

#include "runtime/database/violation.h"

namespace client {

class Error {
 public:
  explicit Error(const QString& message) : message_(message) {}
  explicit Error(Firebird::IStatus& status);

  const QString& message() const { return message_; }
  bool is_lock() const { return is_lock_; }  // another connection had locked a row
  const QString& locking_transaction() const { return locking_transaction_; }  // its number
  bool is_refusal() const { return is_refusal_; }  // a rule of the data forbids it
  bool is_lost_connection() const { return is_lost_connection_; }
  bool is_write_in_read_only_transaction() const { return is_write_in_read_only_transaction_; }
  const Violation& violation() const { return violation_; }
  int line() const { return line_; }  // in a block of statements, the line that failed; 0 if unknown

 private:
  QString message_;
  bool is_lock_ = false;
  QString locking_transaction_;
  bool is_refusal_ = false;
  bool is_lost_connection_ = false;
  bool is_write_in_read_only_transaction_ = false;
  Violation violation_;
  int line_ = 0;
};

Firebird::IMaster* master();

// Passed to every call of the library, so that it throws an Error if it fails.
class Status : public Firebird::BaseStatusWrapper<Status> {
 public:
  Status() : BaseStatusWrapper(master()->getStatus()) {}
  ~Status() { dispose(); }
  Status(const Status&) = delete;

  static void checkException(Status* status) {
    if (status->hasData()) throw Error(*status->status);
  }
};

struct Release {
  void operator()(Firebird::IReferenceCounted* handle) const { handle->release(); }
};
template <class T>
using Handle = std::unique_ptr<T, Release>;

// Makes a call that ends a handle's life, such as commit or close. If it succeeds, the library has released
// the handle itself; if it fails, the handle stays valid.
template <class T, class Call>
void finish(Handle<T>& handle, Call call) {
  if (!handle) return;
  call(*handle);
  (void)handle.release();
}

}  // namespace client
