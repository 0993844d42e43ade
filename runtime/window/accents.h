// Composes letters such as á and ü from two keys: first the accent, then the letter.
//
// If Qt composed them, they would overtake earlier letters that still wait while the program works: "Cía"
// would become "íCa". The desktop's input method isn't used either, because it answers so late that the
// window for which the keys were typed may have closed.
#pragma once

class QKeyEvent;
class QWindow;

void use_own_accents();  // call it before the application object is created
// Returns true if it has used the key: an accent waits for its letter; the letter is sent on with its accent.
bool compose_accent(QWindow& window, QKeyEvent& key);
