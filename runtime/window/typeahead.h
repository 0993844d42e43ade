// What the user types ahead: into a question that the server hasn't let appear yet, or on while a window
// closes.
//
// Each key counts in the window that he would have seen had he waited. So keys stay here until everything
// that was posted has run and the window in front has the keyboard, and go on one by one: the next question
// may be opened by any of them. A click waits behind them.
#pragma once

class QEvent;
class QKeyEvent;
class QWindow;

// Whether it stays here for now.
bool waits(QWindow& window, QKeyEvent& key, bool is_held);
bool waits(QWindow& window, const QEvent& click);
// As if it had been typed into the window that is coming to the front.
void type_ahead(const QKeyEvent& key);
void went_to_shortcut();    // the key passed on last ran a command: its window never gets it
void pass_on_what_waits();  // the window in front has the keyboard
