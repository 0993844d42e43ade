// Breaks, aligns and cuts texts.
#include "runtime/datawindow/painting/text_box.h"

namespace {

// How many characters the width takes whole: half a letter looks like another one, and needs a clip.
qsizetype fitting(const Typeface& typeface, QStringView text, int width) {
  double x = 0;
  qsizetype count = 0;
  while (count < text.size() && (x += typeface.width(text.mid(count, 1))) <= width) ++count;
  return count;
}

// Where the line that begins at `start` ends: behind the last word that fits, or inside one that fills it
// alone.
qsizetype end_of_line(const Typeface& typeface, QStringView text, qsizetype start, int width) {
  double x = 0;
  qsizetype blank = -1;
  for (qsizetype i = start; i < text.size(); ++i) {
    x += typeface.width(text.mid(i, 1));
    if (text[i].isSpace()) {
      blank = i;
    } else if (x > width) {
      return blank > start ? blank : std::max(i, start + 1);
    }
  }
  return text.size();
}

}  // namespace

std::vector<QStringView> TextBox::lines(const Typeface& typeface, QStringView text) const {
  std::vector<QStringView> lines;
  for (QStringView paragraph : text.split(u'\n')) {
    if (paragraph.endsWith(u'\r')) paragraph.chop(1);
    qsizetype start = 0;
    if (wraps) {
      for (qsizetype end;
           (end = end_of_line(typeface, paragraph, start, place.width())) < paragraph.size();) {
        lines.push_back(paragraph.mid(start, end - start));
        start = end + (paragraph[end].isSpace() ? 1 : 0);
      }
    }
    lines.push_back(paragraph.mid(start));
  }
  return lines;
}

void TextBox::draw(QPainter& painter, const Typeface& typeface, QStringView text) const {
  if (text.isEmpty()) return;
  if (!wraps && !text.contains(u'\n')) return draw_line(painter, typeface, text, place.top());

  int top = place.top();
  for (const QStringView line : lines(typeface, text)) {
    // The last line may touch the edge, never stand outside.
    if (top > place.top() && top + typeface.line_height() * 3 / 4 > place.bottom()) break;
    draw_line(painter, typeface, line, top);
    top += typeface.line_height();
  }
}

void TextBox::draw_line(QPainter& painter, const Typeface& typeface, QStringView line, int top) const {
  const int base = top + typeface.ascent();
  if (line.contains(u'\t')) {
    int x = 0;
    for (const QStringView part : line.split(u'\t')) {
      typeface.draw(painter, {place.left() + x, base}, part);
      x = (x + int(typeface.width(part)) + tab) / tab * tab;
    }
    return;
  }

  const int width = qRound(typeface.width(line));
  const int room = place.width() - width;
  if (room >= 0) {
    const int indent = alignment & Qt::AlignRight ? room : alignment & Qt::AlignHCenter ? room / 2 : 0;
    return typeface.draw(painter, {place.left() + indent, base}, line);
  }
  if (alignment & Qt::AlignRight) {
    // An amount, mostly. Cut, it would be another amount: it is squeezed.
    painter.save();
    painter.translate(place.left(), base);
    painter.scale(double(place.width()) / width, 1);
    typeface.draw(painter, {0, 0}, line);
    painter.restore();
  } else {
    typeface.draw(painter, {place.left(), base}, line.left(fitting(typeface, line, place.width())));
  }
}
