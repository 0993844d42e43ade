// The program's font. It is built in, so that texts have the same widths on every computer.
#pragma once

#include <QFont>

// Makes "Tahoma" available, and replaces "Arial" by it. Call it once, after creating QApplication.
void load_fonts();

// Returns the font for a size in points, at 96 dots per inch.
QFont text_font(int points, bool bold = false);
