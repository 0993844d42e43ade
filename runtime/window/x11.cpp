// Sees what the desktop says before Qt does.
#include "runtime/window/x11.h"

#include <xcb/xcb.h>

#include <QAbstractNativeEventFilter>
#include <QGuiApplication>
#include <QWidget>
#include <QWindow>
#include <algorithm>
#include <cstdlib>
#include <memory>
#include <string_view>

#include "runtime/window/front.h"

namespace {

class Corrections : public QAbstractNativeEventFilter {
 public:
  explicit Corrections(xcb_connection_t* desktop) {
    constexpr std::string_view name = "_NET_ACTIVE_WINDOW";
    const auto asked = xcb_intern_atom(desktop, false, name.size(), name.data());
    const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> answer(
        xcb_intern_atom_reply(desktop, asked, nullptr), std::free);
    if (answer) request_for_keyboard_ = answer->atom;
  }

  bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override {
    switch (static_cast<xcb_generic_event_t*>(message)->response_type & 0x7f) {
      case XCB_KEY_PRESS:
      case XCB_KEY_RELEASE: readdress(*static_cast<xcb_key_press_event_t*>(message)); return false;
      // Qt hears itself ask, and takes it for the keyboard, which a busy desktop gives much later.
      case XCB_CLIENT_MESSAGE:
        return static_cast<xcb_client_message_event_t*>(message)->type == request_for_keyboard_;
      default: return false;
    }
  }

 private:
  // A menu that closes takes its window with it. What is typed before the desktop has noticed still comes to
  // that window, and Qt would drop it.
  static void readdress(xcb_key_press_event_t& key) {
    const bool is_known = std::ranges::any_of(QGuiApplication::allWindows(), [&](const QWindow* window) {
      return window->handle() && window->winId() == key.event;
    });
    if (const QWidget* front = front_window(); front && !is_known) key.event = xcb_window_t(front->winId());
  }

  xcb_atom_t request_for_keyboard_ = XCB_ATOM_NONE;
};

// Null on other desktops.
xcb_connection_t* connection() {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  return x11 ? x11->connection() : nullptr;
}

}  // namespace

bool is_mouse_pressed() {
  xcb_connection_t* desktop = connection();
  if (!desktop) return false;
  const xcb_window_t screen = xcb_setup_roots_iterator(xcb_get_setup(desktop)).data->root;
  const std::unique_ptr<xcb_query_pointer_reply_t, decltype(&std::free)> pointer(
      xcb_query_pointer_reply(desktop, xcb_query_pointer(desktop, screen), nullptr), std::free);
  return pointer && pointer->mask & XCB_KEY_BUT_MASK_BUTTON_1;
}

void correct_x11() {
  xcb_connection_t* desktop = connection();
  if (!desktop) return;
  static Corrections corrections(desktop);
  qGuiApp->installNativeEventFilter(&corrections);
}
