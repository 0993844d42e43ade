// Draws the bands of a DataWindow row by row: the one renderer of screen, preview, paper and PDF.
#pragma once

#include <QFont>
#include <QPainter>
#include <QPoint>
#include <memory>

#include "runtime/datawindow/store.h"

// Converts layout units to device pixels. One inch has 438.86 units across and 384 down.
struct Scale {
  double x = 7.0 / 32, y = 0.25;  // pixels per layout unit, at 96 dots per inch and 100 percent
  static Scale of(double dots_per_inch, int percent = 100) {
    return {7.0 / 32 * dots_per_inch / 96 * percent / 100, 0.25 * dots_per_inch / 96 * percent / 100};
  }
  int across(int units) const { return int(units * x + (units < 0 ? -0.5 : 0.5)); }
  int down(int units) const { return int(units * y + (units < 0 ? -0.5 : 0.5)); }
  // Rounds each edge rather than the width, so that neighbouring objects touch at every scale.
  QRect place(QPoint origin, int x, int y, int width, int height) const {
    const QPoint from = origin + QPoint(across(x), down(y)),
                 to = origin + QPoint(across(x + width), down(y + height));
    return QRect(from, to - QPoint(1, 1));
  }
  bool operator==(const Scale&) const = default;
};

// Create a new painter after the definition has changed: a painter keeps the old one. Rows and values are
// read again at each drawing, except those of graphs.
class BandPainter {
 public:
  // On paper, the desktop's text and background colours are black and white.
  enum class Surface { Screen, Paper };
  explicit BandPainter(const DataStore& store, Surface surface = Surface::Screen);
  ~BandPainter();

  // Draws one band for a row (0 = there is none) with its top left corner at `origin`, in device pixels.
  void draw(QPainter& painter, QPoint origin, const Scale& scale, Band::Kind band, int row, int page = 1,
            int page_count = 1);
  // From now on, draws only objects that are at least partly between these x positions, in layout units:
  // those on one sheet of a wide page. Leaves out texts that begin left of `headings`, because
  // show_headings() draws them.
  void show_only(int from_x, int to_x, int headings = 0);
  // From now on, draws only the objects that begin in the leftmost `width`: the row headings that each sheet
  // of a wide crosstab repeats. Texts that end further right, such as a company's name, aren't cut.
  void show_headings(int width);
  // From now on, draws all coloured texts in black: a printer without colours would print small grey letters
  // as a few dots.
  void use_black_ink();
  // Returns the topmost object at a point of a band; null if there is none.
  const DrawingObject* object_at(Band::Kind band, QPoint units, int row) const;
  int width() const;  // where the rightmost object ends, in layout units
  // The height of a band for a row, in layout units. In a report that cuts no text (Definition::is_whole), it
  // grows with the row's wrapped texts.
  int height(Band::Kind band, int row);

  // Where a row's cell is and what it looks like, for the editor that covers it.
  struct Look {
    // In pixels from the band's top left corner: the cell, its text, and the arrow of a drop-down list.
    QRect place, text, arrow;
    QFont font;
    QColor colour, background;  // `background` is transparent if nothing is drawn behind the text
  };
  Look look(const DrawingObject& object, int row, const Scale& scale) const;
  // The height in layout units at which a row's detail band shows all wrapped texts in full.
  int needed_height(int row) const;
  // Returns which radio button or tick box is at a point of the object, in pixels; -1 if there is none.
  int choice_at(const DrawingObject& object, QPoint point, const Scale& scale = {}) const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};
