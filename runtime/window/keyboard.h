// Decides what happens to a key between the desktop and the control that uses it.
//
// An event filter sees every key twice: at the window to which the desktop sends it, and then at the control
// that has the focus there. The filter takes these steps, in this order:
//
//   at the window   typeahead.h    delays the key until the window for which the user typed it is in front
//                   keyboard.cpp   tells a held key from one pressed again, where Qt confuses them
//                   accents.h      delays an accent until its letter comes
//                   keyboard.cpp   lets Alt open the frame's menu also from the windows outside the frame
//   at the control  keys.h         drops a held key that would answer a question, a letter with Alt that is
//                                  no command, and text for another field that would press a button
//                   unread.h       drops keys that would close a message before the user has read it
//
// A step that returns true has used the key. A delayed or changed key is sent again, through all steps.
//
// Then the control's own event gets the key (`ue_tecla` of a DataWindow, `key` of a field), then the control.
// If neither uses it, it goes to the window: on_key(), its buttons, the menu. A digit typed on the keypad
// without Num Lock reaches neither event nor window: the field or button drops it, and tells the user.
//
// A click waits until the keys typed before it have been handled.
#pragma once

void watch_keyboard();  // call it once when the program starts
