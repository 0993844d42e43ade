// Breaks, aligns, squeezes and shortens texts.
#include "runtime/datawindow/painting/text_box.h"

#include <cmath>

namespace {

constexpr int narrowest = 45;  // percent of a text's width: squeezed more, the text can't be read
constexpr QChar dots = u'…';

// Returns how many whole characters fit in the width. Half a letter would look like another one, and need
// clipping.
qsizetype fitting(const Typeface& typeface, QStringView text, int width) {
  double x = 0;
  qsizetype count = 0;
  while (count < text.size() && (x += typeface.width(text.mid(count, 1))) <= width) ++count;
  return count;
}

// Returns where the line that begins at `start` ends: after the last word that fits, or inside a word that is
// too long for a line.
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
  draw(painter, typeface, lines(typeface, text));
}

void TextBox::draw(QPainter& painter, const Typeface& typeface, const std::vector<QStringView>& lines) const {
  // Squeezes lines that are too wide, and cuts nothing: the text may have been broken at another scale.
  TextBox whole = *this;
  whole.squeezes |= wraps;
  int top = place.top();
  for (std::size_t i = 0; i < lines.size(); ++i, top += typeface.line_height()) {
    // If less than 3/4 of the next line would fit, this line is the last, and takes the rest of the text.
    const bool is_last = top + typeface.line_height() * 7 / 4 > place.bottom();
    if (!is_last || i + 1 == lines.size()) {
      whole.draw_line(painter, typeface, lines[i], top);
      continue;
    }
    const QStringView rest(lines[i].begin(), lines.back().end());
    return draw_line(painter, typeface, rest.toString().simplified(), top);
  }
}

void TextBox::draw_squeezed(QPainter& painter, const Typeface& typeface, QStringView line,
                            QPoint base) const {
  painter.save();
  painter.translate(base);
  painter.scale(place.width() / typeface.width(line), 1);
  typeface.draw(painter, {0, 0}, line);
  painter.restore();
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
  const int gap = alignment & Qt::AlignRight ? typeface.line_height() / 4 : 0;
  if (room >= gap) {
    const int indent = alignment & Qt::AlignRight ? room : alignment & Qt::AlignHCenter ? room / 2 : 0;
    return typeface.draw(painter, {place.left() + indent, base}, line);
  }
  const QPoint start(place.left(), base);
  if (alignment & Qt::AlignRight) {
    // A text that is aligned to the right is usually an amount. If it were cut, or touched the amount beside
    // it, it would look like another amount. So it is squeezed.
    TextBox apart = *this;
    apart.place.setLeft(place.left() + gap);
    return apart.draw_squeezed(painter, typeface, line, {apart.place.left(), base});
  }

  while (line.endsWith(u' ')) line.chop(1);
  if (typeface.width(line) <= place.width()) return typeface.draw(painter, start, line);
  const int longest = squeezes ? place.width() * 100 / narrowest : place.width();
  if (typeface.width(line) <= longest) return draw_squeezed(painter, typeface, line, start);
  const qsizetype count =
      fitting(typeface, line, longest - int(std::ceil(typeface.width(QStringView(&dots, 1)))));
  const QString shortened = line.left(count).trimmed().toString() + dots;
  if (count == 0) return typeface.draw(painter, start, line.left(fitting(typeface, line, place.width())));
  squeezes ? draw_squeezed(painter, typeface, shortened, start) : typeface.draw(painter, start, shortened);
}
