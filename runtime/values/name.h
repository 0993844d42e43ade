// The name of a column, an object, an argument or an event. Names match without regard to letter case.
#pragma once

#include <QString>

#include "runtime/values/value.h"

class Name {
 public:
  Name(const char* name) : Name(QString::fromUtf8(name)) {}
  Name(const QString& name) : folded_(name.toLower()) {}
  Name(const Value& name) : Name(name.text()) {}

  const QString& folded() const { return folded_; }
  bool is_empty() const { return folded_.isEmpty(); }
  friend bool operator==(const Name& a, const Name& b) { return a.folded_ == b.folded_; }
  friend size_t qHash(const Name& name, size_t seed = 0) { return qHash(name.folded_, seed); }

 private:
  QString folded_;
};
