// Words in the middle of a window whose program is too busy to draw: the screen itself draws them, and gives
// what is clicked there to the window.
#pragma once

#include <xcb/xcb.h>

class Notice {
 public:
  explicit Notice(xcb_connection_t* desktop) : desktop_(desktop) {}

  void show(xcb_window_t window, const char* words);  // from any thread
  void hide();
  bool is_shown() const { return shown_ != 0; }

 private:
  xcb_connection_t* const desktop_;
  xcb_window_t shown_ = 0;
};
