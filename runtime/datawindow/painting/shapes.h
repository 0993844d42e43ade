// Draws what isn't text in a DataWindow: lines and frames, borders of cells, ticks and buttons. All places
// are in device pixels; `dot` is the size of one screen pixel at 100 percent.
#pragma once

#include <QPainter>

#include "runtime/datawindow/definition.h"

namespace shapes {

struct Ink {
  QColor line, fill;  // transparent = none
  int width = 1;      // the line's thickness in device pixels
};

void line(QPainter& painter, QPoint from, QPoint to, const Ink& ink);
void outline(QPainter& painter, DrawingObject::Kind kind, const QRect& place, QSize corners, const Ink& ink);

// The border is outside the cell, so that its text stays level with texts without a border.
void border(QPainter& painter, DrawingObject::Border border, const QRect& cell, int dot);
QRect with_border(DrawingObject::Border border, const QRect& cell, int dot);

void tick_box(QPainter& painter, const QRect& place, bool ticked, const QColor& colour);
void radio_button(QPainter& painter, const QRect& place, bool chosen, const QColor& colour);
void list_arrow(QPainter& painter, const QRect& place, const QColor& colour);
void button_face(QPainter& painter, const QRect& place, const QColor& face, int dot);
// A frame whose upper edge leaves room for the title.
void group_frame(QPainter& painter, const QRect& place, int title_from, int title_to, int dot);

}  // namespace shapes
