// Keeps keys typed before their window has appeared: while the program waits for the server, or while another
// window closes.
//
// Each key is for the window that the user would have seen if he had waited. So keys wait in a queue until
// all posted events have run and the window in front has the keyboard. Then they are sent one by one, because
// each may open another window. Clicks wait behind them.
#pragma once

class QEvent;
class QKeyEvent;
class QWindow;

// Return true if the key or click must wait, and queue it. Also return true for a key that has closed a list,
// and drop that key. `is_held`: the user holds the key down.
bool queue_if_early(QWindow& window, QKeyEvent& key, bool is_held);
bool queue_if_early(QWindow& window, const QEvent& click);
// Queues a key for the window that is coming to the front.
void type_ahead(const QKeyEvent& key);
// Call it when a key has run a shortcut, because the queue only notices keys that reach a window.
void note_that_shortcut_ran();
void pass_on_what_waits();  // call it when the window in front gets the keyboard
