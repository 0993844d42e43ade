// Looks for what is to be changed.
#include "common/textos.h"

#include <QRegularExpression>

#include "runtime/values/functions.h"
#include "runtime/values/letters.h"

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
  static const QRegularExpression signos("[\\p{P}\\s]");
  const auto letras = [](const Text& nombre) {
    return without_accents(nombre.text().toLower()).remove(signos);
  };
  return letras(uno) == letras(otro);
}
