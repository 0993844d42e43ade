// Thickens the bold letters of the program's font, which have bold widths but the strokes of normal letters.
#pragma once

#include <QByteArray>

// Returns the same TrueType font with thicker strokes and unchanged widths.
QByteArray with_bold_strokes(const QByteArray& font);
