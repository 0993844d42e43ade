// The content of a DataWindow control: rows one below the other, or the pages of a report. Positions are
// values of the two scroll bars; places are pixels of the visible area.
#pragma once

#include <QPainter>

#include "runtime/datawindow/band_painter.h"

class View {
 public:
  struct Bar {
    int last = 0;  // the highest position of the scroll bar
    int page = 1, step = 1;
  };
  struct Spot {
    int row = 0;  // 0 if no row is at this place
    const DrawingObject* object = nullptr;
  };

  virtual ~View() = default;

  // Call this after a change of the rows, their order or their look: it makes the view calculate all heights
  // and positions anew.
  virtual void refresh() = 0;
  virtual void resize(QSize area, int zoom) = 0;

  virtual Bar across() = 0;
  virtual Bar down() = 0;
  virtual void scroll(int across, int down) = 0;
  // Returns the scroll position that shows the whole row and is nearest to the present one.
  virtual int position_of(int row) = 0;

  virtual int first_row() = 0;  // the first row in view; 0 if there are no rows
  virtual int last_row() = 0;   // the last row completely in view; at least first_row()
  virtual Spot at(QPoint point) = 0;
  virtual QRect place_of(int row, const DrawingObject& object) = 0;  // empty while it is out of view

  virtual void draw(QPainter& painter) = 0;
};
