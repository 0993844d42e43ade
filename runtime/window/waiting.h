// What the user sees while the program works and draws nothing.
//
// The screen itself keeps what lies below a question, and shows it again as soon as the question is answered.
// When a work takes longer than a moment, whatever it is, the pointer tells him so until it is done or asks
// something. When it still reads rows after a second, writes them into a file or prints pages, a box says how
// many there are, unless a Progress tells more. When nothing has told anything by then, as while the database
// adds up, a few words say that the program works.
#pragma once

class QWidget;

// Draws a window that was shown just now, before a work begins that would leave a hole in its place.
void let_appear(QWidget& window);

void watch_waiting();  // from the start of the program; does nothing on other desktops than X11
