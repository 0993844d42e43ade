// What the whole program shares on the screen: typeface, colours, language, and the keys that are held down.
#pragma once

#include <functional>

// Once, after the application object and before the first window.
void prepare_application();

// What must still be done when the display goes away under the running program, with no window and no
// question any more. The program then ends with 1. Once, from main().
void at_lost_display(std::function<void()> finish);

// From now on the signals that would end the program close the frame as a logout does: some desktops tell it
// in no other way, and what was typed would be lost. Once, from main().
void close_at_signals();
