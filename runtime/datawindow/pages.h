// A report cut into pages: where each band stands, and on how many sheets of paper.
#pragma once

#include <QPainter>
#include <QPoint>
#include <QSize>
#include <memory>

#include "runtime/datawindow/band_painter.h"
#include "runtime/datawindow/printing.h"

// The pages of the rows as they are when it is made: make a new one when rows, values or definition have
// changed. The print properties that matter are orientation and scale. A page may be wider than the paper;
// what a reader knows by its number, on paper and in the choice of what to print, is the sheet.
class Pages {
 public:
  explicit Pages(const DataStore& store, const PrintProperties& properties = {});
  ~Pages();

  int count() const;  // at least 1
  int page_of(int row) const;
  int first_row(int page) const;  // of the detail lines; 0 when the page shows none
  int last_row(int page) const;
  QSize size() const;   // of a page with its margins, all its sheets side by side, in layout units
  int sheets() const;   // of paper that one page takes
  QSize sheet() const;  // of one of them
  int sheet_count() const { return count() * sheets(); }
  int first_sheet(int page) const { return (page - 1) * sheets() + 1; }  // its number
  bool is_landscape() const;

  void use_black_ink();  // for the texts, on a printer without colours
  // Draws one page with its top left corner at the painter's origin.
  void draw(QPainter& painter, const Scale& scale, int page);
  void draw_sheet(QPainter& painter, const Scale& scale, int number);
  // What stands at a place of the page: the row, 0 outside the detail lines, and the object.
  struct Spot {
    int row = 0;
    const DrawingObject* object = nullptr;
  };
  Spot at(int page, QPoint units) const;
  // The opposite, for an object of a row's own band: its place on the row's page, in device pixels.
  QRect place_of(int row, const DrawingObject& object, const Scale& scale) const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};
