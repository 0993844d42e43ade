// Finds the colour for a colour code.
#include "runtime/drawing/colours.h"

#include <QGuiApplication>
#include <QPalette>

namespace {

constexpr qint64 system_colour = 134217728;  // the code of system colour 0; colour 7 has the code 134217735

QPalette::ColorRole role_of_system_colour(qint64 number) {
  switch (number) {
    case 2:   // active caption
    case 13:  // highlight
      return QPalette::Highlight;
    case 7: return QPalette::WindowText;  // text of menus
    case 10: return QPalette::Mid;        // border of the active window
    case 18: return QPalette::ButtonText;
    case 24: return QPalette::ToolTipBase;
    default: return QPalette::Button;  // all others, such as 4, the background of menus
  }
}

}  // namespace

QColor colour_of(qint64 code) {
  if (code >= 0 && code <= 0xFFFFFF) return QColor(code & 0xFF, (code >> 8) & 0xFF, (code >> 16) & 0xFF);

  const QPalette palette = QGuiApplication::palette();
  switch (code) {
    case colours::transparent:
    case 553648127: return Qt::transparent;
    case colours::window_text: return palette.color(QPalette::WindowText);
    case colours::window_background: return palette.color(QPalette::Base);
    case 268435456: return palette.color(QPalette::Dark);  // the area behind the sheets
    case 2147483648:
    case -2147483648: return palette.color(QPalette::Shadow);  // the desktop's background
    case 16777216: return QColor(Qt::white);                   // the field "Usuario" of the colour picker
    default: break;
  }
  if (code >= system_colour && code < system_colour + 64)
    return palette.color(role_of_system_colour(code - system_colour));
  return palette.color(QPalette::Button);  // all other codes, such as 67108864 for buttons and windows
}
