// Draws two arrows in the desktop's style.
#include "runtime/window/editing/arrows.h"

#include <QMouseEvent>
#include <QPainter>
#include <QStyle>
#include <QStyleOption>

namespace {

constexpr int across = 15;

}  // namespace

// Without a cursor of its own, the widget would take over its parent's.
Arrows::Arrows(QWidget* parent) : QWidget(parent) { setCursor(Qt::ArrowCursor); }

void Arrows::place(QWidget& editor) {
  // Must come before the resize, which changes the width used here: an editor 100 wide gets its
  // arrows at 100 and becomes 115 wide.
  setGeometry(editor.width(), 0, across, editor.height());
  editor.resize(editor.width() + across, editor.height());
}

void Arrows::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  painter.fillRect(rect(), palette().color(QPalette::Button));
  const auto draw = [&](QStyle::PrimitiveElement arrow, const QRect& place) {
    QStyleOption option;
    option.initFrom(this);
    option.rect = QRect(0, 0, 8, std::min(place.height(), 8));
    option.rect.moveCenter(place.center());
    style()->drawPrimitive(arrow, &option, &painter, this);
  };
  draw(QStyle::PE_IndicatorArrowUp, {0, 0, width(), height() / 2});
  // Takes the odd pixel: a height of 21 gives halves of 10 and 11.
  draw(QStyle::PE_IndicatorArrowDown, {0, height() / 2, width(), height() - height() / 2});
}

void Arrows::mousePressEvent(QMouseEvent* event) {
  // The boundary is that of the drawn halves: at height 21, y = 10 already steps down.
  if (on_pressed && event->button() == Qt::LeftButton)
    on_pressed(event->position().y() < height() / 2 ? 1 : -1);
}
