// What went wrong, in the user's words, or nothing. It can't be dropped: whoever gets one tells the user or
// hands it on.
//
//   if (const Fault fault = write_file(path, content)) messagebox("Error", fault.text(), icon::StopSign);
#pragma once

#include "runtime/values/value.h"

class [[nodiscard]] Fault {
 public:
  Fault() = default;
  // One whose text was put together with something that is null is still a fault.
  Fault(const Text& reason)
      : reason_(reason.is_null() ? Text("Algo falló, y no se sabe por qué.") : reason) {}
  Fault(const Value& reason) : Fault(Text(reason)) {}
  Fault(const QString& reason) : reason_(reason) {}
  Fault(const char* reason) : reason_(reason) {}
  Fault(const Text& title, const Text& reason) : Fault(reason) { title_ = title; }

  explicit operator bool() const { return !reason_.text().isEmpty(); }  // something went wrong
  const Text& text() const { return reason_; }
  const Text& title() const { return title_; }  // "" where whoever tells it chooses one

 private:
  Text reason_ = "", title_ = "";
};
