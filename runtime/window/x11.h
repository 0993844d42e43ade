// What Qt misunderstands of an X11 desktop, or doesn't tell. On other desktops nothing of it does anything.
#pragma once

class QWindow;

void correct_x11();                      // from the start of the program
bool is_mouse_pressed();                 // also on a title bar, which is the desktop's
bool is_offered(const QWindow& window);  // by the desktop, apart from the frame: its user may have chosen it
bool desktop_keeps_windows();            // as they are drawn, and puts the screen together from them
