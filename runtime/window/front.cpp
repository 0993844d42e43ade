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
#include <algorithm>
#include <vector>

#include "runtime/window/keys.h"
#include "runtime/window/typeahead.h"
#include "runtime/window/unattended.h"
#include "runtime/window/x11.h"

namespace {

constexpr int patience = 500;  // milliseconds before the desktop is asked again for the keyboard
constexpr int attempts = 6;    // then keys are passed on without it
constexpr int moment =
    100;  // in which a desktop that puts the program aside hides one window after the other
constexpr int reading = 800;  // in which nobody has read what has just come to the front
constexpr int nearby = 20;    // pixels that a hand moves between two clicks at the same place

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
  void ask_again() {
    if (!has_keyboard()) ask_for_keyboard();
  }
  void open(QWidget& window, bool asks = false);
  void use(QWidget& window);
  const std::vector<QPointer<QWidget>>& used() const { return used_; }
  void leave(QWidget& window);
  bool is_of_one_behind(const QObject& part) const;

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override;
  void timerEvent(QTimerEvent* event) override;

 private:
  struct Opened {
    QPointer<QWidget> window, opener;
    bool asks;  // and waits for an answer
  };

  static bool is_shown(const QWidget* window) { return window && window->isVisible(); }  // or an icon
  static bool is_used() { return QGuiApplication::applicationState() == Qt::ApplicationActive; }
  std::vector<Opened>::const_iterator question() const;
  bool is_behind(const QWindow& window) const;
  void wait_for_answer(QWidget& window);
  QWidget* last_used() const;
  void call(QWidget& window);
  void turn_to(QWidget* window);
  void ask_for_keyboard();
  void activated(QWidget& window);
  void pressed(const QWindow& window);
  bool is_second_click(const QWindow& window, const QMouseEvent& click);
  bool stops(QWindow& window, QEvent& event);

  std::vector<Opened> opened_;           // the latest last
  std::vector<QPointer<QWidget>> used_;  // the last one first
  QPointer<QWidget> front_;
  QElapsedTimer in_front_;
  QPointer<const QWindow> clicked_;
  std::optional<QPoint> clicked_at_;
  QBasicTimer patience_;
  int attempt_ = 0;
  bool is_leaving_ = false, was_away_ = false;
};

QWidget* Front::window() const {
  if (is_shown(front_)) return front_;
  QWidget* asking = this->asking();
  return asking ? asking : QApplication::activeWindow();
}

// The topmost; the end when none waits. It holds also as an icon, and on another desktop.
std::vector<Front::Opened>::const_iterator Front::question() const {
  const auto last = std::find_if(opened_.rbegin(), opened_.rend(),
                                 [](const Opened& each) { return each.asks && is_shown(each.window); });
  return last == opened_.rend() ? opened_.end() : std::prev(last.base());
}

QWidget* Front::asking() const {
  const auto question = this->question();
  return question == opened_.end() ? nullptr : question->window.data();
}

bool Front::is_in_front(const QWindow& window) const {
  const QWidget* front = this->window();
  return !front || front->windowHandle() == &window || (window.isVisible() && is_popup(window));
}

// What has been opened since the question, such as its help, can be used.
bool Front::is_behind(const QWindow& window) const {
  const auto question = this->question();
  const auto holds = [&](const Opened& each) {
    const QWindow* own = is_shown(each.window) ? each.window->windowHandle() : nullptr;
    return own && (own == &window || own->isAncestorOf(&window, QWindow::IncludeTransients));
  };
  return question != opened_.end() && !is_popup(window) && std::none_of(question, opened_.end(), holds);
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
  std::erase_if(opened_, [](const Opened& each) { return !each.window; });
  const auto known =
      std::ranges::find_if(opened_, [&](const Opened& each) { return each.window == &window; });
  if (known == opened_.end())
    opened_.push_back({&window, this->window(), asks});
  else
    std::rotate(known, known + 1, opened_.end());
  call(window);
}

// Of the frame, the sheet that was used last there.
void Front::use(QWidget& window) {
  std::erase(used_, nullptr);
  const auto part = std::ranges::find_if(
      used_, [&](const QWidget* each) { return each == &window || each->window() == &window; });
  if (part == used_.end())
    used_.emplace(used_.begin(), &window);
  else
    std::rotate(used_.begin(), part, part + 1);
}

QWidget* Front::last_used() const {
  for (const QWidget* each : used_)
    if (each && is_shown(each->window())) return each->window();
  return nullptr;
}

// Who only reads in a window uses it, too; not what a desktop that hides the program shows in passing.
void Front::turn_to(QWidget* window) {
  if (is_shown(front_) && in_front_.hasExpired(reading)) use(*front_);
  front_ = window;
  in_front_.start();
}

void Front::call(QWidget& window) {
  if (window.windowFlags() & Qt::WindowDoesNotAcceptFocus) return;  // it tells of work, and asks nothing
  turn_to(&window);
  use(window);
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

// The user turns to a window, or the desktop gives one the keyboard. Who comes back from another program goes
// on in the window that he was using, unless he has chosen this one.
void Front::activated(QWidget& window) {
  if (std::exchange(was_away_, false) && is_shown(front_) && &window != front_ && !is_mouse_pressed() &&
      !is_offered(*window.windowHandle()))
    return call(*front_);
  if (&window != front_) {
    if (is_leaving_) return;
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
  std::erase(used_, &window);
  QWidget* opener = nullptr;
  std::erase_if(opened_, [&](const Opened& each) {
    if (each.window != &window) return false;
    opener = each.opener;
    return true;
  });
  if (front_ != &window) return;
  front_ = nullptr;
  if (!is_shown(opener) || is_behind(*opener->windowHandle())) opener = last_used();
  if (!opener) return;
  const bool had_keyboard = QApplication::activeWindow() == &window;
  if (QWidget* list = QApplication::activePopupWidget()) list->close();  // it would hold on to the keyboard
  spend_held_keys();
  call(*opener);
  if (!had_keyboard) return;
  opener->raise();  // help may lie over it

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
  if (event->type() == QEvent::ApplicationStateChange && !is_used()) {
    was_away_ = true;
    clicked_at_.reset();
    turn_to(front_);
    front_ = last_used();
  }
  if (!receiver->isWidgetType()) return false;
  auto& widget = static_cast<QWidget&>(*receiver);
  if (!widget.isWindow()) return false;
  if (event->type() == QEvent::Show && widget.isModal()) wait_for_answer(widget);
  if (event->type() == QEvent::WindowActivate && widget.windowType() != Qt::Popup) activated(widget);
  return false;
}

// Who clicks twice, quickly or slowly, hasn't read the next question, which stands in the same place. A
// script reads at once.
bool Front::is_second_click(const QWindow& window, const QMouseEvent& click) {
  const QPoint place = click.globalPosition().toPoint();
  const bool is_there = clicked_at_ && (place - *clicked_at_).manhattanLength() < nearby;
  if (is_there && clicked_ != &window && !is_popup(window) && !in_front_.hasExpired(reading))
    return !unattended().at_window;
  clicked_ = &window;
  clicked_at_ = place;
  return false;
}

// A key or the mouse, in one that may be used.
void Front::pressed(const QWindow& window) {
  if (is_popup(window) || window.flags() & Qt::WindowDoesNotAcceptFocus) return;
  QWidget* widget = QWidget::find(window.winId());
  if (!widget) return;
  use(*widget);
  if (widget == front_) return;
  turn_to(widget);
  ask_for_keyboard();  // it may be on its way to another one
}

bool Front::stops(QWindow& window, QEvent& event) {
  switch (event.type()) {
    case QEvent::KeyPress:
      if (!is_behind(window)) pressed(window);
      return false;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
      if (is_second_click(window, static_cast<QMouseEvent&>(event))) return true;
      if (!is_leaving_) is_behind(window) ? call(*asking()) : pressed(window);
      [[fallthrough]];
    case QEvent::MouseButtonRelease:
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

const std::vector<QPointer<QWidget>>& used_windows() { return front().used(); }
void use_window(QWidget& window) { front().use(window); }
QWidget* front_window() { return front().window(); }
bool is_in_front(const QWindow& window) { return front().is_in_front(window); }
bool front_has_keyboard() { return front().has_keyboard(); }
void ask_again_for_keyboard() { front().ask_again(); }
void bring_to_front(QWidget& window) { front().open(window); }
void leave_front(QWidget& window) { front().leave(window); }
bool is_of_one_behind(const QObject& part) { return front().is_of_one_behind(part); }
QWidget* asking_window() { return front().asking(); }
void watch_front() { QCoreApplication::instance()->installEventFilter(&front()); }
