// Recognises users who type on without looking.
#include "runtime/window/unread.h"

#include <QApplication>

#include "runtime/drawing/fonts.h"
#include "runtime/window/keys.h"
#include "runtime/window/window.h"

namespace {

// The shortest times, in milliseconds, in which somebody can read a message, or notice that a key did
// nothing.
constexpr int reading = 500, noticing = 300;

bool is_modifier(const QKeyEvent& key) {
  return (key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_ScrollLock) || key.key() == Qt::Key_AltGr;
}

bool is_text(const QKeyEvent& key) {
  const bool is_printed = !key.text().isEmpty() && key.text()[0].isPrint();
  return !key.isAutoRepeat() && (is_printed || is_keypad_arrow(key) || key_code(key) >= Key::F1);
}

}  // namespace

Unread::Unread(Window& window)
    : QLabel("Lo que siguió tecleando no se ingresó. Presione Esc para continuar.", &window) {
  setFont(text_font(10, true));
  setAlignment(Qt::AlignCenter);
  setAutoFillBackground(true);
  setPalette(QPalette(Qt::black, QColor(255, 224, 130)));
  hide();
}

void Unread::surprise() {
  is_to_appear_ = !isActiveWindow();
  until_read_ = QDeadlineTimer(reading);
}

// Gives the user time to read when the window first gets the keyboard. If he comes back from another program
// later, he knows the window.
void Unread::appeared() {
  if (std::exchange(is_to_appear_, false)) until_read_ = QDeadlineTimer(reading);
}

// Esc is handled even before the user can have read the window, because nobody types Esc without looking.
bool Unread::takes(const QKeyEvent& key) {
  const std::pair pressed(key.key(), key.timestamp());  // one press comes as several events
  if (pressed != last_key_ && !is_modifier(key)) {
    last_key_ = pressed;
    goes_on_ = !until_pause_.hasExpired();
    until_pause_ = QDeadlineTimer(reading);
  }
  if (key_code(key) == Key::Esc) {
    until_read_ = {};
    if (!is_question_) leave();
    return isHidden();
  }
  const bool is_read = until_read_.hasExpired();
  if (!is_read) until_read_ = std::max(until_read_, QDeadlineTimer(noticing));
  // Without Num Lock a digit on the keypad is an arrow key, and would choose another answer.
  return is_read && isHidden() && !is_keypad_arrow(key);
}

// Handles text that was typed into a message or question by mistake. If other keys came just before, they may
// have chosen another answer, so the window proposes its first answer again.
void Unread::typed(const QKeyEvent& key) {
  if (key_code(key) == Key::Esc) return leave();
  if (!is_text(key)) return;
  QApplication::beep();
  if (!isHidden()) return;
  is_question_ = static_cast<Window&>(*parentWidget()).propose_answer(goes_on_);
  setGeometry(0, parentWidget()->height(), parentWidget()->width(), room());
  make_room(room());
  show();
}

void Unread::leave() {
  if (isHidden()) return;
  make_room(-room());
  hide();
}

void Unread::make_room(int height) {
  auto& window = static_cast<Window&>(*parentWidget());
  window.set_outer_size(window.outer_width(), window.outer_height() + units_down(height));
}

bool is_unread(const QObject& control, QKeyEvent& key) {
  const Window* window = Window::holding(&control);
  Unread* unread = window ? window->unread() : nullptr;
  if (!unread || key.type() == QEvent::KeyRelease || unread->takes(key)) return false;
  key.accept();
  if (key.type() == QEvent::KeyPress) unread->typed(key);
  return true;
}
