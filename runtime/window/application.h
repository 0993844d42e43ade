// Sets up what all windows share: typeface, colours, language, keyboard, and how the program ends when the
// desktop does.
#pragma once

#include <functional>

// Call this once, after the application object has been created and before the first window.
void prepare_application();

// Sets what the program still does if the display goes away while it is running. `finish` can't open windows
// or ask anything. The program then ends with exit code 1. Call this once, from main().
void at_lost_display(std::function<void()> finish);

// Makes signals such as SIGTERM close the frame as a logout does, which asks about unsaved work. Some
// desktops announce a logout only by a signal, and unsaved work would be lost. Call this once, from main().
void close_at_signals();
