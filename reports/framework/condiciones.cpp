// Turns the conditions of the filter builder into filters.
#include "reports/framework/condiciones.h"

#include <QRegularExpression>

#include "runtime/values/functions.h"

namespace {

constexpr const char* partes_de_una_condicion[] = {"campo", "operacion", "filtro"};

// Returns a pattern for texts that contain all these words in this order.
Text palabras_en_orden(const Text& texto) {
  Text patron;
  for (const QString& palabra : texto.text().split(u' ', Qt::SkipEmptyParts)) patron += ".*" + Value(palabra);
  return patron;
}

// Returns a pattern for texts that contain `texto` as it is: "[" or "*" have no special meaning there.
Text tal_cual(const Text& texto) {
  static const QRegularExpression activo(R"(([.*+?\[\]^$\\]))");
  return ".*" + Value(texto.text().replace(activo, R"(\\1)")) + ".*";
}

// Returns an expression for a field's content as the user sees it. If the field stores a code, the user sees
// the text that belongs to the code.
Text contenido(const TitledField& campo) {
  const EditStyle& edicion = campo.object->edit;
  if (edicion.kind != EditStyle::Kind::List) return campo.expression;
  Text casos;
  for (const Code& entrada : *edicion.codes)
    casos += " when " + quoted_text(entrada.stored.text()) + " then " + quoted_text(entrada.shown);
  return "case(" + Value(campo.expression) + casos + " else " + campo.expression + ")";
}

// Whether the text is a code, which is found with and without its dashes.
bool es_codigo(const DrawingObject& objeto, const Text& buscado) {
  static const QRegularExpression codigo("^(?=.*[0-9])[0-9A-Za-z-]+$");
  return objeto.edit.mask.is_empty() && codigo.match(buscado.text().trimmed()).hasMatch();
}

// Returns an expression that turns a field's content into text, in which the user's text is then searched.
// Account codes keep their dashes only if he has typed some; amounts have no commas.
Text como_texto(const DrawingObject& objeto, Value::Kind tipo, const Text& contenido, const Text& buscado) {
  const QString formato = objeto.format.source(), mascara = objeto.edit.mask.source();
  const auto con_formato = [&](const QString& formato) {
    return "string(" + contenido + ",\"" + formato + "\")";
  };
  if (tipo == Value::Kind::Date) return con_formato(formato.isEmpty() ? "dd/mm/yyyy" : formato);
  if (tipo == Value::Kind::Time) return con_formato("hh:mm");
  if (tipo == Value::Kind::Number) {
    const QString ceros = shown_places(objeto.format);
    return ceros != "" ? con_formato("0." + ceros) : "string(" + contenido + ")";
  }
  if (!mascara.isEmpty() && buscado.text().contains(u'-'))
    return con_formato(QString(mascara).replace(u'#', u'@'));
  return es_codigo(objeto, buscado) ? "replace(upper(" + contenido + "),'-','')" : "upper(" + contenido + ")";
}

Text buscar(const TitledField& campo, Value::Kind tipo, const Text& valor, bool por_palabras) {
  Text buscado = valor;
  if (tipo == Value::Kind::Text)
    buscado = es_codigo(*campo.object, valor) ? valor.text().toUpper().remove(u'-') : upper(valor);
  static const QRegularExpression adornos("[,()#]");
  if (tipo == Value::Kind::Number) buscado = valor.text().remove(adornos);
  const Text patron = por_palabras ? palabras_en_orden(buscado) : tal_cual(buscado);
  return "match(" + como_texto(*campo.object, tipo, contenido(campo), valor) + "," +
         quoted_text(patron.text()) + ")";
}

}  // namespace

Condicion f_convertir_a_filtro(const TitledField& campo, Value::Kind tipo, const Text& operacion,
                               const Text& valor, const DatesMeant& fechas) {
  if (tipo == Value::Kind::Null || tipo == Value::Kind::DateTime) return {};
  const Text busqueda = lower(operacion);
  if (busqueda == "contiene" || busqueda == "contiene er")
    return {buscar(campo, tipo, valor, busqueda != "contiene"), valor, {}};
  const bool es_texto_calculado =
      tipo == Value::Kind::Text && campo.object->kind == DrawingObject::Kind::Compute;
  QString fallo;
  const auto comparacion =
      Comparison::read(operacion.text(), (es_texto_calculado ? trim(valor) : Value(valor)).text(),
                       campo.object, tipo, fechas, &fallo);
  if (!comparacion) return {"", "", fallo};
  return {comparacion->in_filter(contenido(campo).text()), comparacion->said(), {}};
}

// Puts each filter in parentheses. Otherwise an "OR" in one filter would show rows that the other one hides.
Text f_ambos_filtros(const Text& uno, const Text& otro) {
  return uno == "" || otro == "" ? Text(uno + otro) : Text("(" + uno + ") AND (" + otro + ")");
}

// The missing parts of a condition. An incomplete condition is refused, because the user would think that it
// filters the rows.
static std::vector<const char*> lo_que_falta(const DataStore& condiciones, int fila) {
  std::vector<const char*> faltan;
  for (const char* parte : partes_de_una_condicion)
    if (trim(coalesce(condiciones.get(fila, parte), "")) == "") faltan.push_back(parte);
  return faltan;
}

Filtro f_unir_condiciones(const DataStore& condiciones, const DataStore& reporte) {
  Filtro filtro;
  const std::vector<TitledField> campos = titled_fields(reporte);
  const DatesMeant fechas = reporte.dates_meant().value_or(DatesMeant::up_to(QDate::currentDate()));
  for (int fila = 1; fila <= condiciones.row_count(); ++fila) {
    const Text campo = condiciones.get(fila, "campo"), operacion = condiciones.get(fila, "operacion"),
               valor = condiciones.get(fila, "filtro");
    const std::vector<const char*> faltan = lo_que_falta(condiciones, fila);
    if (faltan.size() == std::size(partes_de_una_condicion)) continue;
    if (!faltan.empty())
      return {"", "", "Falta \"" + condiciones.definition().title_of(faltan.front()) + "\".", fila,
              faltan.front()};
    const auto pedido =
        std::ranges::find(campos, campo, [](const TitledField& campo) { return Text(campo.object->name); });
    if (pedido == campos.end()) continue;
    const Value::Kind tipo = reporte.definition().resolve(campo)->type;
    const auto [expresion, leido, fallo] = f_convertir_a_filtro(*pedido, tipo, operacion, valor, fechas);
    if (fallo) return {"", "", fallo, fila};
    if (expresion == "") continue;
    const bool es_primera = filtro.expresion == "";
    const Value conector = es_primera ? Value("") : condiciones.get(fila - 1, "conector");
    filtro.expresion += " " + conector + " " + expresion;
    if (!es_primera) filtro.en_palabras += conector == "OR" ? " o " : " y ";
    filtro.en_palabras += pedido->title + " " + operacion + " " + leido;
  }
  return filtro;
}

Text f_orden_en_palabras(const DataStore& reporte) {
  const std::vector<TitledField> campos = titled_fields(reporte);
  QStringList titulos;
  for (const SortKey& criterio : parse_sort(reporte.sort_text())) {
    const auto campo = std::ranges::find(campos, Name(criterio.expression.source().trimmed()),
                                         [](const TitledField& campo) { return Name(campo.order); });
    if (campo != campos.end()) titulos << campo->title + (criterio.descending ? " (descendente)" : "");
  }
  return titulos.join(", ");
}
