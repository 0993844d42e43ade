// Finds the month that the user means, and asks for the year where he may mean several.
#include "ui/select/ws_periodos_mensuales.h"

#include <QRegularExpression>
#include <algorithm>
#include <set>

#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/values/functions.h"

namespace {

constexpr const char* se_abre = "se abre de nuevo en Procesos > Cierre mensual.";
constexpr const char* se_crea = "se crea en Configuración > Períodos contables anuales y mensuales.";

QDate este_mes() { return first_of_month(today().date()); }

// "Mayo de 2024". Only a closing month doesn't begin on the first of a month: "Cierre de 2024".
Text en_palabras(const QDate& mes) {
  return wordcap(f_nombre_mes(mes.day() > 1 ? 13 : mes.month())) + " de " + year(mes);
}

// Returns the first month from this one on that meets the condition, or 0.
int mes_desde(const DataStore& meses, const QDate& mes, const QString& condicion) {
  return meses.find_where(condicion + " and mes >= date('" + Value(mes).text() + "')");
}

// Whether anybody has entered a new document of this month in the last 90 days.
bool se_ingresa_todavia(const Text& id_mes) {
  return conexionbd.of_bd()
             .select(
                 "SELECT MAX(fecha_de_operacion) FROM documentos_contables WHERE idf_periodo_mensual = :mes",
                 id_mes)
             .value_or(Date()) >= today() - 90;
}

bool leer_todos(DataStore& meses) {
  meses.set_transaction(conexionbd.of_bd());
  return meses.retrieve(gs_id_empresa) > 0;
}

}  // namespace

int ws_periodos_mensuales_abier_y_cerrados::wf_recuperar(const Text& parametro) {
  ultimo_ = f_ultimo_mes_con_documentos(gs_id_empresa);
  // After a failed read, the list would propose its first month. So it stays empty.
  const int filas = conexionbd.of_bd().fault() ? -1 : ws_basica::wf_recuperar(parametro);
  if (ultimo_.id == "") ultimo_ = {"", dw_1.get(1, "mes").date(), dw_1.get(filas, "mes").date()};
  elegido_ = wf_elegido();
  dw_1.set_dates_meant({elegido_.isValid() ? elegido_ : ultimo_.mes, DatesMeant::up_to(today().date()).last});
  return filas;
}

// w_reconciliacion passes the last statement of the document type, and the month that the user has chosen
// this week. If this month is older, he goes on from there: he may reconcile last year's statements after
// this year's.
QDate ws_periodos_mensuales_abier_y_cerrados::wf_elegido() const {
  const auto* ultima_conciliacion = message().as<QDate>();
  if (!ultima_conciliacion || !ultima_conciliacion->isValid()) return {};
  const Value marcado = dw_1.get(dw_1.find("id_periodo_mensual", message().text), "mes");
  return marcado.is_null() ? *ultima_conciliacion : std::min(*ultima_conciliacion, marcado.date());
}

QDate ws_periodos_mensuales::wf_elegido() const {
  const auto* para_revertir = message().as<DatesMeant>();
  return para_revertir ? para_revertir->month : f_mes_ingresado(gs_id_empresa);
}

int ws_periodos_mensuales_abiertos_cerrados::wf_recuperar(const Text& parametro) {
  if (const auto* fechas = message().as<DatesMeant>()) dw_1.set_dates_meant(*fechas);
  return ws_basica::wf_recuperar(parametro);
}

Message ws_periodos_mensuales_abiertos_cerrados::wf_respuesta() const {
  Message respuesta = ws_basica::wf_respuesta();
  respuesta.object = sle_buscar.text();
  return respuesta;
}

int ws_periodos_mensuales_abier_y_cerrados::wf_primera_eleccion() {
  const int nombrado = dw_1.find("id_periodo_mensual", message().text);
  return nombrado > 0 ? nombrado : std::max(wf_si_no_se_nombra(), ws_basica::wf_primera_eleccion());
}

// The user chooses the month of a bank statement, which comes when the month has ended. So this proposes the
// latest month with documents, but none after last month, and not the closing month.
int ws_periodos_mensuales_abier_y_cerrados::wf_si_no_se_nombra() {
  int fila = dw_1.find("id_periodo_mensual", ultimo_.id);
  while (fila > 1 && (dw_1.get(fila, "correlativo") == 13 || dw_1.get(fila, "mes") >= este_mes())) --fila;
  return fila;
}

Text ws_periodos_mensuales::wf_si_no_hay() const {
  return Text(si_no_hay::meses) + " Uno cerrado " + se_abre;
}

// Proposes the month in which the user last entered a document. If it is closed, it is the next open one.
//
// At first, it is the first open month. But if the books begin in the middle of a year, the months before are
// open and empty: then it proposes the first month with documents. The closing month is proposed only if no
// other is open, because an invoice that is entered there is missing from the VAT book of December.
//
// Many offices never close their months, or only at the end of the year, or leave December open for
// adjustments. They would enter the sales of October in January, or those of February in December. So if the
// latest documents are two months later or more, or their month is already closed, the first open month from
// there on is proposed. In a new company whose first open month is a year old, it is the first month of this
// fiscal year.
int ws_periodos_mensuales::wf_si_no_se_nombra() {
  const int sigue = elegido_.isValid() ? mes_desde(dw_1, elegido_, "correlativo <> 13") : 0;
  if (sigue > 0) return sigue;

  const int primero = dw_1.find_where("correlativo <> 13");
  const QDate abierto = dw_1.get(primero, "mes").date(), ultimo = std::min(ultimo_.mes, este_mes()),
              hace_un_ano = este_mes().addYears(-1);
  int de_ahora = 0;
  if (ultimo_.id == "" && abierto <= hace_un_ano)
    de_ahora = mes_desde(dw_1, hace_un_ano.addMonths(1), "correlativo = 1");
  else if (months_between(abierto, ultimo) >= 2 || dw_1.find("mes", ultimo) == 0)
    de_ahora = mes_desde(dw_1, ultimo, "correlativo <> 13");
  if (de_ahora > 0) return de_ahora;

  constexpr const char* con_documentos = "doctos_en_periodo > 0 and correlativo <> 13";
  DataStore todos("dws_periodos_mensual_abiert_y_cerrados");
  if (dw_1.find_where(con_documentos) <= primero || !leer_todos(todos)) return primero;
  const Text empiezan = todos.get(todos.find_where(con_documentos), "id_periodo_mensual");
  return std::max(primero, dw_1.find("id_periodo_mensual", empiezan));
}

// Searches for the text with a blank behind it, so that its last number must match as a whole. Otherwise
// "2024 1" would find October if there is no January.
std::vector<int> ws_periodos_mensuales_abier_y_cerrados::wf_nombrados(DataStore& meses,
                                                                      const Text& tecleado) {
  // "2024-05" is written as a date, so it means May, also if the fiscal year begins in July. But "5" alone is
  // the number that the list shows, which counts from the beginning of the fiscal year.
  std::vector<Name> busca_en = en_la_lista();
  if (match(tecleado, "[-/.]").is_true())
    busca_en = {"escrito"};
  else if (is_number(tecleado) && !f_lleva_ano(tecleado))
    busca_en = {"numero_en_el_ano"};
  return meses.named(busca_en, tecleado + " ");
}

Text ws_periodos_mensuales_abier_y_cerrados::wf_con_su_mes(const Text& tecleado) const {
  static const QRegularExpression un_ano("^\\W*(?:del? )?((?:19|20)?\\d\\d)\\W*$",
                                         QRegularExpression::CaseInsensitiveOption);
  const auto ano = un_ano.match(trim(tecleado).text());
  if (!ano.hasMatch() || !f_lleva_ano(tecleado) || !id_sin_ano.isValid()) return tecleado;
  return string(id_sin_ano, id_sin_ano.day() > 1 ? "13/" : "mm/") + ano.captured(1);
}

// Bank statements come in their order. So "febrero" is the February within the three months after the last
// statement of this document type. If there is none, it is the latest February, unless this is after that
// statement. The marked month may be meant, too, because the user has just chosen it for another type. If
// these are two months, or if none fits and the company has several Februaries, a message asks for the year.
ws_periodos_mensuales_abier_y_cerrados::Entendido ws_periodos_mensuales_abier_y_cerrados::wf_entender(
    const QDate& uno) const {
  QDate reciente = dw_1.dates_meant()->in_its_year(uno);
  while (reciente > ultimo_.mes && dw_1.find("mes", reciente) == 0) reciente = reciente.addYears(-1);

  std::set<QDate> posibles;
  if (elegido_.isValid()) {
    const QDate siguiente = DatesMeant::since(first_of_month(elegido_).addMonths(1)).in_its_year(uno);
    if (siguiente <= dw_1.dates_meant()->last && months_between(elegido_, siguiente) <= 3)
      posibles.insert(siguiente);
    else if (reciente < siguiente)
      posibles.insert(reciente);
  }
  const Value marcado = dw_1.get(dw_1.find("id_periodo_mensual", message().text), "mes");
  if (!marcado.is_null() && marcado.date().month() == uno.month()) posibles.insert(marcado.date());
  if (!posibles.empty()) return {*posibles.begin(), posibles.size() > 1};
  const QDate antes = reciente.addYears(-1);
  return dw_1.find("mes", antes) == 0 ? Entendido{reciente} : Entendido{antes, true};
}

ws_periodos_mensuales::Entendido ws_periodos_mensuales::wf_entender(const QDate& uno) const {
  return message().as<DatesMeant>() ? wf_para_revertir(uno) : wf_para_ingresar(uno);
}

// A document is reversed in its own month or a later one.
ws_periodos_mensuales::Entendido ws_periodos_mensuales::wf_para_revertir(const QDate& uno) const {
  const QDate reciente = DatesMeant::up_to(std::max(today().date(), elegido_)).in_its_year(uno);
  QDate mes = std::min(message().as<DatesMeant>()->in_its_year(uno), reciente);
  while (mes < reciente && dw_1.find("mes", mes) == 0) mes = mes.addYears(1);
  return {mes, mes < reciente};
}

// The user works in the month of his last document or, at first, in the company's latest month with
// documents. "febrero" is that of the same fiscal year, and in January, "diciembre" is the month before. If
// this month is closed, a message says so. But if the next February is at least as near, that is meant: after
// December 2026, if January 2026 is closed, "enero" is January 2027.
//
// If the February of a later year has begun, too, or if the user has already entered documents there this
// week, a message asks for the year. But he isn't asked
// - for the month in which he works, nor for the month after, unless the company already has documents of a
//   later fiscal year, or may be about to begin it with this document.
// - in January and February, for "enero" after December. But he is asked if anybody entered documents of last
//   January within 90 days, because he may begin that year again, with purchases.
// - for a month in which he has entered documents this week, after a late invoice of last year.
// - in a company without documents whose last month began more than a year ago.
ws_periodos_mensuales::Entendido ws_periodos_mensuales::wf_para_ingresar(const QDate& uno) const {
  const auto esta_abierto = [&](const QDate& mes) { return dw_1.find("mes", mes) > 0; };
  const QDate de_esta_semana = f_mes_ingresado(gs_id_empresa, uno.month());
  const QDate va_por = elegido_.isValid() ? elegido_ : ultimo_.mes, antes = va_por.addMonths(-1),
              fin = ultimo_.fin_del_ano_de(va_por), inicio = fin.addDays(1).addYears(-1),
              reciente = DatesMeant::up_to(std::max(today().date(), de_esta_semana)).in_its_year(uno);
  const auto desde = DatesMeant::since(esta_abierto(antes) ? std::min(antes, inicio) : inicio);
  QDate suyo = std::min(desde.in_its_year(uno), reciente);
  if (!esta_abierto(suyo) && months_between(suyo, va_por) >= 6) suyo = std::min(suyo.addYears(1), reciente);

  const int despues = months_between(va_por, suyo);
  const bool va_en_orden = elegido_.isValid() && (despues == 0 || despues == 1) && ultimo_.mes <= fin &&
                           months_between(ultimo_.mes, reciente) != 1,
             son_libros_viejos = ultimo_.id == "" && ultimo_.fin_del_ano < este_mes().addYears(-1);
  if (suyo == reciente || !esta_abierto(suyo) || va_en_orden || son_libros_viejos) return {suyo};

  const bool empieza = months_between(va_por, reciente) == 1 && months_between(reciente, este_mes()) <= 1 &&
                       !se_ingresa_todavia(dw_1.get(dw_1.find("mes", suyo), "id_periodo_mensual")),
             regresa = despues < 0 && de_esta_semana == reciente;
  return empieza || regresa ? Entendido{reciente} : Entendido{suyo, true};
}

int ws_periodos_mensuales_abier_y_cerrados::wf_buscar(const Text& tecleado) {
  id_dudoso = {};
  const int fila = wf_buscar_en_la_lista(wf_con_su_mes(tecleado));
  if (trim(tecleado) == "" || f_lleva_ano(tecleado) || dw_1.get(fila, "mes").is_null()) return fila;
  const auto [mes, es_dudoso] = wf_entender(dw_1.get(fila, "mes").date());
  if (es_dudoso) id_dudoso = mes;
  return es_dudoso ? 0 : dw_1.find("mes", mes);
}

// Says which month the user has named, although the list lacks it, or has it only in another year.
Text ws_periodos_mensuales_abier_y_cerrados::wf_por_que_no(const Text& tecleado) {
  const Text buscado = wf_con_su_mes(tecleado);
  if (buscado == tecleado) id_sin_ano = id_dudoso;  // otherwise, he may type yet another year
  if (id_dudoso.isValid())
    return "Puede ser " + en_palabras(id_dudoso) + " o de un año posterior. Escriba también el año.";
  const Text no_esta = ws_basica::wf_por_que_no(buscado);
  DataStore todos("dws_periodos_mensual_abiert_y_cerrados");
  if (!leer_todos(todos)) return no_esta;
  todos.set_dates_meant(*dw_1.dates_meant());
  const int parecido = todos.preferred(wf_nombrados(todos, buscado));
  if (parecido == 0) return no_esta + (f_lleva_ano(buscado) ? Text(" Un mes nuevo ") + se_crea : "");

  const Text esta_cerrado = Text(" está cerrado: ") + se_abre;
  const Value suya = todos.get(parecido, "mes");  // months from old archives may lack their date
  if (f_lleva_ano(buscado) || suya.is_null()) return todos.get(parecido, "nombre") + esta_cerrado;
  const QDate mes = wf_entender(suya.date()).mes;
  const Text otro_ano = dw_1.row_count() > 0 ? " Para el de otro año escriba también el año." : "";
  if (otro_ano != "") id_sin_ano = mes;
  const Text su_nombre = todos.get(todos.find("mes", mes), "nombre");
  if (su_nombre.is_null()) return wf_no_existe(todos, mes) + otro_ano;
  todos.search(en_la_lista(), buscado);  // hides the month if the user has given it another name
  if (todos.find("mes", mes) == 0) return en_palabras(mes) + " se llama \"" + su_nombre + "\"." + otro_ano;
  return su_nombre + esta_cerrado + otro_ano;
}

Text ws_periodos_mensuales_abier_y_cerrados::wf_no_existe(const DataStore& meses, const QDate& mes) {
  if (mes < meses.get(1, "mes").date()) return en_palabras(mes) + " es anterior a los meses de esta empresa.";
  return en_palabras(mes) + " todavía no existe: " + se_crea;
}
