// Composes the description of a document, and updates it in the lines.
#include "journal/descripcion.h"

#include <algorithm>

#include "runtime/values/functions.h"

// The same description as older programs composed it: "[] (A115) Papel" instead of "(A1 15) Papel".
static Text componer_como_antes(const DataStore& documento) {
  const auto texto = [&](const char* campo) { return coalesce(documento.get(1, campo), ""); };
  const Text numero = texto("referencia") + texto("serie") + texto("numero"), librado = texto("librado");
  const Text principio = librado != ""
                             ? librado + ". "
                             : "[" + texto("nit") + "] (" + (numero == "" ? "Sin docto" : numero) + ") ";
  return trim(left(principio + texto("descripcion"), 240));
}

bool es_parte_de_la_descripcion(const Text& campo) {
  static constexpr const char* partes[] = {"serie", "numero", "referencia", "librado", "descripcion"};
  return std::ranges::any_of(partes, [&](const char* parte) { return campo == parte; });
}

Descripciones::Descripciones(const DataStore& documento)
    : compuesta(componer_descripcion(documento)),
      como_antes(componer_como_antes(documento)),
      del_documento(coalesce(documento.get(1, "descripcion"), "")) {}

Text Descripciones::de_la_linea(const Text& descripcion, const Descripciones& de_antes) const {
  if (descripcion == de_antes.compuesta || descripcion == de_antes.como_antes) return compuesta;
  return descripcion == de_antes.del_documento ? del_documento : descripcion;
}

void poner_texto(DataStore& documento, DataStore& lineas, const Name& campo, const Value& texto) {
  const Descripciones antes(documento);
  documento.set(1, campo, texto);
  const Descripciones ahora(documento);
  for (int fila = 1; fila <= lineas.row_count(); ++fila) {
    const Text descripcion = lineas.get(fila, "descripcion"), nueva = ahora.de_la_linea(descripcion, antes);
    if (nueva != descripcion) lineas.set(fila, "descripcion", nueva);
  }
}

Text componer_descripcion(const DataStore& documento) {
  const auto texto = [&](const char* campo) {
    return coalesce(documento.get(1, campo), "").text().trimmed();
  };
  const auto unir = [](QStringList partes, const char* entre) {
    partes.removeAll("");
    return partes.join(entre);
  };
  // Also removes a blank at the cut: it would be missing when the line is read again, and the description
  // would no longer be recognised.
  const auto cortar = [](const QString& texto) { return trim(left(texto, 240)); };
  const QString descripcion = texto("descripcion"), nit = texto("nit"), serie = texto("serie");
  if (const QString librado = texto("librado"); !librado.isEmpty())
    return cortar(unir({librado, descripcion}, librado.endsWith(u'.') ? " " : ". "));
  // Without a blank, the digits of a series and of its number would read as one number.
  const QString numero = serie + (match(serie, "[0-9]$").is_true() ? " " : "") + texto("numero");
  const QString cual = unir({texto("referencia"), numero.trimmed()}, " ");
  return cortar(unir(
      {nit.isEmpty() ? "" : "[" + nit + "]", cual.isEmpty() ? "(Sin docto)" : "(" + cual + ")", descripcion},
      " "));
}
