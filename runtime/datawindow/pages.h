// Draws a DataWindow's bands: the one renderer of screen, preview, paper and PDF.
#pragma once

#include <QPainter>
#include <QPoint>
#include <QSize>
#include <memory>
#include <vector>

#include "runtime/datawindow/store.h"

// Layout units to device pixels. One inch is 438.86 units across and 384 down.
struct Scale {
  double x = 7.0 / 32, y = 0.25;  // 96 dots per inch, 100 percent
  static Scale of(double dots_per_inch, int percent = 100) {
    return {7.0 / 32 * dots_per_inch / 96 * percent / 100, 0.25 * dots_per_inch / 96 * percent / 100};
  }
  int across(int units) const { return int(units * x + (units < 0 ? -0.5 : 0.5)); }
  int down(int units) const { return int(units * y + (units < 0 ? -0.5 : 0.5)); }
};

class BandPainter {
 public:
  explicit BandPainter(const DataStore& store);
  ~BandPainter();

  // Draws one band for a row (0 = there is none) with its top left corner at `origin`, in device pixels.
  void draw(QPainter& painter, QPoint origin, const Scale& scale, Band::Kind band, int row, int page = 1,
            int page_count = 1);
  // The object at a place in a band, topmost first; null when there is none.
  const DrawingObject* object_at(Band::Kind band, QPoint units, int row) const;
  int width() const;  // of the layout, in units

 private:
  struct State;
  std::unique_ptr<State> state_;
};

// A report cut into pages.
class Pages {
 public:
  explicit Pages(const DataStore& store);
  ~Pages();

  int count();  // at least 1
  int page_of(int row);
  int first_row(int page);  // 0 when the page shows none
  int last_row(int page);
  QSize size() const;   // of a page with its margins, in layout units
  int sheets() const;   // of paper that one page takes, side by side
  bool is_landscape() const;
  // Draws one page with its top left corner at the painter's origin.
  void draw(QPainter& painter, const Scale& scale, int page);
  // What stands at a place of the page: the row, 0 outside the detail lines, and the object.
  struct Spot {
    int row = 0;
    const DrawingObject* object = nullptr;
  };
  Spot at(int page, QPoint units);

 private:
  struct State;
  std::unique_ptr<State> state_;
};
