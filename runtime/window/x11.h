// Corrects what Qt misunderstands of an X11 desktop, and asks what Qt doesn't tell. Has no effect on other
// desktops.
#pragma once

class QWindow;

void correct_x11();       // call it at the program's start
bool is_mouse_pressed();  // also on a title bar, which belongs to the desktop
// Whether the task bar lists this window separately from the frame, so that the user may have chosen it
// there.
bool is_in_task_bar(const QWindow& window);
bool has_compositor();  // whether the desktop composes the screen from stored pictures of the windows
