// The queue of the keys that wait for their window.
#include "runtime/window/typeahead.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QDeadlineTimer>
#include <QKeyEvent>
#include <QPointer>
#include <QWidget>
#include <QWindow>
#include <deque>
#include <memory>

#include "runtime/window/events.h"
#include "runtime/window/front.h"

// What a key of the keyboard does, shortcuts included; Qt's tests press keys with it.
QT_BEGIN_NAMESPACE
Q_GUI_EXPORT void qt_handleKeyEvent(QWindow* window, QEvent::Type type, int key,
                                    Qt::KeyboardModifiers modifiers, const QString& text, bool is_repeat,
                                    ushort count);
QT_END_NAMESPACE

namespace {

constexpr int pause = 400;  // milliseconds, in which somebody stops typing and looks

struct Typed {
  QEvent::Type type;
  int key = 0;
  Qt::KeyboardModifiers modifiers = {};
  QString text = {};
  bool is_repeat = false;
  std::shared_ptr<QEvent> click = nullptr;  // of the mouse, and where
  QPointer<QWindow> clicked = nullptr;
};

class TypeAhead : public QObject {
 public:
  using QObject::QObject;
  void pass_on_soon();
  void forget();

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override;

 private:
  bool may_pass(const QWindow& window) const;
  void hold(const Typed& typed);
  void pass_on();

  bool stops_click(QObject& receiver, const QEvent& event);
  bool stops_key(QObject& receiver, QKeyEvent& key);
  bool is_forgotten(const QKeyEvent& key);
  bool closes_list(const QKeyEvent& key);
  bool is_hidden_repeat(const QKeyEvent& key);
  static void repeat(QObject& receiver, QKeyEvent& key);

  std::deque<Typed> typed_;
  bool is_passing_on_ = false, passes_on_soon_ = false;
  bool is_for_list_ = false;  // the last key, typed into an open list or menu
  quint32 released_ = 0;      // the last key, as the keyboard numbers it
  quint64 released_at_ = 0;
  QPointer<QWidget> unread_;    // a message in which keys are forgotten
  QDeadlineTimer until_pause_;  // since it came, or the last of them
  bool is_in_text_ = false;     // that one was a letter: the Enter behind the text is still to come
};

bool TypeAhead::may_pass(const QWindow& window) const {
  return is_passing_on_ ||
         (is_in_front(window) && front_has_keyboard() && typed_.empty() && events::are_done());
}

void TypeAhead::hold(const Typed& typed) {
  typed_.push_back(typed);
  pass_on_soon();
}

void TypeAhead::pass_on_soon() {
  if (typed_.empty() || std::exchange(passes_on_soon_, true)) return;
  post(*this, [this] {
    passes_on_soon_ = false;
    pass_on();
  });
}

void TypeAhead::pass_on() {
  if (!events::are_done()) return pass_on_soon();
  QWidget* window = front_window();
  if (typed_.empty() || !window || !front_has_keyboard()) return;
  // It lies on another desktop: nobody answers what he doesn't see.
  if (QApplication::activeWindow() != window && !window->windowHandle()->isExposed()) return typed_.clear();
  const Typed next = std::move(typed_.front());
  typed_.pop_front();
  pass_on_soon();  // the others, maybe to what this one opens
  is_passing_on_ = true;
  if (next.click) {
    if (next.clicked && next.clicked->isVisible())
      QCoreApplication::sendEvent(next.clicked, next.click.get());
  } else {
    qt_handleKeyEvent(window->windowHandle(), next.type, next.key, next.modifiers, next.text, next.is_repeat,
                      1);
  }
  is_passing_on_ = false;
}

void TypeAhead::forget() {
  typed_.clear();
  unread_ = front_window();
  until_pause_.setRemainingTime(pause);
  is_in_text_ = false;
  // Qt may have put keys aside, and would look for them again at the next one only.
  QAbstractEventDispatcher::instance()->wakeUp();
  QCoreApplication::processEvents();  // which may open other windows
}

bool TypeAhead::is_forgotten(const QKeyEvent& key) {
  if (!unread_ || unread_ != front_window() || key.type() == QEvent::KeyRelease) return false;
  const bool ends_text = is_in_text_ && (key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter);
  if (until_pause_.hasExpired() && !ends_text) {
    unread_ = nullptr;
    return false;
  }
  until_pause_.setRemainingTime(pause);
  if (key.type() == QEvent::KeyPress && !key.text().isEmpty()) is_in_text_ = key.text()[0].isPrint();
  return true;
}

// ---- what arrives

bool TypeAhead::eventFilter(QObject* receiver, QEvent* event) {
  switch (event->type()) {
    case QEvent::ShortcutOverride:
    case QEvent::KeyPress:
    case QEvent::KeyRelease: return stops_key(*receiver, static_cast<QKeyEvent&>(*event));
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseMove: return stops_click(*receiver, *event);
    case QEvent::Shortcut: is_passing_on_ = false; return false;
    default: return false;
  }
}

bool TypeAhead::stops_key(QObject& receiver, QKeyEvent& key) {
  const bool is_repeat = is_hidden_repeat(key), is_shortcut = key.type() == QEvent::ShortcutOverride;
  if (receiver.isWindowType() && key.spontaneous()) {
    if (is_forgotten(key)) {
      key.accept();
      return true;
    }
    if (closes_list(key)) return true;
    const bool passes = may_pass(static_cast<QWindow&>(receiver));
    if (!is_shortcut) is_passing_on_ = false;
    if (!passes && is_shortcut) key.accept();  // else it would overtake the keys before it
    const Qt::KeyboardModifiers modifiers = key.QInputEvent::modifiers();  // not turned round for Alt itself
    if (!passes && !is_shortcut)
      hold({key.type(), key.key(), modifiers, key.text(), key.isAutoRepeat() || is_repeat});
    if (!passes) return true;
  }
  if (is_repeat) repeat(receiver, key);
  return is_repeat;
}

// Qt's lists close at Enter and Esc when these are still looked up among the shortcuts. The key itself comes
// behind, and would press a button of the window.
bool TypeAhead::closes_list(const QKeyEvent& key) {
  const bool is_open = QApplication::activePopupWidget();
  if (key.type() == QEvent::ShortcutOverride) is_for_list_ = is_open;
  return key.type() == QEvent::KeyPress && is_for_list_ && !is_open;
}

// While windows open and close, Qt takes a repeat for a key that was let go and pressed again. No finger does
// that within the same millisecond.
bool TypeAhead::is_hidden_repeat(const QKeyEvent& key) {
  if (key.nativeScanCode() == 0 || key.isAutoRepeat()) return false;
  if (key.type() != QEvent::KeyRelease)
    return key.nativeScanCode() == released_ && key.timestamp() == released_at_;
  released_ = key.nativeScanCode();
  released_at_ = key.timestamp();
  return false;
}

void TypeAhead::repeat(QObject& receiver, QKeyEvent& key) {
  QKeyEvent repeated(key.type(), key.key(), key.modifiers(), key.nativeScanCode(), key.nativeVirtualKey(),
                     key.nativeModifiers(), key.text(), true);
  repeated.setTimestamp(key.timestamp());
  QCoreApplication::sendEvent(&receiver, &repeated);
  key.setAccepted(repeated.isAccepted());
}

// It doesn't overtake the keys that were typed before it.
bool TypeAhead::stops_click(QObject& receiver, const QEvent& event) {
  if (!receiver.isWindowType() || std::exchange(is_passing_on_, false) || typed_.empty()) return false;
  if (event.type() == QEvent::MouseMove && QGuiApplication::mouseButtons() == Qt::NoButton) return false;
  hold({.type = event.type(),
        .click = std::shared_ptr<QEvent>(event.clone()),
        .clicked = static_cast<QWindow*>(&receiver)});
  return true;
}

TypeAhead& typeahead() {
  static auto* typeahead = new TypeAhead(QCoreApplication::instance());
  return *typeahead;
}

}  // namespace

void watch_typing() { QCoreApplication::instance()->installEventFilter(&typeahead()); }
void pass_on_what_waits() { typeahead().pass_on_soon(); }
void forget_what_waits() { typeahead().forget(); }
