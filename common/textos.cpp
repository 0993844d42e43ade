// Changes in texts, and hexadecimal digits.
#include "common/textos.h"

#include <QRegularExpression>

#include "common/messagebox.h"
#include "runtime/values/ansi.h"
#include "runtime/values/functions.h"
#include "runtime/values/letters.h"

// Edits and compares texts, and turns characters or bytes into hexadecimal digits and back,
// without any state between calls. dos_digitos() writes lowercase digits for f_uchar_to_hex() and
// f_string_a_hex(), and valor() reads digits of either case for f_fromhex() and f_hex_a_string().
Text f_global_replace(const Text& source, const Text& look_for, const Text& replace_with) {
  if (pos(source, look_for) > 0) return replace(source, look_for, replace_with);
  return source;
}

Text f_eliminar_caracter(const Text& as_texto, const Text& as_caracter) {
  if (as_texto.is_null() || as_caracter.is_null()) return "";
  if (len(as_caracter) != 1) return as_texto;
  return replace(as_texto, as_caracter, "");
}

// Only punctuation and blanks are dropped: "C.A." equals "ca", but a symbol such as "+" still
// counts. Two names that consist of punctuation alone are the same, because nothing is left of
// either.
bool es_el_mismo_nombre(const Text& uno, const Text& otro) {
  static const QRegularExpression signos("[\\p{P}\\s]");
  const auto letras = [](const Text& nombre) {
    return without_accents(nombre.text().toLower()).remove(signos);
  };
  return letras(uno) == letras(otro);
}

Text f_elimina_caracter(const Text& as_texto, const Text& as_caracter) {
  QString texto = as_texto.text();
  const QString caracter = as_caracter.text();
  // An empty text is found at position 0 even in an empty text, so the loop below would never end.
  if (caracter.isEmpty()) return as_texto;
  for (qsizetype lugar; (lugar = texto.indexOf(caracter)) >= 0;) texto.remove(lugar, 1);
  return texto;
}

static QByteArray dos_digitos(int byte) { return QByteArray(1, char(byte)).toHex(); }
// Gives -1 for a character that isn't a digit.
static int valor(QChar digito) { return int(QStringView(u"0123456789abcdef").indexOf(digito.toLower())); }

Text f_uchar_to_hex(const Text& caracter) {
  if (caracter == "" || caracter.is_null()) return caracter;
  // Only the first character counts: "ABC" gives the same as "A".
  const int codigo = caracter.text()[0].unicode();
  return QString(dos_digitos(codigo % 256) + dos_digitos(codigo / 256));
}

Text f_tohex(const QByteArray& ablb_blob) {
  // Rounds the size down to an even number: 5 / 2 * 2 is 4.
  return QString(ablb_blob.first(ablb_blob.size() / 2 * 2).toHex());
}

QByteArray f_fromhex(const Text& as_string) {
  const QString texto = as_string.text();
  QByteArray bytes;
  for (qsizetype i = 0; i + 4 <= texto.size(); i += 4) {
    int codigo = 0;
    for (const QChar digito : texto.mid(i, 4)) codigo = codigo * 16 + valor(digito);
    // Codes below 1 or above 7FFF become a zero byte.
    bytes += codigo > 0 && codigo < 0x8000 ? ansi::encode(QString(QChar(codigo))) : QByteArray(1, '\0');
  }
  return bytes;
}

Text f_string_a_hex(const Text& as_texto) {
  QByteArray digitos;
  // Codes above 255 lose their high byte: "€" (20AC) gives "ac", which reads back as "¬".
  for (const QChar caracter : as_texto.text()) digitos += dos_digitos(caracter.unicode() % 256);
  return QString(digitos);
}

Text f_hex_a_string(const Text& as_hexadecimal) {
  const QString digitos = as_hexadecimal.text().toLower();
  QString texto;
  for (qsizetype i = 0; i + 2 <= digitos.size(); i += 2) {
    const int alto = valor(digitos[i]), bajo = valor(digitos[i + 1]);
    if (alto < 0 || bajo < 0) return "";
    const QChar caracter(alto * 16 + bajo);
    messagebox(digitos.mid(i, 2), QString(caracter));
    texto += caracter;
  }
  return texto;
}
