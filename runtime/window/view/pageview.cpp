// Lays the pages of a report under each other.
#include "runtime/window/view/pageview.h"

#include <QGuiApplication>
#include <QPalette>
#include <algorithm>

#include "runtime/drawing/fonts.h"

namespace {

// Draws the pages of a report as sheets of paper under each other and translates between points of
// the area and rows. The layout in pages_ is made at the first use after refresh(), while resize()
// sets the area and scale and scroll() the offset. Pages lie pitch() pixels apart, and corner()
// adds the offset and the rulers, so drawing, hit tests and places of objects all go through it.
constexpr int ruler = 18, gap = 12, step = 40;  // pixels
constexpr double units_per_centimetre_across = 438.86 / 2.54, units_per_centimetre_down = 384 / 2.54;

}  // namespace

PageView::PageView(const DataStore& store, const PrintProperties& properties, bool rulers)
    : store_(store), properties_(properties), rulers_(rulers) {}

void PageView::refresh() { pages_.reset(); }

void PageView::resize(QSize area, int zoom) {
  area_ = rulers_ ? area - QSize(ruler, ruler) : area;
  // The layout is kept, because it is measured in units and gets the scale with each call.
  scale_ = Scale::of(96, zoom);
}

// Lays the pages out at the first use after a change.
Pages& PageView::pages() {
  if (!pages_) pages_ = std::make_unique<Pages>(store_, properties_);
  return *pages_;
}

QSize PageView::page_size() {
  const QSize units = pages().size();
  return {scale_.across(units.width()), scale_.down(units.height())};
}

int PageView::pitch() { return page_size().height() + gap; }
int PageView::page_count() { return pages().count(); }

int PageView::page() {
  // With a pitch of 1000 and an area 600 high, an offset of 800 puts the middle at 1100, which is
  // page 2. The clamp needs at least one page.
  return std::clamp((scrolled_.y() + area_.height() / 2) / pitch() + 1, 1, page_count());
}

View::Bar PageView::across() {
  // Counts a gap on both sides of the page.
  return {std::max(0, page_size().width() + 2 * gap - area_.width()), area_.width(), step};
}

View::Bar PageView::down() {
  // Each pitch includes the gap below its page, and one more gap lies above the first. Three pages
  // with a pitch of 1012 are 3048 pixels high, so an area of 600 leaves 2448 to scroll.
  return {std::max(0, page_count() * pitch() + gap - area_.height()), std::max(1, area_.height() - 2 * gap),
          step};
}

void PageView::scroll(int across, int down) { scrolled_ = {across, down}; }

int PageView::position_of(int row) {
  // An object as high as the detail band serves to ask for the place of the whole row.
  DrawingObject line;
  line.height = store_.definition().heights[Band::Detail];
  const QRect place = pages().place_of(row, line, scale_);
  const int top = gap + position_of_page(pages().page_of(row)) + place.top(), bottom = top + place.height();
  if (top < scrolled_.y()) return top - gap;
  // Stays put if the row is in view, otherwise scrolls just far enough. In an area of 600 at
  // offset 500, a row that ends at 1220 needs 1220 + 12 - 600 = 632.
  return std::max(scrolled_.y(), bottom + gap - area_.height());
}

int PageView::first_row() { return pages().first_row(page()); }
int PageView::last_row() { return pages().last_row(page()); }

// A page that is narrower than the area stands in its middle.
QPoint PageView::corner(int page) {
  const int free = area_.width() - page_size().width();
  // At 24 free pixels both formulas give 12, so the page doesn't jump while the area grows. From
  // there on across() leaves nothing to scroll.
  const int left = free > 2 * gap ? free / 2 : gap - scrolled_.x();
  return QPoint(left, gap + position_of_page(page) - scrolled_.y()) +
         (rulers_ ? QPoint(ruler, ruler) : QPoint());
}

View::Spot PageView::at(QPoint point) {
  // The gap below a page counts as part of that page here, and the test of the rectangle then
  // rejects it.
  const int page = std::clamp((point.y() - corner(1).y()) / pitch() + 1, 1, page_count());
  const QPoint inside = point - corner(page);
  if (!QRect(QPoint(), page_size()).contains(inside)) return {};
  const Pages::Spot spot = pages().at(page, {int(inside.x() / scale_.x), int(inside.y() / scale_.y)});
  return {spot.row, spot.object};
}

QRect PageView::place_of(int row, const DrawingObject& object) {
  const QRect place = pages().place_of(row, object, scale_);
  const QRect shown = place.translated(corner(pages().page_of(row)));
  return place.isEmpty() || !QRect(QPoint(), area_).intersects(shown) ? QRect() : shown;
}

void PageView::draw(QPainter& painter) {
  const QPalette palette = QGuiApplication::palette();
  const QSize size = page_size();
  painter.fillRect(painter.viewport(), palette.color(QPalette::Mid));
  // Page k ends at k * pitch(), so the pages before this one are out of view. With a pitch of 1012
  // and an offset of 2500, drawing starts at page 3.
  const int first = std::max(1, scrolled_.y() / pitch() + 1);
  for (int page = first; page <= page_count(); ++page) {
    const QRect paper(corner(page), size);
    if (paper.top() > painter.viewport().bottom()) break;
    painter.fillRect(paper.translated(2, 2), palette.color(QPalette::Dark));
    painter.fillRect(paper, Qt::white);
    painter.save();
    painter.setClipRect(paper);
    painter.translate(paper.topLeft());
    pages().draw(painter, scale_, page);
    // Dashed lines show where a page that is wider than the paper will be divided.
    painter.setPen(QPen(palette.color(QPalette::Mid), 1, Qt::DashLine));
    for (int sheet = 1; sheet < pages().sheets(); ++sheet) {
      const int cut = scale_.across(sheet * pages().sheet().width());
      painter.drawLine(cut, 0, cut, size.height());
    }
    painter.restore();
  }
  // The rulers come last, because they cover what has scrolled under them.
  if (rulers_) draw_rulers(painter);
}

// In centimetres from the corner of the page.
void PageView::draw_rulers(QPainter& painter) {
  const QPalette palette = QGuiApplication::palette();
  // The rulers count from the page in the middle of the area, so their zero moves when another
  // page gets there.
  const QPoint zero = corner(page());
  painter.setFont(text_font(6));
  painter.setPen(palette.color(QPalette::ButtonText));

  const QRect top(0, 0, painter.viewport().width(), ruler), left(0, 0, ruler, painter.viewport().height());
  painter.fillRect(top, palette.color(QPalette::Button));
  painter.fillRect(left, palette.color(QPalette::Button));
  const auto mark = [&](int centimetre, QRect number, const QLine& line) {
    painter.drawLine(line);
    painter.drawText(number, Qt::AlignCenter, QString::number(centimetre));
  };
  for (int i = 0; i * units_per_centimetre_across * scale_.x <= page_size().width(); ++i) {
    const int x = zero.x() + int(i * units_per_centimetre_across * scale_.x);
    if (x >= ruler) mark(i, {x - 10, 0, 20, 11}, {x, 12, x, ruler});
  }
  for (int i = 0; i * units_per_centimetre_down * scale_.y <= page_size().height(); ++i) {
    const int y = zero.y() + int(i * units_per_centimetre_down * scale_.y);
    if (y >= ruler) mark(i, {0, y - 6, 12, 12}, {13, y, ruler, y});
  }
  // Painted last to cover the parts of numbers that reach into the corner.
  painter.fillRect(0, 0, ruler, ruler, palette.color(QPalette::Button));
}
