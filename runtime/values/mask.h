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
  QString shown(const QString& stored) const;  // adds the mask's fixed characters: 101 becomes 1-01
  // Removes the mask's fixed characters: 1-01 becomes 101. Returns `shown` itself if the rest doesn't fit the
  // mask.
  QString stored(const QString& shown) const;
  bool takes(const QString& stored) const;  // whether the characters so far fit the mask

 private:
  QString mask_;
};
