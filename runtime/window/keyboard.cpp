// The filter that all keys pass, with its steps in order.
#include "runtime/window/keyboard.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWindow>

#include "runtime/window/accents.h"
#include "runtime/window/front.h"
#include "runtime/window/keys.h"
#include "runtime/window/typeahead.h"
#include "runtime/window/unread.h"

namespace {

constexpr quint64 before_repeating = 200;  // milliseconds, before a keyboard repeats what is held

class Keyboard : public QObject {
 public:
  using QObject::QObject;

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override {
    switch (event->type()) {
      case QEvent::ShortcutOverride:
      case QEvent::KeyPress:
      case QEvent::KeyRelease: {
        auto& key = static_cast<QKeyEvent&>(*event);
        if (!receiver->isWindowType()) return does_nothing(*receiver, key) || is_unread(*receiver, key);
        auto& window = static_cast<QWindow&>(*receiver);
        const bool is_held = this->is_held(key);
        return waits(window, key, is_held) || corrects(window, key, is_held) || composes(window, key);
      }
      // Qt looks up a command's key in the window that has the keyboard, which a slow desktop may not have
      // taken away yet.
      case QEvent::Shortcut: went_to_shortcut(); return is_of_one_behind(*receiver);
      case QEvent::MouseButtonPress:
      case QEvent::MouseButtonDblClick:
      case QEvent::MouseButtonRelease:
      case QEvent::MouseMove:
        return receiver->isWindowType() && waits(static_cast<QWindow&>(*receiver), *event);
      case QEvent::ApplicationStateChange: forget_held_keys(); return false;
      default: return false;
    }
  }

 private:
  // A key that is held comes as let go and pressed again within a millisecond. Qt misses that while windows
  // open and close, and takes two quick presses for it that a remote desktop delivers together.
  bool is_held(const QKeyEvent& key) {
    const quint32 code = key.nativeScanCode();
    if (code == 0 || key.type() == QEvent::KeyRelease) {
      if (code != 0) released_ = {code, key.timestamp()};
      return key.isAutoRepeat();
    }
    const bool goes_on = key.isAutoRepeat() || released_ == std::pair(code, key.timestamp());
    if (goes_on && (code != pressed_.first || key.timestamp() - pressed_.second >= before_repeating))
      return true;
    pressed_ = {code, key.timestamp()};
    return false;
  }

  static bool corrects(QWindow& window, QKeyEvent& key, bool is_held) {
    if (is_held == key.isAutoRepeat()) return false;
    QKeyEvent corrected(key.type(), key.key(), key.modifiers(), key.nativeScanCode(), key.nativeVirtualKey(),
                        key.nativeModifiers(), key.text(), is_held);
    corrected.setTimestamp(key.timestamp());
    QCoreApplication::sendEvent(&window, &corrected);
    key.setAccepted(corrected.isAccepted());
    return true;
  }

  std::pair<quint32, quint64> pressed_, released_;  // the last ones, as the keyboard numbers them, and when
};

}  // namespace

void watch_keyboard() {
  QCoreApplication* application = QCoreApplication::instance();
  application->installEventFilter(new Keyboard(application));
}
