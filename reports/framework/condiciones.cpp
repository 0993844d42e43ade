// Turns the conditions of the filter builder into filters.
#include "reports/framework/condiciones.h"

#include "runtime/values/functions.h"

namespace {

// "caja  chica" finds texts in which both words stand in this order.
Text palabras_en_orden(const Text& texto) {
  Text patron;
  for (const QString& palabra : texto.text().split(u' ', Qt::SkipEmptyParts)) patron += ".*" + Value(palabra);
  return upper(patron);
}

ColumnType tipo_de(const DataStore& reporte, const Name& campo) {
  const Definition& definicion = reporte.definition();
  if (const int columna = definicion.column_index(campo); columna >= 0)
    return definicion.columns[std::size_t(columna)].type;
  const auto campo_calculado = definicion.resolve(campo);
  return {campo_calculado ? campo_calculado->type : Value::Kind::Null};
}

}  // namespace

Text f_convertir_a_filtro(const ColumnType& tipo, const Text& campo, const Text& operacion,
                          const Text& valor) {
  struct Forma {
    Value texto, antes, despues;  // the column as text; what stands around a value that it is compared with
  };
  Forma forma;
  switch (tipo.kind) {
    case Value::Kind::Text: forma = {"upper(" + campo + ")", "'", "'"}; break;
    case Value::Kind::Date: forma = {"string(" + campo + ",\"dd/mm/yyyy\")", "date('", "')"}; break;
    case Value::Kind::Time: forma = {"string(" + campo + ",\"hh:mm\")", "time('", "')"}; break;
    case Value::Kind::Number: forma = {"string(" + campo + ")", "", ""}; break;
    default: return "";
  }
  const auto citado = [](const Value& texto) { return replace(replace(texto, "~", "~~"), "'", "~'"); };
  if (lower(operacion) == "contiene er")
    return "match(" + forma.texto + ",'" + citado(palabras_en_orden(valor)) + "')";
  if (lower(operacion) == "contiene") {
    const Value buscado = tipo.kind == Value::Kind::Text ? upper(valor) : Value(valor);
    return "match(" + forma.texto + ",'.*" + citado(buscado) + ".*')";
  }
  return campo + operacion + forma.antes + (forma.antes == "" ? Value(valor) : citado(valor)) + forma.despues;
}

Filtro f_unir_condiciones(const DataStore& condiciones, const DataStore& reporte) {
  Filtro filtro;
  for (int fila = 1; fila <= condiciones.row_count(); ++fila) {
    const Text campo = condiciones.get(fila, "campo"), operacion = condiciones.get(fila, "operacion"),
               valor = condiciones.get(fila, "filtro");
    if (campo.is_null() || operacion.is_null() || valor.is_null() || trim(valor) == "") continue;
    const Text condicion = f_convertir_a_filtro(tipo_de(reporte, campo), campo, operacion, valor);
    if (condicion == "") continue;
    const bool es_primera = filtro.expresion == "";
    const Value conector = es_primera ? Value("") : condiciones.get(fila - 1, "conector");
    filtro.expresion += " " + conector + " " + condicion;
    if (!es_primera) filtro.en_palabras += conector == "OR" ? " o " : " y ";
    filtro.en_palabras += reporte.definition().title_of(Name(campo)) + " " + operacion + " " + valor;
  }
  return filtro;
}

Text f_orden_en_palabras(const DataStore& reporte) {
  QStringList titulos;
  for (const QString& criterio : reporte.sort_text().split(", ")) {
    const Name campo(criterio.chopped(std::min<qsizetype>(2, criterio.size())));
    const QString titulo = reporte.definition().title_of(campo);
    if (titulo != campo.folded()) titulos << titulo + (criterio.endsWith(" D") ? " (descendente)" : "");
  }
  return titulos.join(", ");
}
