// Turns the keyboard's events into key codes, and remembers which keys are held down.
#include "runtime/window/keys.h"

#include <QAbstractButton>
#include <QApplication>
#include <QPointer>
#include <QSet>

#include "runtime/database/faults.h"
#include "runtime/window/front.h"

namespace {

int code_of(const QKeyEvent& event) {
  const int key = event.key();
  const bool keypad = event.modifiers() & Qt::KeypadModifier;
  if (key >= Qt::Key_F1 && key <= Qt::Key_F12) return Key::F1 + key - Qt::Key_F1;
  if (keypad && key >= Qt::Key_0 && key <= Qt::Key_9) return 96 + key - Qt::Key_0;
  if ((key >= Qt::Key_0 && key <= Qt::Key_9) || (key >= Qt::Key_A && key <= Qt::Key_Z)) return key;
  switch (key) {
    case Qt::Key_Backspace: return Key::Backspace;
    case Qt::Key_Tab:
    case Qt::Key_Backtab: return Key::Tab;
    case Qt::Key_Return:
    case Qt::Key_Enter: return Key::Enter;
    case Qt::Key_Shift: return Key::ShiftKey;
    case Qt::Key_Control: return Key::CtrlKey;
    case Qt::Key_Escape: return Key::Esc;
    case Qt::Key_Space: return Key::Space;
    case Qt::Key_PageUp: return Key::PageUp;
    case Qt::Key_PageDown: return Key::PageDown;
    case Qt::Key_End: return Key::End;
    case Qt::Key_Home: return Key::Home;
    case Qt::Key_Left: return Key::Left;
    case Qt::Key_Up: return Key::Up;
    case Qt::Key_Right: return Key::Right;
    case Qt::Key_Down: return Key::Down;
    case Qt::Key_Insert: return Key::Insert;
    case Qt::Key_Delete: return Key::Delete;
    // On the main keyboard, * + - / count as keypad keys, because laptops have no keypad.
    case Qt::Key_Asterisk: return Key::Multiply;
    case Qt::Key_Plus: return Key::Add;
    case Qt::Key_Minus: return Key::Subtract;
    case Qt::Key_Slash: return Key::Divide;
    default: return 0;
  }
}

// Like code_of(), but a function key with Shift has a code of its own.
int shifted_code_of(const QKeyEvent& event) {
  const int code = code_of(event);
  return code >= Key::F1 && event.modifiers() & Qt::ShiftModifier ? Key::WithShift + code : code;
}

// The keys that are down, and those among them that were pressed for a former window.
QSet<int> held_keys, ignored_keys;

// Whether the repetitions of a held key must be ignored. In the window where the key was pressed, they may go
// on moving the cursor and erasing text. But they mustn't answer a question, which the key itself may have
// opened. Function keys never repeat: if the user released Ctrl first, a held Ctrl+F4 would go on as F4.
bool is_ignored(const QKeyEvent& key) {
  if (!key.isAutoRepeat()) return false;
  const int code = code_of(key);
  const bool answers = code == Key::Enter || code == Key::Esc;
  return code >= Key::F1 || ignored_keys.contains(code) || (answers && asking_window());
}

// Whether this is Alt with a letter that no menu or button has. In a field, such a letter would replace the
// text. Ctrl+Alt doesn't count: AltGr, with which Spanish keyboards type @ and [, may arrive as Ctrl+Alt.
bool is_lost_command(const QKeyEvent& key) {
  return key.type() == QEvent::KeyPress && key.modifiers() & Qt::AltModifier &&
         !(key.modifiers() & Qt::ControlModifier) && !key.text().isEmpty() && key.text()[0].isPrint() &&
         !QApplication::activePopupWidget();  // an open menu handles its letters itself
}

QPointer<QWidget> lettered;  // the widget in which a letter was typed last

// Whether a key belongs to a text that was meant for another field, but is being typed on a check box or
// button. Letters do nothing there. So the blanks between them and the Enter at the end mustn't do anything
// either.
bool is_of_text(const QObject& control, const QKeyEvent& key) {
  QWidget* field = QApplication::focusWidget();
  if (&control != field || key.text().isEmpty()) return false;  // a key without text, such as Shift
  const bool is_behind_letters = lettered == field && !field->testAttribute(Qt::WA_InputMethodEnabled);
  if (key.text() == u" ") return is_behind_letters;
  lettered = key.text()[0].isPrint() ? field : nullptr;
  return is_behind_letters && key_code(key) == Key::Enter && qobject_cast<QAbstractButton*>(field);
}

}  // namespace

bool must_drop_key(const QObject& control, QKeyEvent& key) {
  const int code = code_of(key);
  if (key.type() == QEvent::KeyRelease) {
    if (!key.isAutoRepeat()) held_keys.remove(code);  // a held key sends releases, too
    return false;
  }
  held_keys.insert(code);
  if (is_ignored(key) || is_lost_command(key)) return key.accept(), true;
  if (!key.isAutoRepeat()) ignored_keys.remove(code);
  return key.type() == QEvent::KeyPress && is_of_text(control, key);
}

int key_code(const QKeyEvent& event) {
  const auto others = Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier;
  return event.modifiers() & others ? 0 : shifted_code_of(event);
}

int key_flags(const QKeyEvent& event) {
  return (event.modifiers() & Qt::ShiftModifier ? Key::Shift : 0) |
         (event.modifiers() & Qt::ControlModifier ? Key::Ctrl : 0);
}

int menu_key(const QKeyEvent& event) {
  if (event.modifiers() & (Qt::AltModifier | Qt::MetaModifier)) return 0;
  const bool is_tab_back = code_of(event) == Key::Tab && event.modifiers() & Qt::ShiftModifier;
  return shifted_code_of(event) + (is_tab_back ? Key::WithShift : 0) +
         (event.modifiers() & Qt::ControlModifier ? Key::WithCtrl : 0);
}

QKeySequence key_sequence(int menu_key) {
  const int code = menu_key % Key::WithCtrl;
  if (code == 0) return {};
  const int key = code >= Key::F1 && code <= Key::F12 ? Qt::Key_F1 + code - Key::F1
                                                      : code;  // letters and digits: the same code as in Qt
  return QKeySequence(menu_key >= Key::WithCtrl ? int(Qt::CTRL) | key : key);
}

bool is_keypad_arrow(const QKeyEvent& event) {
  return event.modifiers() & Qt::KeypadModifier && event.key() >= Qt::Key_Insert &&
         event.key() <= Qt::Key_PageDown;
}

bool is_lost_digit(const QKeyEvent& event) {
  if (!is_keypad_arrow(event)) return false;
  report_fault("Lo que tecleó no se ingresó",
               "El teclado numérico solo escribe cifras con \"Bloq Num\" encendido y sin presionar Mayús.");
  return true;
}

bool is_key_down(int key) { return held_keys.contains(key); }
void ignore_held_keys() { ignored_keys = held_keys; }
void forget_held_keys() { held_keys.clear(); }
void forget_letters() { lettered = nullptr; }
