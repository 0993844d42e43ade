// The queue of keys and clicks that wait for their window.
#include "runtime/window/typeahead.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPointer>
#include <QWidget>
#include <QWindow>
#include <deque>
#include <memory>

#include "runtime/window/events.h"
#include "runtime/window/front.h"

// Sends a key as the keyboard does, so that shortcuts work, too. Qt has this function for its own tests.
QT_BEGIN_NAMESPACE
Q_GUI_EXPORT void qt_handleKeyEvent(QWindow* window, QEvent::Type type, int key,
                                    Qt::KeyboardModifiers modifiers, const QString& text, bool is_repeat,
                                    ushort count);
QT_END_NAMESPACE

namespace {

struct Typed {
  QEvent::Type type;
  int key = 0;
  Qt::KeyboardModifiers modifiers = {};
  QString text = {};
  bool is_repeat = false;
  std::shared_ptr<QEvent> click = nullptr;  // set if this is a mouse event, not a key
  QPointer<QWindow> clicked = nullptr;
};

// Copies the modifiers as sent: QKeyEvent::modifiers() would already include Alt when Alt itself is pressed.
Typed typed_key(const QKeyEvent& key, bool is_held) {
  return {key.type(), key.key(), key.QInputEvent::modifiers(), key.text(), is_held};
}

class TypeAhead : public QObject {
 public:
  using QObject::QObject;
  void pass_on_soon();
  bool takes(QWindow& window, QKeyEvent& key, bool is_held);
  bool takes(QWindow& window, const QEvent& click);
  void hold(const Typed& typed);
  void has_passed() { is_passing_on_ = false; }

 private:
  bool may_pass(const QWindow& window) const;
  void pass_on();
  bool closes_list(const QKeyEvent& key);

  std::deque<Typed> typed_;
  bool is_passing_on_ = false, passes_on_soon_ = false;
  bool is_for_list_ = false;  // the last key was typed into an open list or menu
};

bool TypeAhead::may_pass(const QWindow& window) const {
  return is_passing_on_ ||
         (is_in_front(window) && front_has_keyboard() && typed_.empty() && events::are_done());
}

void TypeAhead::hold(const Typed& typed) {
  ask_again_for_keyboard();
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
  // If the front window is on another virtual desktop, the waiting keys are dropped: nobody answers a window
  // that he doesn't see.
  if (QApplication::activeWindow() != window && !window->windowHandle()->isExposed()) return typed_.clear();
  const Typed next = std::move(typed_.front());
  typed_.pop_front();
  pass_on_soon();  // the next key follows later, because this one may open a window for it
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

// ---- arriving keys and clicks

bool TypeAhead::takes(QWindow& window, QKeyEvent& key, bool is_held) {
  if (!key.spontaneous()) return false;
  if (closes_list(key)) return true;
  const bool is_shortcut = key.type() == QEvent::ShortcutOverride, passes = may_pass(window);
  if (!is_shortcut) has_passed();
  if (passes) return false;
  if (is_shortcut)
    key.accept();  // otherwise the shortcut would run before the keys that wait
  else
    hold(typed_key(key, is_held));
  return true;
}

// Whether the key has closed a list or menu. Qt closes these at the ShortcutOverride event of Enter or Esc.
// The KeyPress that follows would press a button of the window.
bool TypeAhead::closes_list(const QKeyEvent& key) {
  const bool is_open = QApplication::activePopupWidget();
  if (key.type() == QEvent::ShortcutOverride) is_for_list_ = is_open;
  return key.type() == QEvent::KeyPress && is_for_list_ && !is_open;
}

// A click waits only behind keys that were typed before it.
bool TypeAhead::takes(QWindow& window, const QEvent& click) {
  if (std::exchange(is_passing_on_, false) || typed_.empty()) return false;
  if (click.type() == QEvent::MouseMove && QGuiApplication::mouseButtons() == Qt::NoButton) return false;
  hold({.type = click.type(), .click = std::shared_ptr<QEvent>(click.clone()), .clicked = &window});
  return true;
}

TypeAhead& typeahead() {
  static auto* typeahead = new TypeAhead(QCoreApplication::instance());
  return *typeahead;
}

}  // namespace

bool queue_if_early(QWindow& window, QKeyEvent& key, bool is_held) {
  return typeahead().takes(window, key, is_held);
}
bool queue_if_early(QWindow& window, const QEvent& click) { return typeahead().takes(window, click); }
void type_ahead(const QKeyEvent& key) { typeahead().hold(typed_key(key, false)); }
void note_that_shortcut_ran() { typeahead().has_passed(); }
void pass_on_what_waits() { typeahead().pass_on_soon(); }
