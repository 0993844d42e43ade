// Shows the user that the program is busy. While a function runs, Qt doesn't draw the program's windows.
//
// - The X server or the desktop keeps the content of every window, so what a question has covered reappears
//   as soon as the question is answered.
// - After a moment the mouse pointer becomes a clock, until the work is done or asks something.
// - If the program still reads rows, writes them into a file or prepares pages after a second, a box shows
//   their number, unless there is a Progress.
// - If nothing has appeared by then, for example while the database calculates totals, a notice says that the
//   program is working.
#pragma once

class QWidget;

// Waits until a window that was just shown has been drawn. Call it before long work, during which the window
// would stay empty.
void wait_until_drawn(QWidget& window);

void watch_waiting();  // call it at the program's start; does nothing on desktops other than X11
