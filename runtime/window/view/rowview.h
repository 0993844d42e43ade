// Shows rows one below the other. The header stays at the top and the footer at the bottom. Between them, the
// view scrolls by whole rows, so that only visible rows take time, even among a million. A form shows one
// record at a time.
#pragma once

#include <vector>

#include "runtime/window/view/view.h"

class RowView : public View {
 public:
  explicit RowView(const DataStore& store);

  void refresh() override;
  void resize(QSize area, int zoom) override;
  Bar across() override;
  Bar down() override;
  void scroll(int across, int down) override;
  int position_of(int row) override;
  int first_row() override;
  int last_row() override;
  Spot at(QPoint point) override;
  QRect place_of(int row, const DrawingObject& object) override { return look(row, object).place; }
  void draw(QPainter& painter) override;

  int row_at(int position) { return position / steps() + 1; }  // the first row in view at this position
  // Returns the nearest positions of both scroll bars at which this field of a visible row is in view.
  QPoint position_of(int row, const DrawingObject& field);
  // Returns the look of a cell, with its place in the visible area. The place is empty if the row is out of
  // view.
  BandPainter::Look look(int row, const DrawingObject& object);
  int needed_height(int row) { return bands().needed_height(row); }  // in layout units
  QRect place_of(int row);  // as wide as the area; empty if the row is out of view

 private:
  // A band as it stands on the screen.
  struct Strip {
    Band::Kind band;
    int row, top, height;
  };

  int height_of(Band::Kind band) const;
  int top_of_rows() const { return height_of(Band::Header); }
  int room_for_rows() const;
  bool shows_one_record() const;
  bool begins_block(int group, int row) const;
  int height_with_groups(int row) const;
  int steps();
  void add_row(std::vector<Strip>& strips, int row, int& top) const;
  const std::vector<Strip>& strips();
  std::optional<Strip> strip(int row, Band::Kind band);  // none while it is out of view
  QPoint units(QPoint pixels) const { return {int(pixels.x() / scale_.x), int(pixels.y() / scale_.y)}; }
  BandPainter& bands();

  const DataStore& store_;
  std::optional<BandPainter> painter_;  // made anew when properties have changed
  Scale scale_;
  QSize area_;
  int left_ = 0;   // pixels scrolled out at the left
  int first_ = 1;  // the first row in view
  int step_ = 0;   // steps scrolled within a row that is higher than the area
  std::vector<Strip> strips_;
  std::optional<Bar> down_;
  std::optional<int> steps_;  // scroll positions of each row: several if rows are higher than the area
};
