// Registers the built-in font.
#include "runtime/drawing/fonts.h"

#include <QFile>
#include <QFontDatabase>
#include <QtEndian>

#include "runtime/drawing/bold.h"

namespace {

// The layouts need 13 pixels for a line of 8 points. Two parts of the font would reduce this to 11 pixels:
// its "typographic" height and its bitmaps for small sizes. So this clears the flag that selects that height,
// and renames the table of the bitmaps, so that it isn't found.
QByteArray with_full_lines(QByteArray font) {
  const qsizetype entry = font.indexOf("OS/2", 12);
  const auto table = qsizetype(qFromBigEndian<quint32>(font.constData() + entry + 8));
  font[table + 63] = char(font[table + 63] & 0x7F);
  return font.replace("EBLC", "EBL_");
}

QByteArray built_in(const char* name) {
  QFile file(name);
  if (!file.open(QIODevice::ReadOnly)) qFatal("%s isn't built in", name);
  return with_full_lines(file.readAll());
}

}  // namespace

void load_fonts() {
  const QByteArray normal = built_in(":/fonts/tahoma.ttf"), bold = built_in(":/fonts/tahomabd.ttf");
  if (QFontDatabase::addApplicationFontFromData(normal) < 0 ||
      QFontDatabase::addApplicationFontFromData(with_bold_strokes(bold)) < 0)
    qFatal("The built-in typeface can't be used");
  QFont::insertSubstitution("Arial", "Tahoma");
}

QFont text_font(int points, bool bold) {
  QFont font("Tahoma");
  font.setPixelSize((points * 96 + 36) / 72);
  font.setBold(bold);
  return font;
}
