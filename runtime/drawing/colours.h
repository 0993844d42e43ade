// Colours as the books store them: red + 256 × green + 65536 × blue, or a code above 16777215 that stands for
// a colour of the desktop.
#pragma once

#include <QColor>

#include "runtime/values/value.h"

namespace colours {

inline constexpr int window_text = 33554432;
inline constexpr int button_face = 67108864;
inline constexpr int transparent = 536870912;
inline constexpr int window_background = 1073741824;

}  // namespace colours

// Returns the colour for a code. The colours of the desktop come from the program's palette. Null and
// `transparent` give a fully transparent colour.
QColor colour_of(qint64 code);
inline QColor colour_of(const Value& code) {
  return code.is_null() ? QColor(Qt::transparent) : colour_of(code.number().whole());
}
