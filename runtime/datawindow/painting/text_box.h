// Draws a text in a box, aligned and, if asked, broken into lines. An amount that is too wide is squeezed,
// and so is every text on paper. On the screen, other texts end in "…".
#pragma once

#include <QPainter>
#include <QRect>
#include <QStringView>
#include <vector>

#include "runtime/datawindow/painting/typeface.h"

struct TextBox {
  QRect place;
  Qt::Alignment alignment = Qt::AlignLeft;
  bool wraps = false;  // at blanks; a line break in the text always begins a new line
  int tab = 48;        // distance of the tab stops
  bool squeezes = false;

  std::vector<QStringView> lines(const Typeface& typeface, QStringView text) const;
  void draw(QPainter& painter, const Typeface& typeface, QStringView text) const;
  // Draws a text that was broken into lines at another scale. Squeezes lines that are too wide.
  void draw(QPainter& painter, const Typeface& typeface, const std::vector<QStringView>& lines) const;

 private:
  void draw_squeezed(QPainter& painter, const Typeface& typeface, QStringView line, QPoint base) const;
  void draw_line(QPainter& painter, const Typeface& typeface, QStringView line, int top) const;
};
