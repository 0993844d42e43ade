// Gives the keyboard to the window in front, and keeps the mouse from windows behind a question.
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
constexpr int attempts = 6;    // after so many requests, waiting keys are sent without the desktop's answer
constexpr int moment = 100;    // milliseconds that a desktop needs to minimise all windows of the program
constexpr int reading = 800;   // milliseconds in which nobody can read a window that has come to the front
constexpr int nearby = 20;     // pixels: two clicks this close are at the same place

bool is_popup(const QWindow& window) { return window.type() == Qt::Popup || window.type() == Qt::ToolTip; }
bool is_shown(const QWidget* window) { return window && window->isVisible(); }  // also if minimised

bool is_menu_open() {
  const auto* bar = qobject_cast<QMenuBar*>(QApplication::focusWidget());
  return QApplication::activePopupWidget() || (bar && bar->activeAction());
}

// Whether a key or click is for the menu bar or a button bar, which serve every window.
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

// When the user comes back from another program, he goes on in the window that he used last, unless he has
// chosen another one. Some desktops activate the frame or the topmost window instead.
class ComingBack {
 public:
  void leave() { is_away_ = true; }
  bool goes_on_in(const QWidget* used, const QWidget& given) {
    return std::exchange(is_away_, false) && is_shown(used) && &given != used && !is_mouse_pressed() &&
           !is_in_task_bar(*given.windowHandle());
  }

 private:
  bool is_away_ = false;
};

// Recognises a second click in the same place, quick or slow, if a question has just appeared there. The user
// hasn't read it, so the click mustn't answer it. Scripts in unattended runs may click at once.
class Clicks {
 public:
  bool is_second(const QWindow& window, const QMouseEvent& click, const QWidget* front, bool is_read) {
    const QPoint place = click.globalPosition().toPoint();
    const bool is_there = clicked_at_ && (place - *clicked_at_).manhattanLength() < nearby;
    if (is_there && clicked_ != &window && !is_popup(window) && !is_read) return !unattended().at_window;
    // A click in a menu counts as a click in the window below the menu.
    clicked_ = is_popup(window) && front ? front->windowHandle() : &window;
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
  bool is_in_blocked_window(const QObject& part) const;

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override;
  void timerEvent(QTimerEvent* event) override;

 private:
  static bool is_used() { return QGuiApplication::applicationState() == Qt::ApplicationActive; }
  bool is_blocked(const QWindow& window) const { return !is_popup(window) && questions_.is_blocked(window); }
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
  bool is_for_command_ = false;  // the user came to the front window only for its menu or button bar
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
  ignore_held_keys();
  window.setWindowModality(Qt::NonModal);
  if (QWidget* opener = this->window(); opener && opener->windowHandle()) {
    if (!window.windowHandle()->transientParent())
      window.windowHandle()->setTransientParent(opener->windowHandle());
    // Makes Qt forget a mouse button that is still down in the window behind the question.
    QEvent blocked(QEvent::WindowBlocked);
    QCoreApplication::sendEvent(opener->windowHandle(), &blocked);
  }
  open(window, true);
}

void Front::open(QWidget& window, bool asks) {
  use_what_was_read();
  questions_.open(window, last_used_window(), asks);
  call(window);
}

// A window also counts as used if the user only reads it. But then it must have been in front for a while:
// windows appear briefly while the desktop minimises the program.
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
  if (window.windowFlags() & Qt::WindowDoesNotAcceptFocus) return;  // a progress window asks nothing
  turn_to(&window);
  use_window(window);
  attempt_ = 0;
  if (has_keyboard()) return patience_.stop();
  patience_.start(patience, this);
  ask_for_keyboard();
}

// Restores a minimised window, unless the user has minimised the whole program.
void Front::ask_for_keyboard() {
  if (front_->isMinimized() && is_used())
    front_->setWindowState(front_->windowState() & ~Qt::WindowMinimized);
  // If an answered question still has the keyboard, Qt would give the keyboard to the question's owner
  // without asking the desktop. The desktop might then answer an older request, and give the keyboard back.
  // While the question has no owner, Qt asks the desktop.
  QWindow* current = QGuiApplication::focusWindow();
  QWindow* owner = current ? current->transientParent() : nullptr;
  if (owner) current->setTransientParent(nullptr);
  front_->activateWindow();
  if (owner) current->setTransientParent(owner);
}

// Asks for the keyboard again, because some desktops give it late or to nobody. If the user is working with
// another program, that program keeps the keyboard.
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

// Called when the user turns to another program.
void Front::put_aside() {
  coming_back_.leave();
  clicks_.forget();
  turn_to(front_);
  front_ = last_used_window();
}

// Called when the user turns to a window, or the desktop gives it the keyboard.
void Front::activated(QWidget& window) {
  if (coming_back_.goes_on_in(front_, window)) {
    attempt_ = 0;
    // The desktop has activated `window`, but the user was last in the front window, which takes the keyboard
    // back after a moment. If he has clicked `window` himself, the click arrives within this moment, and he
    // stays there.
    return patience_.start(moment, this);
  }
  if (&window != front_) {
    if (is_leaving_) return;
    // If the user has minimised the front window, he goes on in the window that he used before, not in the
    // one that the desktop has chosen.
    if (QWidget* next = last_used_window(); is_shown(front_) && front_->isMinimized() && next != &window)
      return call(*next);
    if (is_blocked(*window.windowHandle())) {
      front_ = asking();
      attempt_ = 0;
      return patience_.start(moment, this);
    }
    if (patience_.isActive() && is_shown(front_)) return;  // the front window still waits for the keyboard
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
  // An open list would keep the keyboard.
  if (QWidget* list = QApplication::activePopupWidget()) list->close();
  ignore_held_keys();
  call(*next);
  if (!had_keyboard) return;
  next->raise();  // a help window may cover `next`

  const HeldEvents held;
  const QScopedValueRollback leaving(is_leaving_, true);
  QElapsedTimer time;
  for (time.start(); !has_keyboard() && time.elapsed() < 3 * patience;)
    QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
}

bool Front::is_in_blocked_window(const QObject& part) const {
  if (!part.isWidgetType()) return part.parent() && is_in_blocked_window(*part.parent());
  const QWindow* window = static_cast<const QWidget&>(part).window()->windowHandle();
  return window && is_blocked(*window);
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

// A key or mouse button was pressed in a window that can be used.
void Front::pressed(const QWindow& window, const QEvent& event) {
  if (is_popup(window) || window.flags() & Qt::WindowDoesNotAcceptFocus) return;
  QWidget* widget = QWidget::find(window.winId());
  if (!widget) return;
  const bool is_for_command = ::is_for_command(*widget, event) || (is_for_command_ && is_with_alt(event));
  if (!is_for_command) use_window(*widget);
  if (const bool is_another = widget != front_; is_another || is_for_command) {
    turn_to(widget);
    if (is_another) ask_for_keyboard();  // the desktop may be giving the keyboard to another window
  }
  is_for_command_ = is_for_command;
}

// Asks for the keyboard now, and again later, because the desktop may still be giving it to the former
// window.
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

// After a command from the menu bar or a button bar, returns to the window that the user used before, unless
// the command has opened another one.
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
      if (!is_blocked(window)) pressed(window, event);
      return false;
    case QEvent::KeyRelease:
      if (is_for_command_) post(*this, [this] { go_back_behind_command(); });
      return false;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
      if (clicks_.is_second(window, static_cast<QMouseEvent&>(event), front_, in_front_.hasExpired(reading)))
        return true;
      // A click beside an open menu closes the menu, and is meant for the window under the mouse.
      if (!QRect({}, window.size()).contains(static_cast<QMouseEvent&>(event).position().toPoint()))
        is_for_command_ = false;
      if (!is_leaving_) is_blocked(window) ? call(*asking()) : pressed(window, event);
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
      if (!is_leaving_ && !is_blocked(window)) return false;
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
bool is_in_blocked_window(const QObject& part) { return front().is_in_blocked_window(part); }
QWidget* asking_window() { return front().asking(); }
void watch_front() { QCoreApplication::instance()->installEventFilter(&front()); }
