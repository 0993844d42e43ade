// Thickens the strokes of the program's bold font: its letters are as wide as bold letters, but their strokes
// are as thin as those of normal ones.
#pragma once

#include <QByteArray>

// Returns the same TrueType font with thicker strokes and unchanged widths.
QByteArray with_bold_strokes(const QByteArray& font);
