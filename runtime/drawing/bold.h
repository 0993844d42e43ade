// The bold face of the installed typeface has the widths of bold letters but the strokes of normal ones.
#pragma once

#include <QByteArray>

// The same TrueType font with thicker strokes; its widths stay.
QByteArray with_bold_strokes(const QByteArray& font);
