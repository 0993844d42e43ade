// Moves the points of every outline outward and writes the font anew.
#include "runtime/drawing/bold.h"

#include <QMap>
#include <QPointF>
#include <QtEndian>
#include <cmath>
#include <vector>

namespace {

// How far each side of a stroke moves outward, in 1/2048 of the font size.
constexpr double across = 75, up = 26;

template <class T>
T read(const QByteArray& data, qsizetype at) {
  return qFromBigEndian<T>(data.constData() + at);
}
template <class T>
void append(QByteArray& data, T value) {
  const T big = qToBigEndian(value);
  data.append(reinterpret_cast<const char*>(&big), sizeof big);
}
template <class T>
void replace(QByteArray& data, qsizetype at, T value) {
  qToBigEndian(value, data.data() + at);
}

using Tables = QMap<QByteArray, QByteArray>;

Tables tables_of(const QByteArray& font) {
  Tables tables;
  for (int i = 0; i < read<quint16>(font, 4); ++i) {
    const qsizetype entry = 12 + 16 * i;
    tables[font.mid(entry, 4)] = font.mid(read<quint32>(font, entry + 8), read<quint32>(font, entry + 12));
  }
  return tables;
}

QByteArray font_of(const Tables& tables) {
  const quint16 count = quint16(tables.size());
  const quint16 power = quint16(std::floor(std::log2(count)));
  QByteArray font;
  append<quint32>(font, 0x00010000);
  append<quint16>(font, count);
  append<quint16>(font, quint16(16 << power));
  append<quint16>(font, power);
  append<quint16>(font, quint16(16 * count - (16 << power)));

  QByteArray content;
  for (auto table = tables.begin(); table != tables.end(); ++table) {
    const qsizetype start = content.size();
    content += *table;
    while (content.size() % 4) content.append('\0');
    quint32 sum = 0;
    for (qsizetype at = start; at < content.size(); at += 4) sum += read<quint32>(content, at);
    font += table.key();
    append<quint32>(font, sum);
    append<quint32>(font, quint32(12 + 16 * count + start));
    append<quint32>(font, quint32(table->size()));
  }
  return font + content;
}

struct Point {
  QPointF place;
  bool on_curve = false;
};

// Thickens one closed outline: every point moves away from the ink, along the line that halves the angle at
// this point. So the outline of a hole, as in "o", becomes smaller.
void thicken(Point* first, int count) {
  const std::vector<Point> old(first, first + count);
  const auto neighbour = [&](int i, int step) {
    int j = i;
    do j = (j + step + count) % count;
    while (j != i && old[j].place == old[i].place);
    return old[j].place;
  };
  for (int i = 0; i < count; ++i) {
    QPointF in = old[i].place - neighbour(i, -1), out = neighbour(i, 1) - old[i].place;
    const double before = std::hypot(in.x(), in.y()), after = std::hypot(out.x(), out.y());
    if (before == 0 || after == 0) continue;
    in /= before;
    out /= after;
    const double bend = 1 + QPointF::dotProduct(in, out);
    const double turn = out.y() * in.x() - out.x() * in.y();
    QPointF shift(0, 0);
    if (bend > 0.0625) {
      // Moving the point of an inner corner shortens the two lines that meet there. It stops at the end of
      // the shorter one, or the outline would cross itself.
      const double reach = std::min(before, after);
      const auto by = [&](double strength) {
        return strength * turn <= reach * bend ? strength / bend : reach / turn;
      };
      shift = {-(in.y() + out.y()) * by(across), (in.x() + out.x()) * by(up)};
    }
    first[i].place += shift + QPointF(across, 0);  // moves all points right, so that the left edge stays
  }
}

QByteArray thick_glyph(const QByteArray& glyph) {
  const int contours = glyph.isEmpty() ? 0 : read<qint16>(glyph, 0);
  if (contours <= 0) return glyph;  // no outline of its own: the glyph is empty or composed of others

  std::vector<int> ends;
  for (int i = 0; i < contours; ++i) ends.push_back(read<quint16>(glyph, 10 + 2 * i));
  qsizetype at = 10 + 2 * contours;
  at += 2 + read<quint16>(glyph, at);  // skips the glyph's hinting instructions

  const size_t count = size_t(ends.back()) + 1;
  std::vector<quint8> flags;
  while (flags.size() < count) {
    const quint8 flag = quint8(glyph[at++]);
    const int repeats = flag & 8 ? quint8(glyph[at++]) : 0;
    flags.insert(flags.end(), size_t(repeats) + 1, flag);
  }
  std::vector<Point> points(count);
  const auto read_places = [&](int is_short, int same, auto set) {
    int place = 0;
    for (size_t i = 0; i < count; ++i) {
      if (flags[i] & is_short) {
        const int step = quint8(glyph[at++]);
        place += flags[i] & same ? step : -step;
      } else if (!(flags[i] & same)) {
        place += read<qint16>(glyph, at);
        at += 2;
      }
      set(points[i], place);
    }
  };
  read_places(2, 16, [](Point& point, int x) { point.place.setX(x); });
  read_places(4, 32, [](Point& point, int y) { point.place.setY(y); });
  for (size_t i = 0; i < count; ++i) points[i].on_curve = flags[i] & 1;

  int start = 0;
  for (const int end : ends) {
    thicken(points.data() + start, end - start + 1);
    start = end + 1;
  }

  QByteArray thick = glyph.left(10 + 2 * contours);
  replace<qint16>(thick, 4, qint16(read<qint16>(glyph, 4) - up));
  replace<qint16>(thick, 6, qint16(read<qint16>(glyph, 6) + 2 * across));
  replace<qint16>(thick, 8, qint16(read<qint16>(glyph, 8) + up));
  append<quint16>(thick, 0);
  for (const Point& point : points) thick.append(point.on_curve ? '\1' : '\0');
  const auto write_places = [&](auto get) {
    int former = 0;
    for (const Point& point : points) {
      const int place = int(std::lround(get(point)));
      append<qint16>(thick, qint16(place - former));
      former = place;
    }
  };
  write_places([](const Point& point) { return point.place.x(); });
  write_places([](const Point& point) { return point.place.y(); });
  if (thick.size() % 2) thick.append('\0');
  return thick;
}

}  // namespace

QByteArray with_bold_strokes(const QByteArray& font) {
  Tables tables = tables_of(font);
  const QByteArray places = tables["loca"], outlines = tables["glyf"];
  const bool long_places = read<qint16>(tables["head"], 50) != 0;
  const auto place = [&](int glyph) -> qsizetype {
    return long_places ? read<quint32>(places, 4 * glyph) : 2 * read<quint16>(places, 2 * glyph);
  };

  QByteArray thick, thick_places;
  const int glyphs = read<quint16>(tables["maxp"], 4);
  for (int i = 0; i < glyphs; ++i) {
    append<quint32>(thick_places, quint32(thick.size()));
    thick += thick_glyph(outlines.mid(place(i), place(i + 1) - place(i)));
  }
  append<quint32>(thick_places, quint32(thick.size()));

  tables["glyf"] = thick;
  tables["loca"] = thick_places;
  replace<qint16>(tables["head"], 50, 1);
  // Removes the bitmaps and heights for small sizes, because they were made from the old, thinner outlines.
  for (const char* table : {"EBDT", "EBLC", "BDF ", "VDMX"}) tables.remove(table);
  return font_of(tables);
}
