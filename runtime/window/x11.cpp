// Changes or drops messages of the desktop before Qt gets them.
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

template <class Reply>
std::unique_ptr<Reply, decltype(&std::free)> owned(Reply* reply) {
  return {reply, std::free};
}

xcb_atom_t atom(xcb_connection_t* desktop, std::string_view name) {
  const auto asked = xcb_intern_atom(desktop, false, std::uint16_t(name.size()), name.data());
  const auto answer = owned(xcb_intern_atom_reply(desktop, asked, nullptr));
  return answer ? answer->atom : xcb_atom_t(XCB_ATOM_NONE);
}

class Corrections : public QAbstractNativeEventFilter {
 public:
  explicit Corrections(xcb_connection_t* desktop)
      : request_for_keyboard_(atom(desktop, "_NET_ACTIVE_WINDOW")) {}

  bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override {
    switch (static_cast<xcb_generic_event_t*>(message)->response_type & 0x7f) {
      case XCB_KEY_PRESS:
      case XCB_KEY_RELEASE: readdress(*static_cast<xcb_key_press_event_t*>(message)); return false;
      // Drops Qt's own request for the keyboard: Qt would take it for the desktop's answer, which may come
      // much later.
      case XCB_CLIENT_MESSAGE:
        return static_cast<xcb_client_message_event_t*>(message)->type == request_for_keyboard_;
      // Some desktops take the keyboard while the user holds a title bar. Qt would think that he has left the
      // program.
      case XCB_FOCUS_OUT:
        return static_cast<xcb_focus_out_event_t*>(message)->mode == XCB_NOTIFY_MODE_GRAB &&
               is_mouse_pressed();
      default: return false;
    }
  }

 private:
  // Until the desktop has noticed that a menu is closed, it sends keys to the menu's window, and Qt would
  // drop them. So the window in front gets them.
  static void readdress(xcb_key_press_event_t& key) {
    const bool is_known = std::ranges::any_of(QGuiApplication::allWindows(), [&](const QWindow* window) {
      return window->handle() && window->winId() == key.event;
    });
    if (const QWidget* front = front_window(); front && !is_known) key.event = xcb_window_t(front->winId());
  }

  xcb_atom_t request_for_keyboard_;
};

// Null if the desktop isn't X11.
xcb_connection_t* connection() {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  return x11 ? x11->connection() : nullptr;
}

}  // namespace

bool is_mouse_pressed() {
  xcb_connection_t* desktop = connection();
  if (!desktop) return false;
  const xcb_window_t screen = xcb_setup_roots_iterator(xcb_get_setup(desktop)).data->root;
  const auto pointer = owned(xcb_query_pointer_reply(desktop, xcb_query_pointer(desktop, screen), nullptr));
  return pointer && pointer->mask & XCB_KEY_BUT_MASK_BUTTON_1;
}

bool is_in_task_bar(const QWindow& window) {
  xcb_connection_t* desktop = connection();
  if (!desktop || !window.transientParent()) return window.transientParent();
  const auto asked = xcb_get_property(desktop, false, xcb_window_t(window.winId()),
                                      atom(desktop, "_NET_WM_STATE"), XCB_ATOM_ATOM, 0, 32);
  const auto states = owned(xcb_get_property_reply(desktop, asked, nullptr));
  if (!states) return true;
  const auto* first = static_cast<const xcb_atom_t*>(xcb_get_property_value(states.get()));
  const auto* end = first + xcb_get_property_value_length(states.get()) / int(sizeof(xcb_atom_t));
  return std::find(first, end, atom(desktop, "_NET_WM_STATE_SKIP_TASKBAR")) == end;
}

bool has_compositor() {
  xcb_connection_t* desktop = connection();
  if (!desktop) return false;
  const auto asked = xcb_get_selection_owner(desktop, atom(desktop, "_NET_WM_CM_S0"));
  const auto answer = owned(xcb_get_selection_owner_reply(desktop, asked, nullptr));
  return answer && answer->owner != XCB_NONE;
}

void correct_x11() {
  xcb_connection_t* desktop = connection();
  if (!desktop) return;
  static Corrections corrections(desktop);
  qGuiApp->installNativeEventFilter(&corrections);
}
