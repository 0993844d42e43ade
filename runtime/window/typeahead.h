// What the user types ahead: into a question that the server hasn't let appear yet, or on while a window
// closes.
//
// Each key counts in the window that he would have seen had he waited. So keys stay here until everything
// that was posted has run and the window in front has the keyboard, and go on one by one: the next question
// may be opened by any of them. A click waits behind them.
//
// Some windows he can't foresee, such as a message that asks nothing. What he had typed for the time after
// one is forgotten until he stops and looks: it would close the message unread, and go on into fields that it
// wasn't meant for.
#pragma once

void watch_typing();        // from the start of the program
void pass_on_what_waits();  // the window in front has the keyboard
void forget_what_waits();   // with what he types on without a pause
