// The window in front: the one that the user turned to last, or the question that he must answer first.
//
// What is shown as modal (response windows, Qt's own dialogs) waits for an answer and stays in front until
// it closes, also when it was an icon meanwhile. Only what has been opened since can be used, such as its
// help. For Qt itself it isn't modal: that would throw away the keys typed for the windows behind.
#pragma once

#include <optional>

#include "runtime/window/events.h"

class QWidget;
class QWindow;

QWidget* front_window();                  // null before the first one
bool is_in_front(const QWindow& window);  // that one, or a menu or list that has dropped down from it
bool front_has_keyboard();                // also when the desktop gives it to nobody
void ask_again_for_keyboard();            // some desktops refuse it to who asked before the last key
void bring_to_front(QWidget& window);
void turn_to_menu(QWidget& frame);  // and back, unless a command leads elsewhere
// Before it is hidden: its opener has the keyboard first, else the desktop would drop keys in between.
void leave_front(QWidget& window);
bool is_of_one_behind(const QObject& part);  // behind a question, which is answered first
QWidget* asking_window();  // the topmost of those that wait for an answer; null when none does
void watch_front();        // from the start of the program

// One of Qt's dialogs, leaving as the program's own windows do.
template <class Dialog>
class Asking : public Dialog {
 public:
  using Dialog::Dialog;

 protected:
  void done(int result) override {
    leave_front(*this);
    opener_goes_on_first_.emplace();
    Dialog::done(result);
  }

 private:
  std::optional<HeldEvents> opener_goes_on_first_;
};
