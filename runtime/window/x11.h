// What Qt misunderstands of an X11 desktop.
#pragma once

void correct_x11();  // from the start of the program; does nothing on other desktops
