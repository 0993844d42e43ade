// Measures and draws texts glyph by glyph.
#include "runtime/datawindow/painting/typeface.h"

#include <QFontMetricsF>
#include <QGlyphRun>
#include <QPaintEngine>

#include "runtime/drawing/fonts.h"

Typeface::Typeface(const QFont& font, double spacing)
    : font_(font), raw_(QRawFont::fromFont(font)), spacing_(spacing) {
  ascent_ = qRound(raw_.ascent());
  line_height_ = qRound(raw_.ascent() + raw_.descent());
}

const Typeface::Glyph& Typeface::glyph(char16_t character) const {
  Glyph& glyph = character < common_.size() ? common_[character] : others_[character];
  if (glyph.step >= 0) return glyph;
  const QChar sought(character);
  int count = 1;
  if (raw_.glyphIndexesForChars(&sought, 1, &glyph.index, &count) && glyph.index != 0) {
    QPointF advance;
    raw_.advancesForGlyphIndexes(&glyph.index, &advance, 1);
    glyph.step = float(advance.x() * spacing_);
  } else {
    glyph.step = float(QFontMetricsF(font_).horizontalAdvance(sought));
  }
  return glyph;
}

double Typeface::width(QStringView text) const {
  double width = 0;
  for (const QChar character : text) width += glyph(character.unicode()).step;
  return width;
}

void Typeface::draw(QPainter& painter, QPoint base, QStringView text) const {
  if (font_.underline())
    while (text.endsWith(u' ')) text.chop(1);
  // Glyphs can be drawn only on raster images, such as the screen, and into PDF files. On any other
  // surface, Qt draws the text itself.
  const QPaintEngine::Type surface = painter.paintEngine()->type();
  const bool takes_glyphs = surface == QPaintEngine::Raster || surface == QPaintEngine::Pdf;
  indexes_.clear();
  places_.clear();
  // At a fine resolution, as on paper, the positions of glyphs are rounded, which keeps a PDF small. On a
  // screen this would be visible.
  const bool is_fine = line_height_ > 40;
  double x = 0;
  for (const QChar character : text) {
    const Glyph& next = glyph(character.unicode());
    // Index 0 means that this font lacks the character. Then Qt takes it from another font.
    if (next.index == 0 || !takes_glyphs) {
      painter.setFont(font_);
      return painter.drawText(base, text.toString());
    }
    indexes_.push_back(next.index);
    places_.emplace_back(is_fine ? qRound(x) : x, 0);
    x += next.step;
  }
  QGlyphRun run;
  run.setRawFont(raw_);
  run.setRawData(indexes_.data(), places_.data(), int(indexes_.size()));
  painter.drawGlyphRun(base, run);
  if (!font_.underline()) return;
  const int thickness = std::max(1, qRound(raw_.lineThickness()));
  painter.fillRect(base.x(), base.y() + 1 + thickness / 2, qRound(x), thickness, painter.pen().color());
}

QFont Typefaces::font(const Lettering& lettering) const {
  QFont font = text_font(lettering.points, lettering.bold);
  font.setItalic(lettering.italic);
  font.setUnderline(lettering.underlined);
  if (dots_ == 96) return font;
  // At a zoom other than 100 percent, letters aren't fitted to the pixels, so that texts have the same
  // proportions as on paper.
  font.setPixelSize(std::max(1, qRound(lettering.points * dots_ / 72)));
  font.setHintingPreference(QFont::PreferNoHinting);
  return font;
}

const Typeface& Typefaces::get(const Lettering& lettering) {
  const auto known = known_.find(lettering);
  if (known != known_.end()) return known->second;
  const QFont font = this->font(lettering);
  const double spacing = dots_ == 96 ? 1 : lettering.points * dots_ / 72 / font.pixelSize();
  return known_.try_emplace(lettering, font, spacing).first->second;
}
