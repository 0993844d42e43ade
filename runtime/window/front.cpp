// Gives the keyboard to the window in front, and stops the mouse for those behind a question.
#include "runtime/window/front.h"

#include <QApplication>
#include <QBasicTimer>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QMenuBar>
#include <QPointer>
#include <QScopedValueRollback>
#include <QToolBar>
#include <QWidget>
#include <QWindow>

#include "runtime/window/keys.h"
#include "runtime/window/questions.h"
#include "runtime/window/typeahead.h"
#include "runtime/window/unattended.h"
#include "runtime/window/used.h"
#include "runtime/window/x11.h"

namespace {

constexpr int patience = 500;  // milliseconds before the desktop is asked again for the keyboard
constexpr int attempts = 6;    // then keys are passed on without it
constexpr int moment =
    100;  // in which a desktop that puts the program aside hides one window after the other
constexpr int reading = 800;  // in which nobody has read what has just come to the front
constexpr int nearby = 20;    // pixels that a hand moves between two clicks at the same place

bool is_popup(const QWindow& window) { return window.type() == Qt::Popup || window.type() == Qt::ToolTip; }
bool is_shown(const QWidget* window) { return window && window->isVisible(); }  // or an icon

bool is_menu_open() {
  const auto* bar = qobject_cast<QMenuBar*>(QApplication::focusWidget());
  return QApplication::activePopupWidget() || (bar && bar->activeAction());
}

// Into the menu bar or a button bar, which serve every window.
bool is_for_command(const QWidget& window, const QEvent& event) {
  if (event.type() == QEvent::KeyPress) return is_menu_open();
  const QWidget* part = window.childAt(static_cast<const QMouseEvent&>(event).position().toPoint());
  while (part && !qobject_cast<const QMenuBar*>(part) && !qobject_cast<const QToolBar*>(part))
    part = part->parentWidget();
  return part;
}

bool is_with_alt(const QEvent& event) {
  return event.type() == QEvent::KeyPress &&
         static_cast<const QKeyEvent&>(event).modifiers() & Qt::AltModifier;
}

// Who comes back from another program goes on in the window that he was using, unless he has chosen another.
// Some desktops give him the frame, or what lies on top.
class ComingBack {
 public:
  void leave() { is_away_ = true; }
  bool goes_on_in(const QWidget* used, const QWidget& given) {
    return std::exchange(is_away_, false) && is_shown(used) && &given != used && !is_mouse_pressed() &&
           !is_offered(*given.windowHandle());
  }

 private:
  bool is_away_ = false;
};

// Who clicks twice, quickly or slowly, hasn't read the next question, which stands in the same place. A
// script reads at once.
class Clicks {
 public:
  bool is_second(const QWindow& window, const QMouseEvent& click, const QWidget* front, bool is_read) {
    const QPoint place = click.globalPosition().toPoint();
    const bool is_there = clicked_at_ && (place - *clicked_at_).manhattanLength() < nearby;
    if (is_there && clicked_ != &window && !is_popup(window) && !is_read) return !unattended().at_window;
    clicked_ = is_popup(window) && front ? front->windowHandle() : &window;  // that a menu has covered
    clicked_at_ = place;
    return false;
  }
  void forget() { clicked_at_.reset(); }

 private:
  QPointer<const QWindow> clicked_;
  std::optional<QPoint> clicked_at_;
};

class Front : public QObject {
 public:
  using QObject::QObject;

  QWidget* window() const;
  QWidget* asking() const { return questions_.topmost(); }
  bool is_in_front(const QWindow& window) const;
  bool has_keyboard() const {
    return !is_shown(front_) || QApplication::activeWindow() == front_ || attempt_ > attempts;
  }
  void ask_again() {
    if (!has_keyboard()) ask_for_keyboard();
  }
  void open(QWidget& window, bool asks = false);
  void turn_to_menu(QWidget& frame);
  void leave(QWidget& window);
  bool is_of_one_behind(const QObject& part) const;

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override;
  void timerEvent(QTimerEvent* event) override;

 private:
  static bool is_used() { return QGuiApplication::applicationState() == Qt::ApplicationActive; }
  bool is_behind(const QWindow& window) const { return !is_popup(window) && questions_.is_behind(window); }
  void wait_for_answer(QWidget& window);
  void call(QWidget& window);
  void use_what_was_read();
  void turn_to(QWidget* window);
  void ask_for_keyboard();
  void put_aside();
  void activated(QWidget& window);
  void pressed(const QWindow& window, const QEvent& event);
  void ask_soon();
  void go_back_behind_command();
  bool stops(QWindow& window, QEvent& event);

  Questions questions_;
  QPointer<QWidget> front_;
  QElapsedTimer in_front_;
  ComingBack coming_back_;
  Clicks clicks_;
  QBasicTimer patience_;
  int attempt_ = 0;
  bool is_for_command_ = false;  // the one in front has only been clicked in its menu or its buttons
  bool is_leaving_ = false;
};

QWidget* Front::window() const {
  if (is_shown(front_)) return front_;
  QWidget* asking = this->asking();
  return asking ? asking : QApplication::activeWindow();
}

bool Front::is_in_front(const QWindow& window) const {
  const QWidget* front = this->window();
  return !front || front->windowHandle() == &window || (window.isVisible() && is_popup(window));
}

void Front::wait_for_answer(QWidget& window) {
  spend_held_keys();
  window.setWindowModality(Qt::NonModal);
  if (QWidget* opener = this->window(); opener && opener->windowHandle()) {
    if (!window.windowHandle()->transientParent())
      window.windowHandle()->setTransientParent(opener->windowHandle());
    QEvent blocked(QEvent::WindowBlocked);  // a mouse button that is down there has done its work
    QCoreApplication::sendEvent(opener->windowHandle(), &blocked);
  }
  open(window, true);
}

void Front::open(QWidget& window, bool asks) {
  use_what_was_read();
  questions_.open(window, last_used_window(), asks);
  call(window);
}

// Who only reads in a window uses it, too; not what a desktop that hides the program shows in passing.
void Front::use_what_was_read() {
  if (is_shown(front_) && !is_for_command_ && in_front_.hasExpired(reading)) use_window(*front_);
}

void Front::turn_to(QWidget* window) {
  use_what_was_read();
  is_for_command_ = false;
  front_ = window;
  in_front_.start();
}

void Front::call(QWidget& window) {
  if (window.windowFlags() & Qt::WindowDoesNotAcceptFocus) return;  // it tells of work, and asks nothing
  turn_to(&window);
  use_window(window);
  attempt_ = 0;
  if (has_keyboard()) return patience_.stop();
  patience_.start(patience, this);
  ask_for_keyboard();
}

// An icon opens for whoever works in the program, not for who has put all of it aside.
void Front::ask_for_keyboard() {
  if (front_->isMinimized() && is_used())
    front_->setWindowState(front_->windowState() & ~Qt::WindowMinimized);
  // The desktop gets all requests, in their order. From a window that belongs to this one Qt would take the
  // keyboard by itself, and the desktop give it back: to a question that was answered as soon as it appeared.
  QWindow* current = QGuiApplication::focusWindow();
  QWindow* owner = current ? current->transientParent() : nullptr;
  if (owner) current->setTransientParent(nullptr);
  front_->activateWindow();
  if (owner) current->setTransientParent(owner);
}

// Some desktops give the keyboard to nobody, or late. Who works in another program keeps it.
void Front::timerEvent(QTimerEvent* event) {
  if (event->timerId() != patience_.timerId()) return;
  if (!front_ || has_keyboard() || ++attempt_ > attempts) {
    patience_.stop();
    pass_on_what_waits();
  } else {
    patience_.start(patience, this);
    if (is_used()) ask_for_keyboard();
  }
}

// The user turns to another program.
void Front::put_aside() {
  coming_back_.leave();
  clicks_.forget();
  turn_to(front_);
  front_ = last_used_window();
}

// The user turns to a window, or the desktop gives one the keyboard.
void Front::activated(QWidget& window) {
  if (coming_back_.goes_on_in(front_, window)) {
    attempt_ = 0;
    return patience_.start(moment, this);  // a short click that has led here may still be on its way
  }
  if (&window != front_) {
    if (is_leaving_) return;
    // He has made an icon of it.
    if (QWidget* next = last_used_window(); is_shown(front_) && front_->isMinimized() && next != &window)
      return call(*next);
    if (is_behind(*window.windowHandle())) {
      front_ = asking();
      attempt_ = 0;
      return patience_.start(moment, this);
    }
    if (patience_.isActive() && is_shown(front_)) return;  // that one's turn is still to come
    turn_to(&window);
  }
  patience_.stop();
  pass_on_what_waits();
}

void Front::leave(QWidget& window) {
  forget_window(window);
  if (QWidget* asked_from = questions_.close(window); is_shown(asked_from)) use_window(*asked_from);
  if (front_ != &window) return;
  front_ = nullptr;
  QWidget* next = last_used_window();
  if (!next) return;
  const bool had_keyboard = QApplication::activeWindow() == &window;
  if (QWidget* list = QApplication::activePopupWidget()) list->close();  // it would hold on to the keyboard
  spend_held_keys();
  call(*next);
  if (!had_keyboard) return;
  next->raise();  // help may lie over it

  const HeldEvents held;
  const QScopedValueRollback leaving(is_leaving_, true);
  QElapsedTimer time;
  for (time.start(); !has_keyboard() && time.elapsed() < 3 * patience;)
    QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
}

bool Front::is_of_one_behind(const QObject& part) const {
  if (!part.isWidgetType()) return part.parent() && is_of_one_behind(*part.parent());
  const QWindow* window = static_cast<const QWidget&>(part).window()->windowHandle();
  return window && is_behind(*window);
}

bool Front::eventFilter(QObject* receiver, QEvent* event) {
  if (receiver->isWindowType()) return stops(static_cast<QWindow&>(*receiver), *event);
  if (event->type() == QEvent::ApplicationStateChange && !is_used()) put_aside();
  if (!receiver->isWidgetType()) return false;
  auto& widget = static_cast<QWidget&>(*receiver);
  if (!widget.isWindow()) return false;
  if (event->type() == QEvent::Hide && is_for_command_) post(*this, [this] { go_back_behind_command(); });
  if (event->type() == QEvent::Show && widget.isModal()) wait_for_answer(widget);
  if (event->type() == QEvent::WindowActivate && widget.windowType() != Qt::Popup) activated(widget);
  return false;
}

// A key or the mouse, in one that may be used.
void Front::pressed(const QWindow& window, const QEvent& event) {
  if (is_popup(window) || window.flags() & Qt::WindowDoesNotAcceptFocus) return;
  QWidget* widget = QWidget::find(window.winId());
  if (!widget) return;
  const bool is_for_command = ::is_for_command(*widget, event) || (is_for_command_ && is_with_alt(event));
  if (!is_for_command) use_window(*widget);
  if (const bool is_another = widget != front_; is_another || is_for_command) {
    turn_to(widget);
    if (is_another) ask_for_keyboard();  // it may be on its way to another one
  }
  is_for_command_ = is_for_command;
}

// Also where the desktop may still be giving the keyboard to the one before.
void Front::ask_soon() {
  attempt_ = 0;
  patience_.start(patience, this);
  ask_for_keyboard();
}

void Front::turn_to_menu(QWidget& frame) {
  turn_to(&frame);
  is_for_command_ = true;
  ask_soon();
}

// Unless it has led to another window, he goes on where he was.
void Front::go_back_behind_command() {
  if (!is_for_command_ || is_menu_open()) return;
  QWidget* used = last_used_window();
  if (!used || used == front_) return void(is_for_command_ = false);
  turn_to(used);
  ask_soon();
}

bool Front::stops(QWindow& window, QEvent& event) {
  switch (event.type()) {
    case QEvent::KeyPress:
      if (!is_behind(window)) pressed(window, event);
      return false;
    case QEvent::KeyRelease:
      if (is_for_command_) post(*this, [this] { go_back_behind_command(); });
      return false;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
      if (clicks_.is_second(window, static_cast<QMouseEvent&>(event), front_, in_front_.hasExpired(reading)))
        return true;
      // Beside a menu it closes that, and is for the window there.
      if (!QRect({}, window.size()).contains(static_cast<QMouseEvent&>(event).position().toPoint()))
        is_for_command_ = false;
      if (!is_leaving_) is_behind(window) ? call(*asking()) : pressed(window, event);
      [[fallthrough]];
    case QEvent::MouseButtonRelease:
      if (is_for_command_) post(*this, [this] { go_back_behind_command(); });
      [[fallthrough]];
    case QEvent::MouseMove:
    case QEvent::Wheel:
    case QEvent::Enter:
    case QEvent::DragEnter:
    case QEvent::DragMove:
    case QEvent::Drop:
    case QEvent::Close:
      if (!is_leaving_ && !is_behind(window)) return false;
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
void ask_again_for_keyboard() { front().ask_again(); }
void bring_to_front(QWidget& window) { front().open(window); }
void turn_to_menu(QWidget& frame) { front().turn_to_menu(frame); }
void leave_front(QWidget& window) { front().leave(window); }
bool is_of_one_behind(const QObject& part) { return front().is_of_one_behind(part); }
QWidget* asking_window() { return front().asking(); }
void watch_front() { QCoreApplication::instance()->installEventFilter(&front()); }
