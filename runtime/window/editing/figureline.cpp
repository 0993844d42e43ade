// Distinguishes clicks from drags, which QLineEdit doesn't.
#include "runtime/window/editing/figureline.h"

#include <QApplication>
#include <QMimeData>
#include <QMouseEvent>

void FigureLine::begin_at(const QMouseEvent& press) {
  pressed_at_ = press.position().toPoint().x();
  is_double_ = press.type() == QEvent::MouseButtonDblClick;
  selects_part_ = press.modifiers() & Qt::ShiftModifier;
}

// Ignores a pressed wheel, which would paste the text last selected in any program.
void FigureLine::mousePressEvent(QMouseEvent* event) {
  if (is_typed_anew() && event->button() == Qt::MiddleButton) return;
  begin_at(*event);
  QLineEdit::mousePressEvent(event);
  is_beside_ = false;
  if (hasSelectedText()) return;  // a third click selects the whole text, and places no cursor
  const int cursor = cursorRect().center().x();
  is_beside_ = (cursorPosition() == 0 && pressed_at_ < cursor) ||
               (cursorPosition() == text().size() && pressed_at_ > cursor);
}

void FigureLine::mouseDoubleClickEvent(QMouseEvent* event) {
  if (is_typed_anew() && event->button() == Qt::MiddleButton) return;
  begin_at(*event);
  QLineEdit::mouseDoubleClickEvent(event);
}

void FigureLine::mouseMoveEvent(QMouseEvent* event) {
  const int way = std::abs(event->position().toPoint().x() - pressed_at_);
  selects_part_ |= way >= QApplication::startDragDistance();
  if (selects_part_ || !is_typed_anew()) QLineEdit::mouseMoveEvent(event);
}

void FigureLine::mouseReleaseEvent(QMouseEvent* event) {
  if (is_typed_anew() && event->button() == Qt::MiddleButton) return;
  QLineEdit::mouseReleaseEvent(event);
  if (is_typed_anew() && event->button() == Qt::LeftButton && !(selects_part_ && hasSelectedText()))
    end_click();
}

// A dropped figure replaces the whole text, wherever it is dropped.
void FigureLine::dropEvent(QDropEvent* event) {
  if (!is_typed_anew() || isReadOnly()) return QLineEdit::dropEvent(event);
  selectAll();
  insert(event->mimeData()->text());
  event->acceptProposedAction();
}

void FigureLine::end_click() {
  if (is_double_ || !(isModified() || is_code()))
    selectAll();
  else if (isModified() && is_beside_)
    end(false);
}
