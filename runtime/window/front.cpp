// Gives the keyboard to the window in front, and stops the mouse for those behind a question.
#include "runtime/window/front.h"

#include <QApplication>
#include <QBasicTimer>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QPointer>
#include <QScopedValueRollback>
#include <QWidget>
#include <QWindow>

#include "runtime/window/keys.h"
#include "runtime/window/typeahead.h"

namespace {

constexpr int patience = 500;  // milliseconds before the desktop is asked again for the keyboard
constexpr int attempts = 6;    // then keys are passed on without it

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
  bool is_in_front(const QWindow& window) const;
  bool has_keyboard() const {
    return !is_shown(front_) || QApplication::activeWindow() == front_ || attempt_ > attempts;
  }
  void call(QWidget& window);
  void leave(QWidget& window);

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override;
  void timerEvent(QTimerEvent* event) override;

 private:
  static bool is_shown(const QWidget* window) { return window && window->isVisible(); }
  bool is_behind(QWindow& window) const;
  void wait_for_answer(QWidget& window);
  void activated(QWidget& window);

  bool is_second_click(QWindow& window, const QEvent& event);
  bool stops(QWindow& window, QEvent& event);

  std::vector<QPointer<QWidget>> waiting_;  // for an answer, the topmost last
  QPointer<QWidget> front_;
  QPointer<QWindow> clicked_, clicked_before_;
  QBasicTimer patience_;
  int attempt_ = 0;
  bool is_leaving_ = false;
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

bool Front::is_in_front(const QWindow& window) const {
  const QWidget* front = this->window();
  return !front || front->windowHandle() == &window || (window.isVisible() && is_popup(window));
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
    pass_on_what_waits();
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
  pass_on_what_waits();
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

bool Front::eventFilter(QObject* receiver, QEvent* event) {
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

}  // namespace

static Front& front() {
  static auto* front = new Front(QCoreApplication::instance());
  return *front;
}

QWidget* front_window() { return front().window(); }
bool is_in_front(const QWindow& window) { return front().is_in_front(window); }
bool front_has_keyboard() { return front().has_keyboard(); }
void bring_to_front(QWidget& window) { front().call(window); }
void leave_front(QWidget& window) { front().leave(window); }
QWidget* asking_window() { return front().asking(); }
void watch_front() { QCoreApplication::instance()->installEventFilter(&front()); }
