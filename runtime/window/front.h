// Manages the window in front: the one that the user turned to last, or a question that he must answer first.
//
// A modal window (a response window or one of Qt's dialogs) stays in front until it closes, even if it has
// been minimised. Until then the user can only use windows opened after it, such as its help. For Qt these
// windows aren't modal, because Qt would drop the keys that are typed for the windows behind.
#pragma once

#include <optional>

#include "runtime/window/events.h"

class QWidget;
class QWindow;

QWidget* front_window();                  // null before the first window opens
bool is_in_front(const QWindow& window);  // also true for an open menu or drop-down list
// Also true after several unanswered requests for the keyboard: otherwise typed keys would wait for ever.
bool front_has_keyboard();
// Call this after each key that waits for its window: some desktops don't give the keyboard to a window that
// asked for it before the last key was pressed.
void ask_again_for_keyboard();
void bring_to_front(QWidget& window);
// Brings the frame to the front for its menu. After the command the user returns to the former window, unless
// the command has opened another one.
void turn_to_menu(QWidget& frame);
// Gives the keyboard to the window used before. Call this before hiding `window`: otherwise the desktop would
// drop the keys typed until that window has the keyboard.
void leave_front(QWidget& window);
// Whether the window of `part` can't be used until a question is answered.
bool is_in_blocked_window(const QObject& part);
QWidget* asking_window();  // the topmost window that waits for an answer, or null
void watch_front();        // call it once when the program starts

// A Qt dialog. When it closes, the function that opened it goes on before posted events run, as with the
// program's own windows.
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
