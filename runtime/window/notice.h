// A short text in the middle of a window that the program is too busy to draw. The X server draws the text,
// and passes clicks on it to the window.
#pragma once

#include <xcb/xcb.h>

class Notice {
 public:
  explicit Notice(xcb_connection_t* desktop) : desktop_(desktop) {}

  // Any thread may call these functions, but only one at a time.
  void show(xcb_window_t window, const char* words);
  void hide();
  bool is_shown() const { return shown_ != 0; }

 private:
  xcb_connection_t* const desktop_;
  xcb_window_t shown_ = 0;
};
