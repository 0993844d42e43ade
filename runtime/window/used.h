// The windows and sheets in the order of their last use. A window counts as used when it opens, when a key or
// the mouse is pressed in it, and when it is in front long enough to be read. Clicks on the frame's menu or
// buttons don't count.
#pragma once

#include <QPointer>
#include <vector>

class QWidget;

const std::vector<QPointer<QWidget>>& used_windows();  // the latest one first
// Returns the window used last, or null if none is open. If this is a sheet, returns its frame. A minimised
// window is returned only if all windows are minimised.
QWidget* last_used_window();
// Makes this window the latest one. If it is the frame, its sheet used last becomes the latest one.
void use_window(QWidget& window);
void forget_window(const QWidget& window);  // call it when the window closes
