// Drawn by the desktop's style.
#include "runtime/window/editing/arrows.h"

#include <QMouseEvent>
#include <QPainter>
#include <QStyle>
#include <QStyleOption>

Arrows::Arrows(QWidget* parent, Kind kind) : QWidget(parent), kind_(kind) { setCursor(Qt::ArrowCursor); }

void Arrows::place(QWidget& editor, Qt::Alignment alignment) {
  if (!(alignment & (Qt::AlignRight | Qt::AlignHCenter)))
    return setGeometry(editor.width() - width, 0, width, editor.height());
  setGeometry(editor.width(), 0, width, editor.height());
  editor.resize(editor.width() + width, editor.height());
}

void Arrows::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  QStyleOption option;
  option.initFrom(this);
  painter.fillRect(rect(), palette().color(QPalette::Button));
  const auto draw = [&](QStyle::PrimitiveElement arrow, const QRect& place) {
    const int size = std::min(place.height(), 8);
    option.rect = QRect(0, 0, 8, size);
    option.rect.moveCenter(place.center());
    style()->drawPrimitive(arrow, &option, &painter, this);
  };
  if (kind_ == Kind::List) return draw(QStyle::PE_IndicatorArrowDown, rect());
  draw(QStyle::PE_IndicatorArrowUp, {0, 0, width, height() / 2});
  draw(QStyle::PE_IndicatorArrowDown, {0, height() / 2, width, height() - height() / 2});
}

void Arrows::mousePressEvent(QMouseEvent* event) {
  if (on_pressed) on_pressed(event->position().y() < height() / 2 ? 1 : -1);
}
