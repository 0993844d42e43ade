// Draws a pie chart, with percentages around it and names beside it.
#include <QPainterPath>
#include <algorithm>
#include <cmath>
#include <numbers>

#include "runtime/datawindow/graph.h"
#include "runtime/datawindow/painting/text_box.h"

namespace {

const QColor ink(64, 64, 64), leader(170, 170, 170);

struct Slice {
  const GraphPoint* point;
  QColor colour;
  double from, to;  // where the slice begins and ends, in full turns clockwise from the top
  double middle() const { return (from + to) / 2; }
};

struct Pie {
  QPointF centre;
  double across, down, depth;  // horizontal and vertical radius, thickness

  QPointF edge(double turn, double beyond = 1) const {
    const double angle = turn * 2 * std::numbers::pi;
    return centre + QPointF(std::sin(angle) * across * beyond, -std::cos(angle) * down * beyond);
  }
  QRectF box() const { return {centre.x() - across, centre.y() - down, 2 * across, 2 * down}; }
};

QColor colour_of_slice(std::size_t index) {
  static const QColor colours[] = {{51, 102, 153},  {221, 132, 82}, {85, 148, 104},  {196, 78, 82},
                                   {129, 114, 179}, {147, 120, 96}, {218, 139, 195}, {140, 140, 140},
                                   {204, 185, 116}, {100, 181, 205}};
  constexpr std::size_t count = std::size(colours);
  return colours[index % count].lighter(100 + 18 * int(index / count % 4));
}

std::vector<Slice> slices_of(const std::vector<GraphPoint>& points) {
  double whole = 0, before = 0;
  for (const GraphPoint& point : points) whole += std::max(0.0, point.value.approximate());
  std::vector<Slice> slices;
  for (const GraphPoint& point : points) {
    const double value = point.value.approximate();
    if (value <= 0) continue;
    slices.push_back({&point, colour_of_slice(slices.size()), before / whole, (before + value) / whole});
    before += value;
  }
  return slices;
}

// Removes the smallest slices or labels until only `room` of them are left.
template <class T, class Amount>
void drop_smallest(std::vector<T>& items, std::size_t room, Amount amount) {
  while (items.size() > room) items.erase(std::ranges::min_element(items, {}, amount));
}

// The pie is seen obliquely from above, so its lower half shows the rim.
void draw_slices(QPainter& painter, const Pie& pie, const std::vector<Slice>& slices) {
  painter.setPen(QPen(Qt::white, pie.depth / 12));
  for (const Slice& slice : slices) {
    const double from = std::max(slice.from, 0.25), to = std::min(slice.to, 0.75);
    if (from >= to) continue;
    const double start = 90 - from * 360, span = -(to - from) * 360;
    QPainterPath rim(pie.edge(from));
    rim.arcTo(pie.box(), start, span);
    rim.lineTo(pie.edge(to) + QPointF(0, pie.depth));
    rim.arcTo(pie.box().translated(0, pie.depth), start + span, -span);
    rim.closeSubpath();
    painter.setBrush(slice.colour.darker(135));
    painter.drawPath(rim);
  }
  for (const Slice& slice : slices) {
    painter.setBrush(slice.colour);
    if (slices.size() == 1)
      painter.drawEllipse(pie.box());
    else
      painter.drawPie(pie.box(), qRound((90 - slice.from * 360) * 16),
                      -qRound((slice.to - slice.from) * 360 * 16));
  }
}

struct Label {
  const Slice* slice;
  QString text;
  double beside;  // the y of its slice, where the label would be if it were alone
  double y;       // the y of the label's middle, set by spread()
};

// Moves labels apart, first downwards from the top, then upwards from the bottom.
void spread(std::vector<Label>& labels, double top, double bottom, double pitch) {
  double free = top + pitch / 2;
  for (Label& label : labels) free = (label.y = std::max(label.beside, free)) + pitch;
  free = bottom - pitch / 2;
  for (auto label = labels.rbegin(); label != labels.rend(); ++label)
    free = (label->y = std::min(label->y, free)) - pitch;
}

// Removes the labels of the smallest slices until each remaining label is near its slice. Otherwise many thin
// slices would push the labels away, and the lines to the labels would cross.
void keep_near(std::vector<Label>& labels, double top, double bottom, double pitch) {
  const auto size = [](const Label& label) { return label.slice->point->value; };
  const auto is_far = [&](const Label& label) { return std::abs(label.y - label.beside) > 3 * pitch; };
  drop_smallest(labels, std::size_t((bottom - top) / pitch), size);
  std::ranges::sort(labels, {}, &Label::beside);
  spread(labels, top, bottom, pitch);
  while (std::ranges::any_of(labels, is_far)) {
    drop_smallest(labels, labels.size() - 1, size);
    spread(labels, top, bottom, pitch);
  }
}

void draw_percentages(const GraphCanvas& canvas, const Graph& graph, const Pie& pie,
                      const std::vector<Slice>& slices, const Decimal& total) {
  if (!(total > 0)) return;  // a total of 0 or less has no percentages
  const Typeface& typeface = canvas.typefaces.get({graph.label_size});
  std::vector<Label> right, left;
  for (const Slice& slice : slices)
    (slice.middle() < 0.5 ? right : left)
        .push_back(
            {&slice, graph.label.apply(slice.point->value / total), pie.edge(slice.middle(), 1.15).y(), 0});

  const double space = 4 * canvas.dot, reach = pie.across + 16 * canvas.dot;
  for (std::vector<Label>* side : {&right, &left}) {
    keep_near(*side, canvas.place.top(), canvas.place.bottom(), typeface.line_height());
    for (const Label& label : *side) {
      const bool is_right = side == &right;
      const QPointF start = pie.edge(label.slice->middle());
      const QPointF end(pie.centre.x() + (is_right ? reach : -reach), label.y);
      canvas.painter.setPen(QPen(leader, std::max(1.0, canvas.dot * 0.75)));
      canvas.painter.drawPolyline(QPolygonF{start, pie.edge(label.slice->middle(), 1.06), end});
      canvas.painter.setPen(ink);
      const int x = qRound(end.x() + (is_right ? space : -space - typeface.width(label.text)));
      const int base = qRound(label.y - typeface.line_height() / 2.0) + typeface.ascent();
      typeface.draw(canvas.painter, {x, base}, label.text);
    }
  }
}

void draw_names(const GraphCanvas& canvas, const QRect& area, std::vector<Slice> slices) {
  const Typeface& typeface = canvas.typefaces.get({8});
  const int swatch = qRound(9 * canvas.dot), indent = qRound(14 * canvas.dot), gap = indent;
  const int pitch = typeface.line_height() + qRound(2 * canvas.dot);
  const int rows = std::max(1, area.height() / pitch);
  // Only two columns of names fit beside the pie, so the smallest slices may get no name.
  drop_smallest(slices, 2 * std::size_t(rows), [](const Slice& slice) { return slice.point->value; });
  const int count = int(slices.size());
  const int top = area.center().y() - std::min(rows, count) * pitch / 2;
  canvas.painter.setPen(ink);

  // If the names in the first column are short, the second column gets more than half of the width.
  int left = area.left();
  for (int first = 0; first < count; first += rows) {
    const int end = std::min(first + rows, count), columns = (count - first + rows - 1) / rows;
    double widest = 0;
    for (int i = first; i < end; ++i)
      widest = std::max(widest, typeface.width(slices[std::size_t(i)].point->category.text()));
    const int width = std::min(indent + int(std::ceil(widest)) + gap, (area.right() - left) / columns);
    for (int i = first; i < end; ++i) {
      const Slice& slice = slices[std::size_t(i)];
      const int y = top + (i - first) * pitch;
      canvas.painter.fillRect(left, y + (typeface.line_height() - swatch) / 2, swatch, swatch, slice.colour);
      TextBox{{left + indent, y, width - indent - gap / 2, pitch}}.draw(canvas.painter, typeface,
                                                                        slice.point->category.text());
    }
    left += width;
  }
}

}  // namespace

void draw_pie_graph(const GraphCanvas& canvas, const Graph& graph, const std::vector<GraphPoint>& points) {
  const std::vector<Slice> slices = slices_of(points);
  if (slices.empty()) return;
  Decimal total;
  for (const GraphPoint& point : points) total = total + point.value;

  QRectF round = canvas.place, names = canvas.place;
  round.setWidth(round.width() * 0.52);
  names.setLeft(round.right() + 12 * canvas.dot);
  const double labels = 60 * canvas.dot;
  Pie pie{round.center(), 0, 0, 0};
  pie.across = std::min(round.width() / 2 - labels, (round.height() - labels / 2) * 0.62);
  pie.down = pie.across * 0.72;
  pie.depth = pie.across * 0.10;
  pie.centre.ry() -= pie.depth / 2;

  canvas.painter.save();
  canvas.painter.setRenderHint(QPainter::Antialiasing);
  draw_slices(canvas.painter, pie, slices);
  draw_percentages(canvas, graph, pie, slices, total);
  draw_names(canvas, names.toRect(), slices);
  canvas.painter.restore();
}
