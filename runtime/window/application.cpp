// Gives the program the same look and language on every machine.
#include "runtime/window/application.h"

#include <QApplication>
#include <QDir>
#include <QLocale>
#include <QPalette>
#include <QProxyStyle>
#include <QTranslator>

#include "runtime/drawing/fonts.h"
#include "runtime/drawing/pictures.h"
#include "runtime/window/keys.h"

namespace {

// Forms and reports bring colours of their own, made for dark letters on a light ground: a dark desktop would
// make them unreadable.
QPalette light_palette() {
  const QColor face(240, 240, 240), text(0, 0, 0), grey(120, 120, 120);
  QPalette palette(text, face, QColor(255, 255, 255), QColor(160, 160, 160), QColor(200, 200, 200), text,
                   QColor(255, 255, 255), QColor(255, 255, 255), face);
  palette.setColor(QPalette::Highlight, QColor(0, 102, 180));
  palette.setColor(QPalette::HighlightedText, Qt::white);
  palette.setColor(QPalette::AlternateBase, QColor(245, 247, 250));
  palette.setColor(QPalette::ToolTipBase, QColor(255, 255, 225));
  palette.setColor(QPalette::ToolTipText, text);
  palette.setColor(QPalette::Link, QColor(0, 90, 170));
  palette.setColor(QPalette::PlaceholderText, grey);
  for (const QPalette::ColorRole role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
    palette.setColor(QPalette::Disabled, role, grey);
  palette.setColor(QPalette::Disabled, QPalette::Base, face);
  palette.setColor(QPalette::Disabled, QPalette::Highlight, QColor(190, 190, 190));
  return palette;
}

// The same on every desktop. What is typed as a password shows as it does once the cursor has left it.
class Look : public QProxyStyle {
 public:
  Look() : QProxyStyle("Fusion") {}
  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* result) const override {
    return hint == SH_LineEdit_PasswordCharacter ? '*' : QProxyStyle::styleHint(hint, option, widget, result);
  }
};

}  // namespace

void prepare_application() {
  load_fonts();
  QApplication::setStyle(new Look);
  QApplication::setPalette(light_palette());
  QApplication::setFont(text_font(8));
  QApplication::setWindowIcon(picture_named("AppIcon!"));
  QApplication::setQuitOnLastWindowClosed(false);  // the frame's end is the program's

  QLocale::setDefault(QLocale(QLocale::Spanish, QLocale::Guatemala));
  auto* language = new QTranslator(QCoreApplication::instance());
  if (language->load(":/translations/qtbase_es.qm")) QCoreApplication::installTranslator(language);

  // Backups and exports work below the folder that this variable names.
  if (qEnvironmentVariableIsEmpty("TEMP"))
    qputenv("TEMP", QDir::toNativeSeparators(QDir::tempPath()).toLocal8Bit());

  watch_keys();
}
