// Looks for what is to be changed.
#include "common/textos.h"

#include <QRegularExpression>
#include <algorithm>

#include "runtime/values/functions.h"
#include "runtime/values/letters.h"

namespace {

QStringList palabras(const Text& nombre) {
  static const QRegularExpression signos("[^a-z0-9\\s]");
  return without_accents(nombre.text().toLower()).remove(signos).simplified().split(u' ');
}

// One letter too many, missing or wrong, or two that changed places. In short words, such as ISR and ISO,
// that is another one, and so are other digits.
bool es_un_descuido(const QString& una, const QString& otra) {
  constexpr qsizetype larga = 5;
  if (std::min(una.size(), otra.size()) < larga || una.front() != otra.front()) return false;
  const auto [a, b] = std::ranges::mismatch(una, otra);
  QString x(a, una.cend() - a), y(b, otra.cend() - b);
  while (!x.isEmpty() && !y.isEmpty() && x.back() == y.back()) {
    x.chop(1);
    y.chop(1);
  }
  if (std::ranges::any_of(x + y, [](QChar letra) { return letra.isDigit(); })) return false;
  return std::max(x.size(), y.size()) <= 1 ||
         (x.size() == 2 && y.size() == 2 && x[0] == y[1] && x[1] == y[0]);
}

}  // namespace

Text f_global_replace(const Text& source, const Text& look_for, const Text& replace_with) {
  if (pos(source, look_for) > 0) return replace(source, look_for, replace_with);
  return source;
}

Text f_eliminar_caracter(const Text& as_texto, const Text& as_caracter) {
  if (as_texto.is_null() || as_caracter.is_null()) return "";
  if (len(as_caracter) != 1) return as_texto;
  return replace(as_texto, as_caracter, "");
}

bool es_el_mismo_nombre(const Text& uno, const Text& otro) {
  const QStringList unas = palabras(uno), otras = palabras(otro);
  return unas.join("") == otras.join("") ||
         std::ranges::equal(unas, otras, [](const QString& una, const QString& otra) {
           return una == otra || es_un_descuido(una, otra);
         });
}
