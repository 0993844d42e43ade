// The filter that all keys pass, with its steps in order.
#include "runtime/window/keyboard.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWindow>
#include <algorithm>

#include "runtime/window/accents.h"
#include "runtime/window/front.h"
#include "runtime/window/keys.h"
#include "runtime/window/typeahead.h"
#include "runtime/window/unread.h"
#include "runtime/window/window.h"

namespace {

constexpr quint64 before_repeating = 200;  // milliseconds: no keyboard repeats a held key earlier

// Opens the frame's menu when the user presses Alt in a pop-up window, either alone or with a letter that the
// pop-up window itself doesn't use.
class MenuKeys {
 public:
  bool takes(const QWindow& window, const QKeyEvent& key) {
    if (key.type() == QEvent::ShortcutOverride) return false;
    const bool is_press = key.type() == QEvent::KeyPress, is_alt = key.key() == Qt::Key_Alt;
    const bool was_alt = std::exchange(is_alt_, is_press && is_alt && key.modifiers() == Qt::AltModifier);
    const bool is_letter =
        is_press && key.modifiers() == Qt::AltModifier && key.key() >= Qt::Key_A && key.key() <= Qt::Key_Z;
    const bool is_alone = was_alt && is_alt && !is_press;
    const auto* beside = qobject_cast<Window*>(QWidget::find(window.winId()));
    if (!(is_letter || is_alone) || !beside || beside->kind() != Window::Kind::Popup || asking_window())
      return false;
    const auto frame = std::ranges::find(Windows::all(), Window::Kind::Main, &Window::kind);
    if (frame == Windows::all().end()) return false;
    turn_to_menu(**frame);
    if (is_alone) type_ahead({QEvent::KeyPress, Qt::Key_Alt, Qt::NoModifier});
    type_ahead(key);
    return true;
  }
  void forget() { is_alt_ = false; }

 private:
  bool is_alt_ = false;  // Alt was pressed last, and is still down
};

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
        if (!receiver->isWindowType()) return must_drop_key(*receiver, key) || is_unread(*receiver, key);
        auto& window = static_cast<QWindow&>(*receiver);
        const bool is_held = this->is_held(key);
        return queue_if_early(window, key, is_held) || corrects(window, key, is_held) ||
               compose_accent(window, key) || menu_keys_.takes(window, key);
      }
      // Qt looks for shortcuts in the window that has the keyboard. On a slow desktop this may still be a
      // window behind a question, whose shortcuts must do nothing.
      case QEvent::Shortcut:
        menu_keys_.forget();  // Alt was pressed for this shortcut, so its release mustn't open a menu
        note_that_shortcut_ran();
        return is_in_blocked_window(*receiver);
      case QEvent::MouseButtonPress: menu_keys_.forget(); [[fallthrough]];
      case QEvent::MouseButtonDblClick:
      case QEvent::MouseButtonRelease:
      case QEvent::MouseMove:
        return receiver->isWindowType() && queue_if_early(static_cast<QWindow&>(*receiver), *event);
      case QEvent::ApplicationStateChange:
        menu_keys_.forget();
        forget_held_keys();
        return false;
      default: return false;
    }
  }

 private:
  // A held key arrives as a release and a press within the same millisecond, again and again. Qt doesn't
  // recognise that while windows open and close. If a remote desktop delivers two quick presses together, Qt
  // takes them for a held key.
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

  MenuKeys menu_keys_;
  std::pair<quint32, quint64> pressed_, released_;  // scan code and time of the last press and release
};

}  // namespace

void watch_keyboard() {
  QCoreApplication* application = QCoreApplication::instance();
  application->installEventFilter(new Keyboard(application));
}
