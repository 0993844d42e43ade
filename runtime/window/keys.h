// Key codes, as key events pass them. `key` is one of these codes, a capital letter or a digit (on the keypad
// 96 to 105); `flags` says whether Shift and Ctrl are down. With Ctrl or Alt, `key` is 0, because only menus
// use such keys. A function key with Shift has a code of its own, such as Key::WithShift + Key::F7.
#pragma once

#include <QKeyEvent>
#include <QKeySequence>

namespace Key {
enum Code {
  Backspace = 8,
  Tab = 9,
  Enter = 13,
  ShiftKey = 16,
  CtrlKey = 17,
  Esc = 27,
  Space = 32,
  PageUp = 33,
  PageDown = 34,
  End = 35,
  Home = 36,
  Left = 37,
  Up = 38,
  Right = 39,
  Down = 40,
  Insert = 45,
  Delete = 46,
  Multiply = 106,
  Add = 107,
  Subtract = 109,
  Divide = 111,
  F1 = 112,
  F2,
  F3,
  F4,
  F5,
  F6,
  F7,
  F8,
  F9,
  F10,
  F11,
  F12
};
enum Flag { Shift = 1, Ctrl = 2 };
inline constexpr int WithCtrl = 256;   // added to the code of a menu's key that is pressed with Ctrl
inline constexpr int WithShift = 512;  // added to the code of a function key, or a menu's Tab, with Shift
}  // namespace Key

int key_code(const QKeyEvent& event);  // 0 for a key without a code
int key_flags(const QKeyEvent& event);
int menu_key(const QKeyEvent& event);  // the code as menus write it: Key::WithCtrl + 'P'
QKeySequence key_sequence(int menu_key);
// Whether this is a digit or the point on the keypad that moves the cursor, because Num Lock is off.
bool is_keypad_arrow(const QKeyEvent& event);
bool is_lost_digit(const QKeyEvent& event);  // like is_keypad_arrow(), but also shows a message
bool is_key_down(int key);
// Ignores the keys that are down now until they are pressed again: they were meant for the former window.
void ignore_held_keys();
void forget_held_keys();  // call it when the user turns to another program, where he releases the keys
// Whether the key must not reach the control (see keyboard.h).
bool must_drop_key(const QObject& control, QKeyEvent& key);
// Call it when a key was a command, such as "*". Otherwise must_drop_key() takes this key for a letter, and
// drops a Space after it.
void forget_letters();
