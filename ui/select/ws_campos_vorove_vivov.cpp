// Reads and sorts the values of a report's column.
#include "ui/select/ws_campos_vorove_vivov.h"

#include <QSet>

#include "runtime/datawindow/titles.h"
#include "runtime/values/functions.h"

namespace {

// Codes are sorted as texts: 1101 before 12.
bool va_antes(const Value& uno, const Value& otro, bool es_codigo) {
  if (uno.is_null() || otro.is_null()) return uno.is_null() && !otro.is_null();
  if (!uno.is_text()) return uno < otro;
  const auto orden = [&](const Value& valor) { return (es_codigo ? valor : bynumber(valor)).text(); };
  return QString::localeAwareCompare(orden(uno), orden(otro)) < 0;
}

}  // namespace

int ws_campos_vorove_vivov::wf_recuperar(const Text&) {
  const auto* parametros = message().as<str_parametros_vorovevivov_ws>();
  if (!parametros) {
    close_window();
    return 0;
  }
  const DataWindow &reporte = *parametros->dw_reporte, &filtro = *parametros->dw_filtro;
  const Name campo = filtro.get(filtro.row(), "campo").text();
  const auto columna = reporte.definition().resolve(campo);
  if (!columna) {  // the condition has no column yet
    close_window();
    return 0;
  }
  set_title("Valores de \"" + title_of(reporte, campo) + "\"");
  if (columna->type == Value::Kind::DateTime || columna->type == Value::Kind::Time) return 0;
  // Returns a value as the report shows it, such as a code with dashes. If the report shows nothing for a 0,
  // returns "0". Blanks around a stored text are part of the value. Around a computed text they only indent
  // it, so they are removed.
  const int objeto = reporte.definition().object_index(campo);
  const auto texto_de = [&](int fila, const Value& valor) {
    if (objeto < 0) return valor.text();
    const DrawingObject& mostrado = reporte.definition().objects[std::size_t(objeto)];
    const QString texto = reporte.shown_text(fila, mostrado);
    if (texto.trimmed().isEmpty()) return valor.text();
    const bool es_tal_cual = valor.is_text() && mostrado.kind == DrawingObject::Kind::Column;
    return es_tal_cual ? texto : texto.trimmed();
  };
  std::vector<std::pair<Value, QString>> valores;
  QSet<QString> vistos;
  for (int fila = 1; fila <= reporte.row_count(); ++fila) {
    const Value valor = reporte.get(fila, campo);
    const QString texto = texto_de(fila, valor);
    if (!vistos.contains(texto)) valores.emplace_back(valor, texto);
    vistos.insert(texto);
  }
  std::ranges::stable_sort(
      valores,
      [es_codigo = reporte.definition().is_code(campo)](const Value& uno, const Value& otro) {
        return va_antes(uno, otro, es_codigo);
      },
      &std::pair<Value, QString>::first);
  for (const auto& [valor, texto] : valores) dw_1.set(dw_1.insert(), "texto", texto);
  return dw_1.row_count();
}
