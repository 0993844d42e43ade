// Uses the desktop's clipboard, browser, calculator and printers.
#pragma once

#include <optional>

#include "runtime/values/value.h"

class QWidget;

void copy_to_clipboard(const Text& text);
void open_web_page(const Text& address);  // in the user's browser; does nothing if he has none
void start_calculator();                  // tells the user if none is installed
// Parses a number in the format of the system's locale, and returns its whole part.
std::optional<qint64> number_by_system(const Text& text);
int random_number(int highest);  // from 1 to `highest`

// Lets the user choose a printer. The dialog proposes `printer`, or the default printer if `printer` is "".
// Then `printer` becomes the chosen one. Returns false if the user cancels, or after telling him that there
// is no printer.
bool choose_printer(Text& printer);
// Lets the user choose his default printer. From then on the program prints there, unless he chooses another
// printer for a single report.
void choose_default_printer();
// Asks the user for a printer, and prints a picture of the window.
void print_picture(QWidget& window);
