// Functions that answer in place of the user, for tests and unattended runs:
//
//   unattended().at_window = [](Window& window) { press(window, "cb_ok"); return true; };
//
// If a function isn't set, the user answers that kind of question.
#pragma once

#include <functional>

#include "runtime/values/value.h"

class QMenu;
class Window;

struct Unattended {
  // Called again and again while a response window is open, each time after all posted events have run. If it
  // returns false, the window is destroyed without on_closequery(), and its answer is empty.
  std::function<bool(Window& window)> at_window;
  // Called instead of showing an open or save dialog. Returns the chosen path, or "" to cancel.
  std::function<Text(const Text& title, const Text& proposed)> at_file_dialog;
  // Called instead of showing a pop-up menu. Chooses an item by triggering its action.
  std::function<void(QMenu& menu)> at_menu;
  // Called instead of showing the printer dialog. Returns false to cancel.
  std::function<bool()> at_printer_dialog;
  // Called instead of starting another program. `what` is a web address or the calculator's name.
  std::function<void(const Text& what)> at_other_program;
};

Unattended& unattended();
