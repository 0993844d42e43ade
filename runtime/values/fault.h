// The result of something that may fail: a message for the user, or nothing. A caller can't ignore it: he
// shows it or returns it.
//
//   if (const Fault fault = write_file(path, content)) messagebox("Error", fault.text(), icon::StopSign);
#pragma once

#include "runtime/values/value.h"

class [[nodiscard]] Fault {
 public:
  Fault() = default;
  // A null reason is still a fault: a message that was composed with a null value is null itself.
  Fault(const Text& reason)
      : reason_(reason.is_null() ? Text("Algo falló, y no se sabe por qué.") : reason) {}
  Fault(const Value& reason) : Fault(Text(reason)) {}
  Fault(const QString& reason) : reason_(reason) {}
  Fault(const char* reason) : reason_(reason) {}
  Fault(const Text& title, const Text& reason) : Fault(reason) { title_ = title; }

  explicit operator bool() const { return !reason_.text().isEmpty(); }  // something went wrong
  const Text& text() const { return reason_; }
  const Text& title() const { return title_; }  // if "", the caller that shows the fault chooses one

 private:
  Text reason_ = "", title_ = "";
};
