// Registers the built-in typeface.
#include "runtime/drawing/fonts.h"

#include <QFontDatabase>

void load_fonts() {
  for (const char* file : {":/fonts/tahoma.ttf", ":/fonts/tahomabd.ttf"})
    if (QFontDatabase::addApplicationFont(file) < 0) qFatal("The built-in typeface %s can't be read", file);
  QFont::insertSubstitution("Arial", "Tahoma");
}

QFont text_font(int points, bool bold) {
  QFont font("Tahoma");
  font.setPixelSize((points * 96 + 36) / 72);
  font.setBold(bold);
  return font;
}
