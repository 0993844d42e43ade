// Sets a text into a box: aligned, broken into lines where asked, cut where it doesn't fit.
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

  std::vector<QStringView> lines(const Typeface& typeface, QStringView text) const;
  void draw(QPainter& painter, const Typeface& typeface, QStringView text) const;

 private:
  void draw_line(QPainter& painter, const Typeface& typeface, QStringView line, int top) const;
};
