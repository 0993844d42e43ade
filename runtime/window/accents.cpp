// Delays an accent until its letter is typed, and sends both as one key.
#include "runtime/window/accents.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QWindow>
#include <algorithm>

#include "runtime/values/ansi.h"

namespace {

// `alone` is the character that an accent followed by a blank gives. "US international" keyboards have no
// other key for ' and ".
constexpr struct Accent {
  int key;
  char16_t mark, alone;
} accents[] = {{Qt::Key_Dead_Acute, 0x0301, u'\''}, {Qt::Key_Dead_Diaeresis, 0x0308, u'"'},
               {Qt::Key_Dead_Grave, 0x0300, u'`'},  {Qt::Key_Dead_Circumflex, 0x0302, u'^'},
               {Qt::Key_Dead_Tilde, 0x0303, u'~'},  {Qt::Key_Dead_Cedilla, 0x0327, u'¸'}};

// Returns the letter with its accent. An accent followed by a blank, or typed twice, gives the accent alone.
// If the database can't store the letter with this accent, returns the plain letter: the accent of
// "reparación" is often typed one key too late, before the n.
QString compose(const Accent& accent, const QString& letter) {
  if (letter == u" ") return QChar(accent.alone);
  const QString composed = (letter + QChar(accent.mark)).normalized(QString::NormalizationForm_C);
  QString lost;
  ansi::encode(composed, &lost);
  return lost.isNull() ? composed : letter;
}

const Accent* waiting = nullptr;  // the accent that waits for its letter
bool is_composing = false;        // after the compose key: the next ' or " is an accent

const Accent* accent_of(const QKeyEvent& key) {
  const bool may_be_sign = !key.text().isEmpty() && std::exchange(is_composing, false);
  const auto* accent = std::ranges::find_if(accents, [&](const Accent& each) {
    return key.key() == each.key || (may_be_sign && key.text()[0] == each.alone);
  });
  return accent == std::end(accents) ? nullptr : accent;
}

}  // namespace

void use_own_accents() { qputenv("QT_IM_MODULE", "none"); }

bool compose_accent(QWindow& window, QKeyEvent& key) {
  if (key.type() != QEvent::KeyPress) return false;
  if (key.key() == Qt::Key_Multi_key) return is_composing = true;
  const Accent* typed = accent_of(key);
  if (typed && !waiting) return waiting = typed, true;
  const QString letter = typed ? QString(u' ') : key.text();
  if (!waiting || letter.isEmpty()) return false;  // a key without text, such as Shift
  const Accent& accent = *std::exchange(waiting, nullptr);
  if (!letter[0].isPrint()) return false;

  const QString composed = compose(accent, letter);
  QKeyEvent whole(key.type(), composed[0].toUpper().unicode(), key.modifiers(), key.nativeScanCode(),
                  key.nativeVirtualKey(), key.nativeModifiers(), composed, key.isAutoRepeat());
  whole.setTimestamp(key.timestamp());
  QCoreApplication::sendEvent(&window, &whole);
  key.setAccepted(whole.isAccepted());
  return true;
}
