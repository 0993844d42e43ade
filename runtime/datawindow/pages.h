// Divides a report into pages: where each band is printed, and how many sheets of paper a page takes.
#pragma once

#include <QPainter>
#include <QPoint>
#include <QSize>
#include <memory>

#include "runtime/datawindow/band_painter.h"
#include "runtime/datawindow/printing.h"

// The pages are laid out only once: create a new object when rows, values or definition have changed. The
// layout depends only on two of the print properties: orientation and scale. A page that is wider than the
// paper takes several sheets side by side. On paper, and when the user chooses what to print, the sheets are
// numbered, not the pages.
class Pages {
 public:
  explicit Pages(const DataStore& store, const PrintProperties& properties = {});
  ~Pages();

  int count() const;  // at least 1
  int page_of(int row) const;
  int first_row(int page) const;  // the page's first detail line; 0 if it has none
  int last_row(int page) const;
  QSize size() const;   // the size of a page: all its sheets side by side, with margins, in layout units
  int sheets() const;   // how many sheets of paper one page takes
  QSize sheet() const;  // the size of one sheet
  int sheet_count() const { return count() * sheets(); }
  int first_sheet(int page) const { return (page - 1) * sheets() + 1; }  // counted through all pages
  bool is_landscape() const;

  void use_black_ink();  // for texts, on a printer without colours
  // Draws one page with its top left corner at the painter's origin.
  void draw(QPainter& painter, const Scale& scale, int page);
  void draw_sheet(QPainter& painter, const Scale& scale, int number);
  // What is at a point of a page: the row (0 outside the detail lines) and the object.
  struct Spot {
    int row = 0;
    const DrawingObject* object = nullptr;
  };
  Spot at(int page, QPoint units) const;
  // Returns where an object is drawn for a row, in device pixels from the top left corner of the row's page.
  QRect place_of(int row, const DrawingObject& object, const Scale& scale) const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};
