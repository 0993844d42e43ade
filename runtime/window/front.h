// The window in front, which gets what the user types.
//
// He types ahead: into a question that the server hasn't let appear yet, or on while a window closes. Each
// key counts in the window that he would have seen had he waited. So keys stay here until everything that was
// posted has run and the window in front has the keyboard, and go on one by one: the next question may be
// opened by any of them.
//
// What is shown as modal (response windows, Qt's own dialogs) waits for an answer and stays in front until
// it closes. For Qt itself it isn't modal: that would throw away the keys typed for the windows behind.
#pragma once

#include <optional>

#include "runtime/window/events.h"

class QWidget;

QWidget* front_window();  // null before the first one
void bring_to_front(QWidget& window);
// Before it is hidden: its opener has the keyboard first, else the desktop would drop keys in between.
void leave_front(QWidget& window);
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
