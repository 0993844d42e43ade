// Edit masks, which tell what text a field takes and how the stored text is shown.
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
  int capacity() const;                        // how many characters can be stored
  QString shown(const QString& stored) const;  // with the fixed characters: 101 as 1-01
  QString stored(const QString& shown) const;  // 1-01 as 101; unchanged if a character doesn't fit
  bool takes(const QString& stored) const;     // whether the characters so far fit the mask

 private:
  QString mask_;
};
