// A font at one size that quickly measures and draws many short texts. It caches the widths of characters,
// and draws their glyphs (shapes) directly, which takes half the time of laying out each text.
#pragma once

#include <QFont>
#include <QPainter>
#include <QRawFont>
#include <QStringView>
#include <array>
#include <map>
#include <unordered_map>
#include <vector>

class Typeface {
 public:
  // `spacing` widens or narrows the steps between characters if the screen has no font of the exact size.
  explicit Typeface(const QFont& font, double spacing = 1);

  double width(QStringView text) const;
  int ascent() const { return ascent_; }
  int line_height() const { return line_height_; }

  // Draws one line of text in the colour of the painter's pen. `base` is the left end of its base line.
  void draw(QPainter& painter, QPoint base, QStringView text) const;

 private:
  struct Glyph {
    quint32 index = 0;  // 0 = not yet looked up, or not in this font
    float step = -1;
  };
  const Glyph& glyph(char16_t character) const;

  QFont font_;
  QRawFont raw_;
  double spacing_;
  int ascent_, line_height_;
  mutable std::array<Glyph, 256> common_;  // the glyphs of Unicode's first characters
  mutable std::unordered_map<char16_t, Glyph> others_;
  mutable std::vector<quint32> indexes_;  // of the glyphs in the text being drawn
  mutable std::vector<QPointF> places_;
};

struct Lettering {
  int points = 8;
  bool bold = false, italic = false, underlined = false;
  auto operator<=>(const Lettering&) const = default;
};

// The typefaces of one scale, made when they are first asked for.
class Typefaces {
 public:
  // `dots` per inch, including the zoom.
  explicit Typefaces(double dots = 96) : dots_(dots) {}

  const Typeface& get(const Lettering& lettering);
  QFont font(const Lettering& lettering) const;

 private:
  double dots_;
  std::map<Lettering, Typeface> known_;
};
