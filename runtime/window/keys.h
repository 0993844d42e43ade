// Keys as the key events name them: `key` is one of these or a capital letter or digit, `flags` joins Shift
// and Ctrl. With Ctrl or Alt a key is another one, which only menus know: its `key` is 0. So is a function
// key with Shift, and windows know it as Key::WithShift + Key::F7.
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
inline constexpr int WithCtrl = 256;   // added to the code of a menu's key
inline constexpr int WithShift = 512;  // to that of a function key, and of the menu's Tab
}  // namespace Key

int key_code(const QKeyEvent& event);  // 0 for a key without a code
int key_flags(const QKeyEvent& event);
int menu_key(const QKeyEvent& event);  // as menus write it
QKeySequence key_sequence(int menu_key);
// Whether it is a digit or the point of the keypad that moves the cursor, because Num Lock is off.
bool is_keypad_arrow(const QKeyEvent& event);
bool is_lost_digit(const QKeyEvent& event);  // the same, and its user is told
// Whether the user holds the key down right now.
bool is_key_down(int key);
// The keys that are down now have done their work: they count again only when they are pressed anew.
void spend_held_keys();
void forget_held_keys();  // those released over another program are never told
// Whether the control must not see it.
bool does_nothing(const QObject& control, QKeyEvent& key);
