// Draws lines, frames and the marks of fields.
#include "runtime/datawindow/painting/shapes.h"

#include "runtime/drawing/colours.h"

namespace shapes {

namespace {

// Paints upright and level edges as filled rectangles, which cover whole pixels, and leaves round
// or slanting shapes to an antialiased pen. The functions keep no state between calls. Those that
// change the painter's pen, brush or hints do so through a guard object that restores them at the
// end of the scope. Frames and cell borders share one helper that fills four strips.
const QColor edge(160, 160, 160), shine(255, 255, 255);

// Draws round and slanting shapes with smooth edges. Horizontal and vertical lines stay sharp.
class Smooth {
 public:
  // Saves the painter, and the destructor restores it, so pens and brushes set later in the same
  // scope are undone too. The object needs a name: a temporary would restore the painter before
  // anything is drawn.
  Smooth(QPainter& painter, const QPen& pen, const QBrush& brush) : painter_(painter) {
    painter_.save();
    painter_.setRenderHint(QPainter::Antialiasing);
    painter_.setPen(pen);
    painter_.setBrush(brush);
  }
  ~Smooth() { painter_.restore(); }

 private:
  QPainter& painter_;
};

// A transparent line becomes no pen at all, so that a shape can have only a fill.
QPen pen_of(const Ink& ink) { return ink.line.alpha() == 0 ? QPen(Qt::NoPen) : QPen(ink.line, ink.width); }

// The four strips lie inside `place`. The lower colour is painted last, so it takes the upper
// right and lower left corners.
void frame(QPainter& painter, const QRect& place, int width, const QColor& upper, const QColor& lower) {
  const int x = place.x(), y = place.y(), w = place.width(), h = place.height();
  painter.fillRect(x, y, w, width, upper);
  painter.fillRect(x, y, width, h, upper);
  painter.fillRect(x, y + h - width, w, width, lower);
  painter.fillRect(x + w - width, y, width, h, lower);
}

}  // namespace

void line(QPainter& painter, QPoint from, QPoint to, const Ink& ink) {
  // The thickness grows downwards from y and isn't centred on it. The end is excluded: from x 10
  // to 30 fills 10 to 29, and two equal points draw nothing.
  if (from.y() == to.y())
    return painter.fillRect(std::min(from.x(), to.x()), from.y(), std::abs(to.x() - from.x()), ink.width,
                            ink.line);
  if (from.x() == to.x())
    return painter.fillRect(from.x(), std::min(from.y(), to.y()), ink.width, std::abs(to.y() - from.y()),
                            ink.line);
  const Smooth smooth(painter, pen_of(ink), Qt::NoBrush);
  painter.drawLine(from, to);
}

void outline(QPainter& painter, DrawingObject::Kind kind, const QRect& place, QSize corners, const Ink& ink) {
  if (kind == DrawingObject::Kind::Rectangle) {
    // The fill covers the whole place, so the frame has to be drawn after it.
    if (ink.fill.alpha() != 0) painter.fillRect(place, ink.fill);
    if (ink.line.alpha() != 0) frame(painter, place, ink.width, ink.line, ink.line);
    return;
  }
  const Smooth smooth(painter, pen_of(ink), ink.fill.alpha() == 0 ? QBrush() : QBrush(ink.fill));
  // A pen is centred on its path. With a width of 3, the path moves inwards by 1.5, and the line's
  // outer side meets the edge of `place`.
  const double half = ink.width / 2.0;
  const QRectF inside = QRectF(place).adjusted(half, half, -half, -half);
  if (kind == DrawingObject::Kind::Ellipse) return painter.drawEllipse(inside);
  // `corners` holds whole diameters, but Qt takes radii.
  painter.drawRoundedRect(inside, corners.width() / 2.0, corners.height() / 2.0);
}

QRect with_border(DrawingObject::Border border, const QRect& cell, int dot) {
  using enum DrawingObject::Border;
  if (border == Box) return cell.adjusted(-dot, -dot, dot, dot);
  if (border != Lowered && border != Raised) return cell;
  // With a `dot` of 2, a cell of 100 by 20 grows to 112 by 28.
  return cell.adjusted(-3 * dot, -2 * dot, 3 * dot, 2 * dot);
}

void border(QPainter& painter, DrawingObject::Border border, const QRect& cell, int dot) {
  using enum DrawingObject::Border;
  const QRect place = with_border(border, cell, dot);
  switch (border) {
    case None: return;
    case Underline:
      // QRect::bottom() is the last row inside, so a cell with rows 0 to 19 and a `dot` of 2 is
      // underlined in rows 18 and 19. The colour is that of the painter's current pen, which the
      // caller must set before.
      return painter.fillRect(cell.left(), cell.bottom() + 1 - dot, cell.width(), dot, painter.pen().color());
    case Box:
    case Lowered: return frame(painter, place, dot, edge, edge);
    case Raised: return frame(painter, place, dot, shine, edge);
  }
}

void tick_box(QPainter& painter, const QRect& place, bool ticked, const QColor& colour) {
  // All measures follow from the width: at 26 pixels the outline is 2 thick and moves inwards by
  // 1.
  const double size = place.width();
  const Smooth smooth(painter, QPen(edge, size / 13), Qt::white);
  const double half = size / 26;
  painter.drawRoundedRect(QRectF(place).adjusted(half, half, -half, -half), size / 8, size / 8);
  if (!ticked) return;
  painter.setPen(QPen(colour, size / 7, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  // Corners of the tick as fractions of the size, from the upper left of `place`.
  const QPointF tick[] = {{0.25, 0.52}, {0.43, 0.70}, {0.76, 0.30}};
  QPolygonF points;
  for (const QPointF& point : tick) points << place.topLeft() + point * size;
  painter.drawPolyline(points);
}

void radio_button(QPainter& painter, const QRect& place, bool chosen, const QColor& colour) {
  const double size = place.width();
  const Smooth smooth(painter, QPen(edge, size / 13), Qt::white);
  const double half = size / 26;
  painter.drawEllipse(QRectF(place).adjusted(half, half, -half, -half));
  if (!chosen) return;
  painter.setPen(Qt::NoPen);
  painter.setBrush(colour);
  // Leaves out 28 percent on each side, so the dot is 44 percent as wide as the button.
  const double rim = size * 0.28;
  painter.drawEllipse(QRectF(place).adjusted(rim, rim, -rim, -rim));
}

void list_arrow(QPainter& painter, const QRect& place, const QColor& colour) {
  const Smooth smooth(painter, Qt::NoPen, colour);
  const QRectF box(place);
  // The point is at the middle of the bottom, so the arrow points down.
  painter.drawPolygon(QPolygonF{box.topLeft(), box.topRight(), {box.center().x(), box.bottom()}});
}

void button_face(QPainter& painter, const QRect& place, const QColor& face, int dot) {
  const Smooth smooth(painter, QPen(edge, dot), face);
  const double half = dot / 2.0;
  painter.drawRoundedRect(QRectF(place).adjusted(half, half, -half, -half), 2 * dot, 2 * dot);
}

// `title_from` and `title_to` are positions, not distances from the frame: with x 10, width 100
// and a title from 20 to 60, the upper edge fills 10 to 19 and 60 to 109.
void group_frame(QPainter& painter, const QRect& place, int title_from, int title_to, int dot) {
  const int x = place.x(), y = place.y(), w = place.width(), h = place.height();
  painter.fillRect(x, y, title_from - x, dot, edge);
  painter.fillRect(title_to, y, x + w - title_to, dot, edge);
  painter.fillRect(x, y, dot, h, edge);
  painter.fillRect(x + w - dot, y, dot, h, edge);
  painter.fillRect(x, y + h - dot, w, dot, edge);
}

}  // namespace shapes
