// A text, number or object that a window gets when it opens, or returns as its answer. A window that is
// closed without an answer returns "", 0 and no object, which every caller takes for "cancelled".
#pragma once

#include <any>

#include "runtime/values/value.h"

struct Message {
  Text text;
  Number number;
  std::any object;

  Message() = default;
  Message(const Value& value) : text(value), number(value.is_number() ? value : Value(0)) {}
  Message(const char* value) : text(value) {}
  Message(Whole auto value) : Message(Value(value)) {}
  template <class T>
  requires(!std::constructible_from<Value, T> && !std::same_as<std::remove_cvref_t<T>, Message>)
      Message(T&& structure)
      : object(std::forward<T>(structure)) {}

  // Returns the object, or null if there is none or it has another type.
  template <class T>
  const T* as() const {
    return std::any_cast<T>(&object);
  }
};
