// Letters of two keys, as Spanish keyboards write á and ü.
//
// Qt hands them over as soon as they are typed, past the letters before them that wait while the program
// works: "Cía" would become "íCa". Composed here, they keep their place among the other keys. The desktop's
// input method would answer so late that keys are lost with the window for which they were typed.
#pragma once

class QKeyEvent;
class QWindow;

void use_own_accents();  // before the application object
// Whether the key is an accent that waits, or its letter, which went on with it.
bool composes(QWindow& window, QKeyEvent& key);
