// A script in the user's place, for tests and unattended runs. Whatever would wait for him asks the script
// instead:
//
//   unattended().at_window = [](Window& window) { press(window, "cb_ok"); return true; };
//
// A function that isn't set leaves that kind of question to the user.
#pragma once

#include <functional>

#include "runtime/values/value.h"

class QMenu;
class Window;

struct Unattended {
  // A response window waits for the user, everything posted has run. Called again while it stays open; false
  // gives up: the window is torn down without being asked and answers nothing.
  std::function<bool(Window& window)> at_window;
  // An open or save dialog; gives the chosen path, "" cancels.
  std::function<Text(const Text& title, const Text& proposed)> at_file_dialog;
  // A pop-up menu; chooses by triggering one of its actions, or nothing.
  std::function<void(QMenu& menu)> at_menu;
  // The printer dialog; false cancels.
  std::function<bool()> at_printer_dialog;
  // Something would leave the program: a web address, the calculator.
  std::function<void(const Text& what)> at_other_program;
};

Unattended& unattended();
