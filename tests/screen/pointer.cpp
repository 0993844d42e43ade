// Separate from Qt, because X11's headers define macros with names of Qt.
#include "tests/screen/pointer.h"

#include <X11/extensions/Xfixes.h>

#include <memory>

std::string pointer_name() {
  const std::unique_ptr<Display, decltype(&XCloseDisplay)> screen(XOpenDisplay(nullptr), &XCloseDisplay);
  const std::unique_ptr<XFixesCursorImage, decltype(&XFree)> pointer(XFixesGetCursorImage(screen.get()),
                                                                     &XFree);
  return pointer->name;
}
