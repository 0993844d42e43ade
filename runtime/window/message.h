// What a window is opened with and what it answers: a text, a number, an object. A window that is closed
// without an answer answers "", 0 and nothing, which every caller reads as "cancelled".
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

  // The object as what the window expects; null when another or none came.
  template <class T>
  const T* as() const {
    return std::any_cast<T>(&object);
  }
};
