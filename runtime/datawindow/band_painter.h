// Draws the bands of a DataWindow row by row: the one renderer of screen, preview, paper and PDF.
#pragma once

#include <QFont>
#include <QPainter>
#include <QPoint>
#include <memory>

#include "runtime/datawindow/store.h"

// Layout units to device pixels. One inch is 438.86 units across and 384 down.
struct Scale {
  double x = 7.0 / 32, y = 0.25;  // 96 dots per inch, 100 percent
  static Scale of(double dots_per_inch, int percent = 100) {
    return {7.0 / 32 * dots_per_inch / 96 * percent / 100, 0.25 * dots_per_inch / 96 * percent / 100};
  }
  int across(int units) const { return int(units * x + (units < 0 ? -0.5 : 0.5)); }
  int down(int units) const { return int(units * y + (units < 0 ? -0.5 : 0.5)); }
  // Neighbours share their edges at every scale.
  QRect place(QPoint origin, int x, int y, int width, int height) const {
    const QPoint from = origin + QPoint(across(x), down(y)),
                 to = origin + QPoint(across(x + width), down(y + height));
    return QRect(from, to - QPoint(1, 1));
  }
  bool operator==(const Scale&) const = default;
};

// It knows the definition as it was when the painter was made: make a new one when that has changed. Rows and
// values are read anew at each drawing.
class BandPainter {
 public:
  // On paper, the desktop's text and background colours are black and white.
  enum class Surface { Screen, Paper };
  explicit BandPainter(const DataStore& store, Surface surface = Surface::Screen);
  ~BandPainter();

  // Draws one band for a row (0 = there is none) with its top left corner at `origin`, in device pixels.
  void draw(QPainter& painter, QPoint origin, const Scale& scale, Band::Kind band, int row, int page = 1,
            int page_count = 1);
  // Leaves out, from now on, whatever lies wholly outside these units, and texts that begin in the headings.
  void show_only(int from_x, int to_x, int headings = 0);
  // Only the headings at the left, with their texts whole, however far they reach: a company's name among
  // them.
  void show_headings(int width);
  // For a printer without colours, which makes grey letters of a few dots: they are black from now on.
  void use_black_ink();
  // The object at a place in a band, topmost first; null when there is none.
  const DrawingObject* object_at(Band::Kind band, QPoint units, int row) const;
  int width() const;  // of the layout, in units
  // The units down that a band takes for a row: in a whole report more than its own, as its wrapped texts
  // need.
  int height(Band::Kind band, int row);

  // How a cell stands and looks in a row, for the editor that is laid over it.
  struct Look {
    // In pixels from the band's top left corner: the cell, its text, and the arrow where it drops a list
    // down.
    QRect place, text, arrow;
    QFont font;
    QColor colour, background;  // transparent when nothing is drawn behind the text
  };
  Look look(const DrawingObject& object, int row, const Scale& scale) const;
  // The units down that a row's detail lines take with every wrapped text in full.
  int needed_height(int row) const;
  // Which radio button or tick box stands at a place within the object, in pixels; -1 beside them.
  int choice_at(const DrawingObject& object, QPoint point, const Scale& scale = {}) const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};
