// Draws a graph as a line from month to month.
#include <cmath>

#include "runtime/datawindow/graph.h"
#include "runtime/datawindow/painting/text_box.h"

namespace {

// Draws the graph from the outside in: it first chooses the marks of the value axis, then measures
// their labels and those of the categories, and gives the curve the space that remains. `Steps`
// supplies both the range and the texts of the marks, so grid, labels and points share one scale.
// The grid is painted before the curve, which therefore lies on top.
const QColor ink(64, 64, 64), grid(225, 225, 225), axis(150, 150, 150), curve(31, 95, 153);

// The marks of the value axis: round numbers that enclose all points and zero. Their step is at least 1, or
// 0.01 if a point has cents, because there is no half document or cent.
struct Steps {
  double from = 0, to = 1, step = 1;

  Steps(const std::vector<GraphPoint>& points, int wanted) {
    double lowest = 0, highest = 0, finest = 1;
    for (const GraphPoint& point : points) {
      if (point.value != point.value.whole()) finest = 0.01;
      lowest = std::min(lowest, point.value.approximate());
      highest = std::max(highest, point.value.approximate());
    }
    // Without any amount but zero the range would be empty, and height_of() would divide by 0.
    if (lowest == highest) highest = 1;
    const double rough = std::max(finest, (highest - lowest) / std::max(1, wanted));
    const double power = std::pow(10, std::floor(std::log10(rough)));
    // Rounds the step up to 1, 2, 5 or 10 times a power of ten. For amounts up to 730 and 5 wanted
    // steps, 146 becomes 200, and the axis runs from 0 to 800 in four steps.
    step = power * (rough <= power ? 1 : rough <= 2 * power ? 2 : rough <= 5 * power ? 5 : 10);
    from = std::floor(lowest / step) * step;
    to = std::ceil(highest / step) * step;
  }
  // Rounded, because a division of fractions such as 0.01 may come out just below the whole
  // number.
  int count() const { return int(std::lround((to - from) / step)); }
  QString label(int index) const {
    static const Format whole("#,##0"), fine("#,##0.00");
    // Goes through whole hundredths, so that the inexact sum doesn't show in the label.
    const auto hundredths = std::llround((from + index * step) * 100);
    return (step < 1 ? fine : whole).apply(Decimal::scaled(hundredths, 2));
  }
};

// Draws a text with its middle at `centre`. If it is turned, it is read upwards.
void draw_label(const GraphCanvas& canvas, const Typeface& typeface, QPointF centre, const QString& text,
                int angle) {
  const int width = qRound(typeface.width(text));
  canvas.painter.save();
  canvas.painter.translate(qRound(centre.x()), qRound(centre.y()));
  // Qt turns clockwise for positive angles, hence the minus.
  canvas.painter.rotate(-angle);
  typeface.draw(canvas.painter, {-width / 2, typeface.ascent() - typeface.line_height() / 2}, text);
  canvas.painter.restore();
}

int widest(const Typeface& typeface, const std::vector<QString>& texts) {
  double width = 0;
  for (const QString& text : texts) width = std::max(width, typeface.width(text));
  return qRound(width);
}

}  // namespace

void draw_line_graph(const GraphCanvas& canvas, const Graph& graph, const std::vector<GraphPoint>& points) {
  QPainter& painter = canvas.painter;
  const Typeface& small = canvas.typefaces.get({graph.label_size});
  const Typeface& titles = canvas.typefaces.get({8});
  const double space = 6 * canvas.dot;

  // Wants a mark about every 40 dots, so a height of 200 dots asks for 5.
  const Steps steps(points, int(canvas.place.height() / (40 * canvas.dot)));
  std::vector<QString> amounts, categories;
  for (int i = 0; i <= steps.count(); ++i) amounts.push_back(steps.label(i));
  for (const GraphPoint& point : points) categories.push_back(graph.label.apply(point.category));
  const bool is_turned = graph.label_angle != 0;
  // A turned label needs its length as height, so the longest one decides.
  const int label_height = is_turned ? widest(small, categories) : small.line_height();

  QRectF area = canvas.place;
  // Half a line is added at the top because the highest mark's label is centred on its line and
  // rises above it.
  area.adjust(space, space + small.line_height() / 2.0, -2 * space, -space);
  if (!graph.category_axis.isEmpty()) area.setBottom(area.bottom() - titles.line_height() - space);
  if (!graph.value_axis.isEmpty()) area.setLeft(area.left() + titles.line_height() + space);
  area.adjust(widest(small, amounts) + space, 0, 0, -label_height - space);

  const auto height_of = [&](double value) {
    // Painter coordinates grow downwards, so larger values get a smaller y.
    return area.bottom() - (value - steps.from) / (steps.to - steps.from) * area.height();
  };
  const auto rule = [&](double y, const QColor& colour) {
    painter.fillRect(QRectF(area.left(), std::round(y), area.width(), std::max(1.0, std::round(canvas.dot))),
                     colour);
  };

  painter.save();
  painter.setPen(ink);
  for (int i = 0; i <= steps.count(); ++i) {
    const double value = steps.from + i * steps.step, y = height_of(value);
    // Zero is recognised with a tolerance of half a step, since the computed value may miss it
    // slightly.
    rule(y, std::abs(value) < steps.step / 2 ? axis : grid);
    const QString& label = amounts[std::size_t(i)];
    draw_label(canvas, small, {area.left() - space - small.width(label) / 2, y}, label, 0);
  }

  // Every point stands in the middle of a column of this width. Without points, the 1 prevents a
  // division by 0.
  const double pitch = area.width() / double(std::max<std::size_t>(1, points.size()));
  const auto place_of = [&](std::size_t i) {
    return QPointF(area.left() + (double(i) + 0.5) * pitch, height_of(points[i].value.approximate()));
  };
  // Leaves out labels that would overlap.
  const double label_width = is_turned ? small.line_height() : widest(small, categories) + space;
  // Labels of 50 pixels at a pitch of 20 give 3, so points 0, 3 and 6 are labelled.
  const auto every = std::size_t(std::max(1.0, std::ceil(label_width / pitch)));
  for (std::size_t i = 0; i < points.size(); i += every)
    draw_label(canvas, small, {place_of(i).x(), area.bottom() + space + label_height / 2.0}, categories[i],
               graph.label_angle);

  const double title_line = titles.line_height() / 2.0;
  draw_label(canvas, titles, {area.center().x(), canvas.place.bottom() - space - title_line},
             graph.category_axis, 0);
  draw_label(canvas, titles, {canvas.place.left() + space + title_line, area.center().y()}, graph.value_axis,
             90);

  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(QPen(curve, 2 * canvas.dot, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  QPolygonF line;
  for (std::size_t i = 0; i < points.size(); ++i) line << place_of(i);
  painter.drawPolyline(line);
  painter.setPen(Qt::NoPen);
  painter.setBrush(curve);
  // The dots shrink when the points are close together, so that neighbours don't merge.
  const double radius = std::min(3 * canvas.dot, pitch / 3);
  for (const QPointF& point : line) painter.drawEllipse(point, radius, radius);
  painter.restore();
}
