// The values of a report's column.
#include "ui/select/ws_campos_vorove_vivov.h"

#include <QSet>

#include "runtime/datawindow/titles.h"

namespace {

bool va_antes(const Value& uno, const Value& otro) {
  if (uno.is_null() || otro.is_null()) return uno.is_null() && !otro.is_null();
  return uno.is_text() ? QString::localeAwareCompare(uno.text(), otro.text()) < 0 : uno < otro;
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
  // A text as the sheet shows it, such as a code with its dashes.
  const std::vector<DrawingObject>& objetos = reporte.definition().objects;
  const int objeto = reporte.definition().object_index(campo);
  std::vector<Value> valores;
  QSet<QString> vistos;
  for (int fila = 1; fila <= reporte.row_count(); ++fila) {
    Value valor = reporte.get(fila, campo);
    if (valor.is_text() && objeto >= 0)
      valor = reporte.shown_text(fila, objetos[std::size_t(objeto)]).trimmed();
    if (vistos.contains(valor.text())) continue;
    vistos.insert(valor.text());
    valores.push_back(valor);
  }
  std::ranges::sort(valores, va_antes);
  for (const Value& valor : valores) dw_1.set(dw_1.insert(), "texto", valor.text());
  return dw_1.row_count();
}
