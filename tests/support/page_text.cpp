// Collects the texts of a page with their positions.
#include "tests/support/page_text.h"

#include <QFontMetrics>
#include <QRegularExpression>
#include <algorithm>

#include "tests/support/drawn_texts.h"

// Draws one page on a surface that records its texts, then turns the records into sorted lines.
// The inner block ends the painter before the records are read. Each text is recorded with its
// baseline, so the font's ascent is subtracted to find its top, and dividing by the scale leads
// back to layout units. Sorting compares the rounded units, and texts at the same place keep the
// order in which they were drawn.
QString page_as_text(const DataStore& report, int page, const PrintProperties& properties) {
  const Scale scale = Scale::of(720);
  Pages pages(report, properties);
  DrawnTexts surface({scale.across(pages.size().width()), scale.down(pages.size().height())});
  {
    QPainter painter(&surface);
    pages.draw(painter, scale, page);
  }

  struct Line {
    int down, across;
    QString text;
  };
  std::vector<Line> lines;
  for (const DrawnText& drawn : surface.all()) {
    const double top = drawn.base.y() - QFontMetrics(drawn.font).ascent();
    const QString mark = drawn.font.bold() ? "**" : "";
    lines.push_back({qRound(top / scale.y), qRound(drawn.base.x() / scale.x), mark + drawn.text + mark});
  }
  std::stable_sort(lines.begin(), lines.end(), [](const Line& a, const Line& b) {
    return std::pair(a.down, a.across) < std::pair(b.down, b.across);
  });
  QString text;
  for (const Line& line : lines)
    text += QString("%1 %2  %3\n").arg(line.down, 4).arg(line.across, 4).arg(line.text);
  return text;
}

QString undated_page(const DataStore& report) {
  // Matches ten digits or slashes, a space, and five digits or colons. A date without a time stays
  // as it is.
  static const QRegularExpression now("[0-9/]{10} [0-9:]{5}");
  return page_as_text(report).replace(now, "(hoy)");
}
