// Texts of several lines whose selected part can't be dragged away, as in Qt's fields of one line.
//
// Qt waits for the end of a drag in the middle of the text's own event. A window that the desktop closes
// meanwhile would take the text along, and the program with it.
#pragma once

#include <QMouseEvent>
#include <QTextEdit>

template <class Lines>
class Undragged : public Lines {
 public:
  using Lines::Lines;

 protected:
  // Instead of taking hold of the selection, a press begins another one.
  void mousePressEvent(QMouseEvent* event) override {
    if (event->button() == Qt::LeftButton && !(event->modifiers() & Qt::ShiftModifier))
      this->setTextCursor(this->cursorForPosition(event->position().toPoint()));
    Lines::mousePressEvent(event);
  }
};
