// Edit masks: what a field lets through while one types, and how the stored text looks through it.
#pragma once

#include <QString>

#include "runtime/values/value.h"

// A mask on a text column: `#` takes a digit, `X` any character; every other character is fixed, is shown
// and is never stored. "#-##-###" shows 101001 as 1-01-001.
class TextMask {
 public:
  TextMask() = default;
  explicit TextMask(const QString& mask) : mask_(mask) {}

  bool is_empty() const { return mask_.isEmpty(); }
  const QString& source() const { return mask_; }
  int capacity() const;                          // characters that can be stored
  QString shown(const QString& stored) const;    // ends with the last stored character
  QString stored(const QString& shown) const;    // without the fixed characters
  bool takes(QChar character, int index) const;  // whether it may be the stored text's index-th (from 0)

 private:
  QString mask_;
};
