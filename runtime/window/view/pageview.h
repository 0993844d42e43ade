// A report as it will lie on paper: page under page, with rulers along the edges.
#pragma once

#include "runtime/datawindow/pages.h"
#include "runtime/window/view/view.h"

class PageView : public View {
 public:
  PageView(const DataStore& store, const PrintProperties& properties, bool rulers);

  void refresh() override;
  void resize(QSize area, int zoom) override;
  Bar across() override;
  Bar down() override;
  void scroll(int across, int down) override;
  int position_of(int row) override;
  int first_row() override;
  int last_row() override;
  Spot at(QPoint point) override;
  QRect place_of(int row, const DrawingObject& object) override;
  void draw(QPainter& painter) override;

 private:
  Pages& pages();
  int page();  // the page in the middle of the area
  int page_count();
  QSize page_size();  // in pixels
  int pitch();        // from the top of one page to the next
  int position_of_page(int page) { return (page - 1) * pitch(); }
  QPoint corner(int page);
  void draw_rulers(QPainter& painter);

  const DataStore& store_;
  const PrintProperties& properties_;
  std::unique_ptr<Pages> pages_;
  bool rulers_;
  Scale scale_;
  QSize area_;  // the visible area without the rulers
  QPoint scrolled_;
};
