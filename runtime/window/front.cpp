// Holds back what is typed until its window has the keyboard, and stops everything else for the windows
// behind a question.
#include "runtime/window/front.h"

#include <QApplication>
#include <QBasicTimer>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QPointer>
#include <QScopedValueRollback>
#include <QWidget>
#include <QWindow>
#include <deque>

#include "runtime/window/keys.h"

// What a key of the keyboard does, shortcuts included; Qt's tests press keys with it.
QT_BEGIN_NAMESPACE
Q_GUI_EXPORT void qt_handleKeyEvent(QWindow* window, QEvent::Type type, int key,
                                    Qt::KeyboardModifiers modifiers, const QString& text, bool is_repeat,
                                    ushort count);
QT_END_NAMESPACE

namespace {

constexpr int patience = 500;  // milliseconds before the desktop is asked again for the keyboard
constexpr int attempts = 6;    // then keys are passed on without it

struct Typed {
  QEvent::Type type;  // InputMethod for what the desktop's own input method writes
  int key = 0;
  Qt::KeyboardModifiers modifiers = {};
  QString text = {};
  bool is_repeat = false;
};

QWidget* widget_of(const QWindow* window) {
  for (QWidget* widget : QApplication::topLevelWidgets())
    if (window && widget->windowHandle() == window) return widget;
  return nullptr;
}

bool is_popup(const QWindow& window) { return window.type() == Qt::Popup || window.type() == Qt::ToolTip; }

class Front : public QObject {
 public:
  using QObject::QObject;

  QWidget* window() const;
  QWidget* asking() const;
  void call(QWidget& window);
  void leave(QWidget& window);

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override;
  void timerEvent(QTimerEvent* event) override;

 private:
  static bool is_shown(const QWidget* window) { return window && window->isVisible(); }
  bool has_keyboard() const {
    return !is_shown(front_) || QApplication::activeWindow() == front_ || attempt_ > attempts;
  }
  bool is_behind(QWindow& window) const;
  void wait_for_answer(QWidget& window);
  void activated(QWidget& window);

  bool is_second_click(QWindow& window, const QEvent& event);
  bool stops(QWindow& window, QEvent& event);
  bool stops_letter(QObject& input, const QInputMethodEvent& event);
  bool is_hidden_repeat(const QKeyEvent& key);
  static void repeat(QObject& receiver, QKeyEvent& key);
  bool stops_key(QObject& receiver, QKeyEvent& key);
  bool may_pass(const QWindow& window);
  void hold(const Typed& typed);
  void pass_on_soon();
  void pass_on();

  std::vector<QPointer<QWidget>> waiting_;  // for an answer, the topmost last
  QPointer<QWidget> front_;
  QPointer<QWindow> clicked_, clicked_before_;
  QBasicTimer patience_;
  int attempt_ = 0;
  bool is_leaving_ = false;

  std::deque<Typed> typed_;
  bool is_passing_on_ = false, passes_on_soon_ = false;
  quint32 released_ = 0;  // the last key, as the keyboard numbers it
  quint64 released_at_ = 0;
};

QWidget* Front::window() const {
  if (is_shown(front_)) return front_;
  QWidget* asking = this->asking();
  return asking ? asking : QApplication::activeWindow();
}

QWidget* Front::asking() const {
  for (auto window = waiting_.rbegin(); window != waiting_.rend(); ++window)
    if (is_shown(*window)) return *window;
  return nullptr;
}

// What a window that waits has opened itself, such as its help, can be used.
bool Front::is_behind(QWindow& window) const {
  const QWidget* asking = this->asking();
  return is_leaving_ || (asking && !is_popup(window) && asking->windowHandle() != &window &&
                         !asking->windowHandle()->isAncestorOf(&window, QWindow::IncludeTransients));
}

void Front::wait_for_answer(QWidget& window) {
  spend_held_keys();
  window.setWindowModality(Qt::NonModal);
  if (QWidget* opener = this->window(); opener && !window.windowHandle()->transientParent())
    window.windowHandle()->setTransientParent(opener->windowHandle());
  QEvent blocked(QEvent::WindowBlocked);  // a mouse button that is down there has done its work
  if (QWidget* opener = this->window(); opener && opener->windowHandle())
    QCoreApplication::sendEvent(opener->windowHandle(), &blocked);
  std::erase(waiting_, nullptr);
  waiting_.emplace_back(&window);
  call(window);
}

void Front::call(QWidget& window) {
  if (window.windowFlags() & Qt::WindowDoesNotAcceptFocus) return;  // it tells of work, and asks nothing
  front_ = &window;
  attempt_ = 0;
  if (has_keyboard()) return patience_.stop();
  patience_.start(patience, this);
  window.activateWindow();
}

// Some desktops give the keyboard to nobody, or late. Who works in another program keeps it.
void Front::timerEvent(QTimerEvent* event) {
  if (event->timerId() != patience_.timerId()) return;
  if (!front_ || has_keyboard() || ++attempt_ > attempts) {
    patience_.stop();
    pass_on_soon();
  } else if (QGuiApplication::applicationState() == Qt::ApplicationActive) {
    front_->activateWindow();
  }
}

// The user turns to a window, or the desktop gives one the keyboard.
void Front::activated(QWidget& window) {
  if (&window != front_) {
    if (is_leaving_) return;
    if (is_behind(*window.windowHandle())) return call(*asking());
    if (patience_.isActive() && is_shown(front_)) return;  // that one's turn is still to come
    front_ = &window;
  }
  patience_.stop();
  pass_on_soon();
}

void Front::leave(QWidget& window) {
  std::erase(waiting_, &window);
  if (front_ != &window) return;
  QWidget* opener = window.windowHandle() ? widget_of(window.windowHandle()->transientParent()) : nullptr;
  if (!is_shown(opener)) opener = asking();
  if (!opener) return;
  const bool had_keyboard = QApplication::activeWindow() == &window;
  spend_held_keys();
  call(*opener);
  if (!had_keyboard) return;

  const HeldEvents held;
  const QScopedValueRollback leaving(is_leaving_, true);
  QElapsedTimer time;
  for (time.start(); !has_keyboard() && time.elapsed() < patience;)
    QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
}

// ---- what is typed

bool Front::may_pass(const QWindow& window) {
  if (is_passing_on_) return true;
  const QWidget* front = this->window();
  const bool is_in_front =
      !front || front->windowHandle() == &window || (window.isVisible() && is_popup(window));
  return is_in_front && has_keyboard() && typed_.empty() && events::are_done();
}

void Front::hold(const Typed& typed) {
  typed_.push_back(typed);
  pass_on_soon();
}

void Front::pass_on_soon() {
  if (typed_.empty() || std::exchange(passes_on_soon_, true)) return;
  post(*this, [this] {
    passes_on_soon_ = false;
    pass_on();
  });
}

void Front::pass_on() {
  if (!events::are_done()) return pass_on_soon();
  QWidget* window = this->window();
  if (typed_.empty() || !window || !has_keyboard()) return;
  const Typed next = std::move(typed_.front());
  typed_.pop_front();
  pass_on_soon();  // the others, maybe to what this one opens
  is_passing_on_ = true;
  if (next.type == QEvent::InputMethod) {
    QInputMethodEvent letter;
    letter.setCommitString(next.text);
    if (QObject* input = QGuiApplication::focusObject()) QCoreApplication::sendEvent(input, &letter);
  } else {
    qt_handleKeyEvent(window->windowHandle(), next.type, next.key, next.modifiers, next.text, next.is_repeat,
                      1);
  }
  is_passing_on_ = false;
}

// ---- what arrives

// While windows open and close, Qt takes a repeat for a key that was let go and pressed again. No finger does
// that within the same millisecond.
bool Front::is_hidden_repeat(const QKeyEvent& key) {
  if (key.nativeScanCode() == 0 || key.isAutoRepeat()) return false;
  if (key.type() != QEvent::KeyRelease)
    return key.nativeScanCode() == released_ && key.timestamp() == released_at_;
  released_ = key.nativeScanCode();
  released_at_ = key.timestamp();
  return false;
}

void Front::repeat(QObject& receiver, QKeyEvent& key) {
  QKeyEvent repeated(key.type(), key.key(), key.modifiers(), key.nativeScanCode(), key.nativeVirtualKey(),
                     key.nativeModifiers(), key.text(), true);
  repeated.setTimestamp(key.timestamp());
  QCoreApplication::sendEvent(&receiver, &repeated);
  key.setAccepted(repeated.isAccepted());
}

bool Front::stops_key(QObject& receiver, QKeyEvent& key) {
  const bool is_repeat = is_hidden_repeat(key), is_shortcut = key.type() == QEvent::ShortcutOverride;
  if (receiver.isWindowType() && key.spontaneous()) {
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

bool Front::eventFilter(QObject* receiver, QEvent* event) {
  switch (event->type()) {
    case QEvent::ShortcutOverride:
    case QEvent::KeyPress:
    case QEvent::KeyRelease: return stops_key(*receiver, static_cast<QKeyEvent&>(*event));
    case QEvent::InputMethod: return stops_letter(*receiver, static_cast<QInputMethodEvent&>(*event));
    case QEvent::Shortcut: is_passing_on_ = false; return false;
    default: break;
  }
  if (receiver->isWindowType()) return stops(static_cast<QWindow&>(*receiver), *event);
  if (!receiver->isWidgetType()) return false;
  auto& widget = static_cast<QWidget&>(*receiver);
  if (!widget.isWindow()) return false;
  if (event->type() == QEvent::Show && widget.isModal()) wait_for_answer(widget);
  if (event->type() == QEvent::Hide) std::erase(waiting_, &widget);
  if (event->type() == QEvent::WindowActivate) activated(widget);
  return false;
}

// Who double-clicks an answer hasn't read the next question, which stands in the same place.
bool Front::is_second_click(QWindow& window, const QEvent& event) {
  if (event.type() == QEvent::MouseButtonPress) clicked_before_ = std::exchange(clicked_, &window);
  return event.type() == QEvent::MouseButtonDblClick && !is_popup(window) && clicked_before_ != &window;
}

bool Front::stops(QWindow& window, QEvent& event) {
  if (is_second_click(window, event)) return true;
  switch (event.type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
      if (is_behind(window) && !is_leaving_) call(*asking());
      [[fallthrough]];
    case QEvent::MouseButtonRelease:
    case QEvent::MouseMove:
    case QEvent::Wheel:
    case QEvent::Enter:
    case QEvent::DragEnter:
    case QEvent::DragMove:
    case QEvent::Drop:
    case QEvent::Close:
      if (!is_behind(window)) return false;
      event.ignore();
      return true;
    default: return false;
  }
}

// What an input method of the desktop's own writes comes by itself, past the shortcuts.
bool Front::stops_letter(QObject& input, const QInputMethodEvent& event) {
  if (event.commitString().isEmpty() || &input != QGuiApplication::focusObject()) return false;
  auto* widget = qobject_cast<QWidget*>(&input);
  const bool passes =
      !widget || !widget->window()->windowHandle() || may_pass(*widget->window()->windowHandle());
  is_passing_on_ = false;
  if (!passes) hold({.type = QEvent::InputMethod, .text = event.commitString()});
  return !passes;
}

}  // namespace

static Front& front() {
  static auto* front = new Front(QCoreApplication::instance());
  return *front;
}

QWidget* front_window() { return front().window(); }
void bring_to_front(QWidget& window) { front().call(window); }
void leave_front(QWidget& window) { front().leave(window); }
QWidget* asking_window() { return front().asking(); }
void watch_front() { QCoreApplication::instance()->installEventFilter(&front()); }
