// How a key travels, from the desktop to the control that it is for.
//
// One filter sees every key of the program, first at the window to which the desktop gave it, then at the
// control that has the focus there. Each step may end its way:
//
//   at the window   typeahead.h    it waits for the window that the user would have seen
//                   accents.h      an accent waits for its letter
//   at the control  keys.h         what is held down answers no question, Alt without a command types nothing
//                   unread.h       a message closes for nobody who doesn't look at it
//
// A click waits behind the keys that were typed before it.
#pragma once

void watch_keyboard();  // from the start of the program
