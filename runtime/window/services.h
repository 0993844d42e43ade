// What the program asks of the rest of the desktop.
#pragma once

#include <optional>

#include "runtime/values/value.h"

class QWidget;

void copy_to_clipboard(const Text& text);
void open_web_page(const Text& address);  // in the user's browser; nothing happens when he has none
void start_calculator();                  // the same
// The whole part of a number as this system's own settings read it.
std::optional<qint64> number_by_system(const Text& text);
int random_number(int highest);  // from 1

// The printer dialog, beginning with `printer`, or with the default one when it is "": puts the chosen one's
// name there; false when the user cancelled.
bool choose_printer(Text& printer);
void choose_default_printer();  // with which reports begin
// Asks for the printer and prints a window as it looks.
void print_picture(QWidget& window);
