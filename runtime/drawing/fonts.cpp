// Registers the built-in typeface.
#include "runtime/drawing/fonts.h"

#include <QFile>
#include <QFontDatabase>

#include "runtime/drawing/bold.h"

namespace {

QByteArray built_in(const char* name) {
  QFile file(name);
  if (!file.open(QIODevice::ReadOnly)) qFatal("%s isn't built in", name);
  return file.readAll();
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
