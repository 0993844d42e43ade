// Finds out which bands are in view, and draws them.
#include "runtime/window/view/rowview.h"

#include <QGuiApplication>
#include <QPalette>
#include <algorithm>
#include <cmath>

namespace {

// Shows rows between a fixed header and footer. From first_ and step_, strips() works out which
// bands are in view and where, and drawing, hit tests and places all use that list. A scroll
// position is (first_ - 1) * steps() + step_, where a row has several steps only if it is higher
// than the room for it. Results are kept until they go stale: scroll() drops the strips, refresh()
// also the painter and the measures. So refresh() must follow a change of the data.
constexpr int pixels_per_step = 40;  // how far one step scrolls in a record that is higher than the area
constexpr int hardly_hidden = 6;     // pixels that the control's border may cover: they need no scroll bar

}  // namespace

RowView::RowView(const DataStore& store) : store_(store) {}

void RowView::refresh() {
  painter_.reset();
  strips_.clear();
  down_.reset();
  steps_.reset();
}

void RowView::resize(QSize area, int zoom) {
  area_ = area;
  scale_ = Scale::of(96, zoom);
  // The strips, the steps and the scroll range all depend on the area and the scale.
  refresh();
}

// ---- measures

BandPainter& RowView::bands() {
  if (!painter_) painter_.emplace(store_);
  return *painter_;
}

bool RowView::shows_one_record() const { return store_.definition().kind == Definition::Kind::Form; }

int RowView::height_of(Band::Kind band) const { return scale_.down(store_.definition().heights[band]); }

int RowView::room_for_rows() const {
  // At least 1, even if header and footer fill the area.
  return std::max(1, area_.height() - height_of(Band::Header) - height_of(Band::Footer));
}

// Whether the group's value changes at this row. Finding these rows takes time, so don't call this for a
// group whose header and trailer have no height.
bool RowView::begins_block(int group, int row) const {
  if (row == 1) return true;
  const std::vector<int>& blocks = store_.blocks(group);
  // The binary search needs the first rows of the blocks in ascending order.
  return std::binary_search(blocks.begin(), blocks.end(), row);
}

int RowView::height_with_groups(int row) const {
  std::vector<Strip> strips;
  int height = 0;
  // Uses the same function as strips(), so measured and drawn heights agree. The list itself is
  // thrown away.
  add_row(strips, row, height);
  return height;
}

// Appends the row's bands and moves `top` below them. Group 1 encloses group 2, so its header
// comes first and its trailer last. If blocks begin at rows 1 and 4, row 3 gets the trailer and
// row 4 the header. The last row is tested first, so that no row beyond the end is looked up.
void RowView::add_row(std::vector<Strip>& strips, int row, int& top) const {
  const auto add = [&](Band::Kind band) {
    const int height = height_of(band);
    if (height > 0) strips.push_back({band, row, top, height});
    top += height;
  };
  const auto has = [&](Band::Kind band) { return store_.definition().heights[band] > 0; };
  const bool is_last = row == store_.row_count();

  if (has(Band::Group1Header) && begins_block(1, row)) add(Band::Group1Header);
  if (has(Band::Group2Header) && begins_block(2, row)) add(Band::Group2Header);
  add(Band::Detail);
  if (has(Band::Group2Trailer) && (is_last || begins_block(2, row + 1))) add(Band::Group2Trailer);
  if (has(Band::Group1Trailer) && (is_last || begins_block(1, row + 1))) add(Band::Group1Trailer);
}

const std::vector<RowView::Strip>& RowView::strips() {
  if (!strips_.empty() || height_of(Band::Detail) == 0) return strips_;

  // Each step moves the rows up by 40 pixels, so the first strip may begin above the visible part.
  int top = top_of_rows() - step_ * pixels_per_step;
  const int end = top_of_rows() + room_for_rows();
  // A form shows one record. Without rows, `last` is 0 and the loop adds nothing.
  const int last = shows_one_record() ? std::min(first_, store_.row_count()) : store_.row_count();
  int row = first_;
  for (; row <= last && top < end; ++row) add_row(strips_, row, top);
  // The summary appears only if the rows ended before the area did.
  if (row > last && top < end && height_of(Band::Summary) > 0)
    strips_.push_back({Band::Summary, store_.row_count(), top, height_of(Band::Summary)});
  return strips_;
}

// ---- scrolling

int RowView::steps() {
  if (!steps_) {
    const int height = shows_one_record() ? scale_.down(needed_height(1)) : height_of(Band::Detail);
    const int hidden = std::max(0, height - room_for_rows() - hardly_hidden);
    // Rounds up, so the last step reaches the end. A record of 500 pixels in a room of 400 hides
    // 94 after the allowance of 6, which makes 1 + 133 / 40 = 4 steps.
    steps_ = 1 + (hidden + pixels_per_step - 1) / pixels_per_step;
  }
  return *steps_;
}

View::Bar RowView::across() {
  const int hidden = scale_.across(bands().width()) - area_.width();
  return {hidden > hardly_hidden ? hidden : 0, area_.width(), pixels_per_step};
}

View::Bar RowView::down() {
  if (down_) return *down_;

  if (height_of(Band::Detail) == 0) return {};
  const int count = store_.row_count(), steps = this->steps();
  const Definition::Kind kind = store_.definition().kind;
  int last = std::max(1, count);
  if (steps == 1 && kind != Definition::Kind::Form && kind != Definition::Kind::Blocks) {
    // When the scroll bar is at its end, the last rows and the totals below them fill the area.
    int free = room_for_rows() - height_of(Band::Summary);
    for (last = count + 1; last > 1; --last) {
      free -= height_with_groups(last - 1);
      if (free < 0) break;
    }
    last = std::clamp(last, 1, std::max(1, count));
  }
  const int step = steps > 1 ? pixels_per_step : std::max(1, height_of(Band::Detail));
  const bool goes_to_next_record = shows_one_record() && count > 1;
  // Positions start at 0, so three records of 4 steps end at 11.
  down_ = Bar{last * steps - 1, goes_to_next_record ? 1 : std::max(1, room_for_rows() / step)};
  return *down_;
}

void RowView::scroll(int across, int down) {
  left_ = across;
  first_ = row_at(down);
  // The remainder is the step within the row: with 4 steps, position 9 is step 1 of row 3.
  step_ = down % steps();
  strips_.clear();
}

int RowView::position_of(int row) {
  const int steps = this->steps();
  const int present = (first_ - 1) * steps + step_;
  if (steps > 1 || shows_one_record()) return row == first_ ? present : (row - 1) * steps;
  if (row <= first_) return row - 1;
  if (row <= last_row()) return present;

  // Looks for the first row that puts `row` at the bottom. With a room of 100 and rows of 20, row
  // 12 needs row 8 on top, which is position 7.
  int first = row, free = room_for_rows() - height_with_groups(row);
  while (first > 1 && (free -= height_with_groups(first - 1)) >= 0) --first;
  return first - 1;
}

// Measures the field where it is drawn now, so its row must already be in view.
QPoint RowView::position_of(int row, const DrawingObject& field) {
  const QRect place = look(row, field).place;
  // Returns how far to scroll until the field is in view, or its beginning if the field is larger than the
  // area.
  const auto hidden = [](int from, int to, int room) {
    // With a room of 400, a field from 350 to 450 scrolls by 50. One from 100 to 700 scrolls by
    // 100 and not 300, which would hide its beginning.
    return from < 0 ? from : std::clamp(to - room, 0, from);
  };
  const int across = hidden(place.left(), place.right() + 1, area_.width());
  const int top = place.top() - top_of_rows(), down = hidden(top, top + place.height(), room_for_rows());
  const double turns = double(down) / pixels_per_step;
  // Rounds away from zero, because a smaller step would leave part of the field hidden: 50 pixels
  // take 2 steps. The clamp below keeps to the same record.
  const int step = step_ + int(down < 0 ? std::floor(turns) : std::ceil(turns));
  return {left_ + across, (first_ - 1) * steps() + std::clamp(step, 0, steps() - 1)};
}

int RowView::first_row() { return std::min(first_, store_.row_count()); }

int RowView::last_row() {
  const int end = top_of_rows() + room_for_rows();
  int last = first_row();
  // Counts only rows whose detail band ends within the room. If none does, the first row is
  // returned.
  for (const Strip& strip : strips())
    if (strip.band == Band::Detail && strip.top + strip.height <= end) last = strip.row;
  return last;
}

// ---- places

std::optional<RowView::Strip> RowView::strip(int row, Band::Kind band) {
  const int height = height_of(band);
  if (band == Band::Header) return Strip{band, row, 0, height};
  if (band == Band::Footer) return Strip{band, row, area_.height() - height, height};
  // There is only one summary, so it matches whatever row is asked for.
  for (const Strip& strip : strips())
    if (strip.band == band && (strip.row == row || band == Band::Summary)) return strip;
  return std::nullopt;
}

BandPainter::Look RowView::look(int row, const DrawingObject& object) {
  BandPainter::Look look = bands().look(object, row, scale_);
  const auto strip = this->strip(row, object.band);
  // The painter's places are relative to the band. They move to where the strip lies, or become
  // empty if it is out of view.
  for (QRect* part : {&look.place, &look.text, &look.arrow})
    *part = strip ? part->translated(-left_, strip->top) : QRect();
  return look;
}

QRect RowView::place_of(int row) {
  const auto strip = this->strip(row, Band::Detail);
  return strip ? QRect(0, strip->top, area_.width(), strip->height) : QRect();
}

View::Spot RowView::at(QPoint point) {
  const auto look = [&](Band::Kind band, int row, int top) {
    return Spot{band == Band::Detail ? row : 0,
                bands().object_at(band, units({point.x() + left_, point.y() - top}), row)};
  };
  // Header and footer are tested before the strips, because a scrolled strip can reach under them.
  if (point.y() < top_of_rows()) return look(Band::Header, first_row(), 0);
  if (point.y() >= area_.height() - height_of(Band::Footer))
    return look(Band::Footer, first_row(), area_.height() - height_of(Band::Footer));
  for (const Strip& strip : strips())
    if (point.y() >= strip.top && point.y() < strip.top + strip.height)
      return look(strip.band, strip.row, strip.top);
  return {};
}

// ---- drawing

void RowView::draw(QPainter& painter) {
  const int footer = height_of(Band::Footer);
  painter.save();
  // Strips may begin above the room or end below it, and must not paint over header and footer.
  // The clip is lifted before those two are drawn.
  painter.setClipRect(0, top_of_rows(), area_.width(), room_for_rows());
  for (const Strip& strip : strips()) {
    bands().draw(painter, {-left_, strip.top}, scale_, strip.band, strip.row);
    if (strip.band != Band::Detail) continue;
    if (store_.is_selected(strip.row)) {
      QColor highlight = QGuiApplication::palette().color(QPalette::Highlight);
      highlight.setAlphaF(0.35F);  // the texts stay readable in their own colours
      painter.fillRect(0, strip.top, area_.width(), strip.height, highlight);
    }
  }
  painter.restore();
  // Header and footer follow the sideways scrolling only, and take their values from the first row
  // in view.
  if (top_of_rows() > 0) bands().draw(painter, {-left_, 0}, scale_, Band::Header, first_row());
  if (footer > 0) bands().draw(painter, {-left_, area_.height() - footer}, scale_, Band::Footer, first_row());
}
