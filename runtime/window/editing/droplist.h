// The window of a drop-down list. The keyboard stays with the cell's editor, which selects the row in the
// list.
#pragma once

#include <QAbstractScrollArea>
#include <functional>

#include "runtime/window/view/rowview.h"

class DropList : public QAbstractScrollArea {
 public:
  DropList(QWidget* editor, DataStore& rows);

  void open(int row);
  void mark(int row);  // selects the row that the field shows; 0 = none
  int rows_in_view() { return std::max(1, view_.last_row() - view_.first_row()); }

  std::function<void(int row)> on_chosen;

 protected:
  bool event(QEvent* event) override;
  void paintEvent(QPaintEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void scrollContentsBy(int dx, int dy) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;

 private:
  QSize wanted_size() const;
  int row_at(QPoint point);  // at a point of the viewport; 0 if there is none

  QWidget* editor_;
  DataStore& rows_;
  RowView view_;
};
