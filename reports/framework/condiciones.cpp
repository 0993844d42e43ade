// Turns the conditions of the filter builder into filters.
#include "reports/framework/condiciones.h"

#include <QRegularExpression>

#include "runtime/values/functions.h"
#include "runtime/window/editing/typing.h"

namespace {

constexpr const char* partes_de_una_condicion[] = {"campo", "operacion", "filtro"};

Value citado(const Value& texto) { return "'" + replace(replace(texto, "~", "~~"), "'", "~'") + "'"; }

// "caja  chica" finds texts in which both words stand in this order.
Text palabras_en_orden(const Text& texto) {
  Text patron;
  for (const QString& palabra : texto.text().split(u' ', Qt::SkipEmptyParts)) patron += ".*" + Value(palabra);
  return patron;
}

// "[576937-K]" is looked for as it stands.
Text tal_cual(const Text& texto) {
  static const QRegularExpression activo(R"(([.*+?\[\]^$\\]))");
  return ".*" + Value(texto.text().replace(activo, R"(\\1)")) + ".*";
}

// 2024/05, 05/2024 or one of its days as 202405; 0 when it is no month.
int mes_leido(const Text& texto) {
  static const QRegularExpression forma(R"(^(?:(\d{4})\D(\d\d?)|(?:\d\d?/)?(\d\d?)\D(\d{4}))$)");
  const auto partes = forma.match(texto.text().trimmed());
  const int mes = (partes.captured(2) + partes.captured(3)).toInt();
  return mes >= 1 && mes <= 12 ? (partes.captured(1) + partes.captured(4)).toInt() * 100 + mes : 0;
}

// What a field holds, as an expression. Of a code one reads what its list shows for it.
Text contenido(const TitledField& campo) {
  const EditStyle& edicion = campo.object->edit;
  if (edicion.kind != EditStyle::Kind::List) return campo.expression;
  Text casos;
  for (const Code& entrada : *edicion.codes)
    casos += " when " + citado(entrada.stored) + " then " + citado(entrada.shown);
  return "case(" + Value(campo.expression) + casos + " else " + campo.expression + ")";
}

// As many as the format shows, as zeros: "00" of "#,##0.00".
QString decimales(const DrawingObject& objeto) {
  static const QRegularExpression puestos(R"(^[^;.]*\.(0+))");
  return puestos.match(objeto.format.source()).captured(1);
}

// The same as a text. A code typed without its dashes is looked for as it is stored, an amount without its
// commas.
Text como_texto(const DrawingObject& objeto, Value::Kind tipo, const Text& contenido, const Text& buscado) {
  const QString formato = objeto.format.source(), mascara = objeto.edit.mask.source();
  const auto con_formato = [&](const QString& formato) {
    return "string(" + contenido + ",\"" + formato + "\")";
  };
  if (tipo == Value::Kind::Date) return con_formato(formato.isEmpty() ? "dd/mm/yyyy" : formato);
  if (tipo == Value::Kind::Time) return con_formato("hh:mm");
  if (tipo == Value::Kind::Number) {
    const QString ceros = decimales(objeto);
    return ceros != "" ? con_formato("0." + ceros) : "string(" + contenido + ")";
  }
  const bool con_guiones = !mascara.isEmpty() && buscado.text().contains(u'-');
  return con_guiones ? con_formato(QString(mascara).replace(u'#', u'@')) : "upper(" + contenido + ")";
}

Text buscar(const TitledField& campo, Value::Kind tipo, const Text& valor, bool por_palabras) {
  Text buscado = valor;
  if (tipo == Value::Kind::Text) buscado = upper(valor);
  if (tipo == Value::Kind::Number) buscado = replace(replace(replace(valor, ",", ""), "(", ""), ")", "");
  const Text patron = por_palabras ? palabras_en_orden(buscado) : tal_cual(buscado);
  return "match(" + como_texto(*campo.object, tipo, contenido(campo), valor) + "," + citado(patron) + ")";
}

// Between numbers made of digits 1000 is above 900.
Text comparar_textos(const Text& contenido, const Text& operacion, const Text& valor) {
  const Text como_textos = contenido + operacion + citado(valor), solo_cifras = "'^[0-9]+$'";
  if (!match(valor, "^[0-9]+$").is_true()) return como_textos;
  return "if(match(" + contenido + "," + solo_cifras + "),bynumber(" + contenido + ")" + operacion + "'" +
         bynumber(valor) + "'," + como_textos + ")";
}

Condicion comparar(const TitledField& campo, Value::Kind tipo, const Text& operacion, const Text& valor,
                   QDate cerca) {
  const DrawingObject& objeto = *campo.object;
  const Text contenido = ::contenido(campo);
  const QString formato = objeto.format.source();
  if (tipo == Value::Kind::Date && formato.contains(u'm') && !formato.contains(u'd')) {
    const int mes = mes_leido(valor);
    if (mes == 0) return {"", "", "\"" + valor + "\" no es un mes."};
    return {"year(" + contenido + ")*100+month(" + contenido + ")" + operacion + mes, valor, {}};
  }
  if (tipo == Value::Kind::Text && objeto.edit.mask.is_empty()) {
    const bool es_calculado = objeto.kind == DrawingObject::Kind::Compute;
    return {comparar_textos(contenido, operacion, es_calculado ? trim(valor) : Value(valor)), valor, {}};
  }

  // A negative amount may stand in parentheses.
  const bool es_negativo = tipo == Value::Kind::Number && left(valor, 1) == "(" && right(valor, 1) == ")";
  const Text escrito = es_negativo ? "-" + mid(valor, 2, len(valor) - 2) : Value(valor);
  EditStyle edicion;
  edicion.mask = objeto.edit.mask;
  QString fallo;
  const auto leido = value_of_typed(escrito.text(), edicion, {tipo}, cerca, &fallo);
  if (!leido) return {"", "", fallo};
  switch (tipo) {
    case Value::Kind::Number: {
      // A share has more decimals than one reads.
      const auto ceros = decimales(objeto).size();
      const bool se_redondea = objeto.kind == DrawingObject::Kind::Compute && ceros > 0;
      const Text numero = se_redondea ? "round(" + contenido + "," + Value(ceros) + ")" : Value(contenido);
      return {numero + operacion + *leido, valor, {}};
    }
    case Value::Kind::Date: return {contenido + operacion + "date(" + citado(*leido) + ")", *leido, {}};
    case Value::Kind::Time:
      return {contenido + operacion + "time(" + citado(string(*leido, "hh:mm")) + ")", valor, {}};
    default: return {contenido + operacion + citado(*leido), edicion.mask.shown(leido->text()), {}};
  }
}

}  // namespace

Condicion f_convertir_a_filtro(const TitledField& campo, Value::Kind tipo, const Text& operacion,
                               const Text& valor, QDate cerca) {
  if (tipo == Value::Kind::Null || tipo == Value::Kind::DateTime) return {};
  const Text busqueda = lower(operacion);
  if (busqueda == "contiene" || busqueda == "contiene er")
    return {buscar(campo, tipo, valor, busqueda != "contiene"), valor, {}};
  Condicion condicion = comparar(campo, tipo, operacion, valor, cerca);
  if (operacion == "<>" && !condicion.fallo)  // what is empty differs from every value
    condicion.expresion = "(isnull(" + contenido(campo) + ") or " + condicion.expresion + ")";
  return condicion;
}

// In parentheses: an "O" within one must not let through what the other hides.
Text f_ambos_filtros(const Text& uno, const Text& otro) {
  return uno == "" || otro == "" ? Text(uno + otro) : Text("(" + uno + ") AND (" + otro + ")");
}

// An empty line is none. One that lacks something would seem to count.
static std::vector<const char*> lo_que_falta(const DataStore& condiciones, int fila) {
  std::vector<const char*> faltan;
  for (const char* parte : partes_de_una_condicion)
    if (trim(coalesce(condiciones.get(fila, parte), "")) == "") faltan.push_back(parte);
  return faltan;
}

Filtro f_unir_condiciones(const DataStore& condiciones, const DataStore& reporte) {
  Filtro filtro;
  const std::vector<TitledField> campos = titled_fields(reporte);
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
    const Value ejemplo = reporte.get(1, campo);
    const auto [expresion, leido, fallo] =
        f_convertir_a_filtro(*pedido, reporte.definition().resolve(campo)->type, operacion, valor,
                             ejemplo.kind() == Value::Kind::Date ? ejemplo.date() : today().date());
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
