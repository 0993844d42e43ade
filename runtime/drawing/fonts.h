// The program's typeface, built in: texts have the same widths on every machine.
#pragma once

#include <QFont>

// Once, after the application object: makes "Tahoma" known, and draws "Arial" with it.
void load_fonts();

// A size in points, drawn at 96 dots per inch.
QFont text_font(int points, bool bold = false);
