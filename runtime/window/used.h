// Who was used last: windows and sheets in the order of their use. One is used when it opens, when a key or
// the mouse is pressed in it, and when it is read; not by a click into the menu or the buttons of the frame.
#pragma once

#include <QPointer>
#include <vector>

class QWidget;

const std::vector<QPointer<QWidget>>& used_windows();  // the last one first
QWidget* last_used_window();                           // of a sheet its frame; an icon when all are; or null
void use_window(QWidget& window);                      // of the frame, the sheet that was used last there
void forget_window(const QWidget& window);             // it closes
