// Adapts Qt's Spanish translation to the program's words, and adds texts of the print and file dialogs that
// it lacks.
#include "runtime/window/translation.h"

#include <QCoreApplication>
#include <QLocale>
#include <QTranslator>
#include <algorithm>

namespace {

// Makes Qt's own texts Spanish with two translators. Qt asks the one installed last first, so
// MissingTexts looks into this table before TextsOfQt searches Qt's translation file and changes
// its words for files. A null result passes the question on to the next translator, and a text
// that neither knows stays English. speak_spanish() installs both and needs an existing
// application object.
constexpr struct {
  const char *english, *spanish;
} texts[] = {
    {"Pages", "Páginas"},
    {"Specify pages or ranges separated by commas. Ranges are specified by two numbers separated by a "
     "hyphen. E.g: 3,5-7,9 prints pages 3, 5, 6, 7 and 9.",
     "Páginas o intervalos separados por comas: 3,5-7,9 imprime las páginas 3, 5, 6, 7 y 9."},
    {"Invalid Pages Definition", "Páginas incorrectas"},
    {"%1 does not follow the correct syntax. Please use ',' to separate ranges and pages, '-' to define "
     "ranges and make sure ranges do not intersect with each other.",
     "%1 no indica páginas. Sepárelas con comas, use un guion para los intervalos y no repita ninguna."},
    {"Double Sided Printing", "Impresión por las dos caras"},
    {"Off", "No"},
    {"Long side binding", "Se pasa por el lado largo"},
    {"Short side binding", "Se pasa por el lado corto"},
    {"Advanced", "Avanzado"},
    {"There are conflicts in some options. Please fix them.", "Hay opciones que no van juntas. Corríjalas."},
    {"Duplex Settings Conflicts", "Impresión por las dos caras"},
    {"There are conflicts in duplex settings. Do you want to fix them?",
     "La impresión por las dos caras no va con las demás opciones. ¿Desea corregirlas?"},
    {"Page Setup Conflicts", "Página"},
    {"There are conflicts in page setup options. Do you want to fix them?",
     "Hay opciones de la página que no van juntas. ¿Desea corregirlas?"},
    {"Advanced Option Conflicts", "Opciones avanzadas"},
    {"There are conflicts in some advanced options. Do you want to fix them?",
     "Hay opciones avanzadas que no van juntas. ¿Desea corregirlas?"},
    {"Parent Directory", "Carpeta superior"},
    {"Go to the parent directory", "Ir a la carpeta superior"},
    {"Folder", "Carpeta"},
};

// Qt's translation is from Spain, where a file is a "fichero". The rest of the program calls it "archivo".
class TextsOfQt : public QTranslator {
 public:
  using QTranslator::QTranslator;
  // Replaces parts of words, so the plural "ficheros" becomes "archivos", too. The search is
  // case-sensitive, hence the separate call for the capital. The & marks the shortcut letter and
  // splits the word, so that form needs its own call as well, and h remains the letter.
  QString translate(const char* context, const char* source, const char* comment, int count) const override {
    return QTranslator::translate(context, source, comment, count)
        .replace("fichero", "archivo")
        .replace("fic&hero", "arc&hivo")
        .replace("Fichero", "Archivo");
  }
};

class MissingTexts : public QTranslator {
 public:
  using QTranslator::QTranslator;
  // No file is loaded here, so the base class would call this translator empty, and
  // installTranslator() would return false and announce no change of language.
  bool isEmpty() const override { return false; }
  QString translate(const char* context, const char* source, const char*, int) const override {
    const QByteArrayView of(context);
    // The context is the name of the class that asks. Short texts such as "Off" or "Folder" may
    // mean something else in other classes, so those are left to the next translator.
    if (!of.startsWith("QPrint") && of != "QAbstractFileIconProvider" && of != "QFileDialog") return {};
    // The English text must match exactly, down to the full stop. If Qt words it differently, the
    // entry has no effect.
    const auto* text =
        std::ranges::find_if(texts, [&](const auto& text) { return qstrcmp(text.english, source) == 0; });
    return text == std::end(texts) ? QString() : text->spanish;
  }
};

}  // namespace

void speak_spanish() {
  QCoreApplication* application = QCoreApplication::instance();
  QLocale::setDefault(QLocale(QLocale::Spanish, QLocale::Guatemala));
  // The application is the parent and deletes both translators.
  auto* of_qt = new TextsOfQt(application);
  // If the file can't be loaded, the table below still works by itself.
  if (of_qt->load(":/translations/qtbase_es.qm")) QCoreApplication::installTranslator(of_qt);
  QCoreApplication::installTranslator(new MissingTexts(application));
}
