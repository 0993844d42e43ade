// How a key travels, from the desktop to what it does.
//
// One filter sees every key of the program twice: at the window to which the desktop gave it, and at the
// control that has the focus there. These are its steps, in their order:
//
//   at the window   typeahead.h    it waits until the window that the user would have seen is in front
//                   keyboard.cpp   whether it is held down or pressed again, where Qt mistakes that
//                   accents.h      an accent waits for its letter
//                   keyboard.cpp   Alt beside the frame is for the frame's menu
//   at the control  keys.h         what is held down answers no question, Alt without a command types
//                                  nothing, a text meant for another field presses no button
//                   unread.h       a message closes for nobody who doesn't look at it
//
// A step that answers true has taken the key. What waited or was changed is sent anew, through all steps.
//
// Behind them the control's own event has it first (`ue_tecla` of a DataWindow, `key` of a field), then the
// control. What that doesn't use goes to the window: on_key(), its buttons, the menu. A digit typed without
// Num Lock comes to neither: fields and buttons tell it first.
//
// A click waits behind the keys that were typed before it.
#pragma once

void watch_keyboard();  // from the start of the program
