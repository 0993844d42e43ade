// A text of several lines whose selection can't be dragged with the mouse. Qt's fields of one line don't
// allow this, either.
//
// Qt waits for the end of a drag inside the text's own mouse event. If the desktop closed the window
// meanwhile, the text would be destroyed during its event, and the program would crash.
#pragma once

#include <QMouseEvent>
#include <QTextEdit>

template <class Lines>
class Undragged : public Lines {
 public:
  using Lines::Lines;

 protected:
  // A press on the selection would drag it, so it begins a new selection instead.
  void mousePressEvent(QMouseEvent* event) override {
    if (event->button() == Qt::LeftButton && !(event->modifiers() & Qt::ShiftModifier))
      this->setTextCursor(this->cursorForPosition(event->position().toPoint()));
    Lines::mousePressEvent(event);
  }
};
