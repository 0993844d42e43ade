// Finds the month that the user means, and asks for the year where he may mean several.
#include "ui/select/ws_periodos_mensuales.h"

#include <QRegularExpression>
#include <algorithm>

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
  elegido_ = wf_elegido(parametro);
  su_ano_ = ultimo_.para_ingresar(elegido_.isValid() ? elegido_ : ultimo_.mes);
  dw_1.set_dates_meant({su_ano_.month, DatesMeant::up_to(today().date()).last});
  return filas;
}

// w_reconciliacion opens this list with the month of the last bank statement.
QDate ws_periodos_mensuales_abier_y_cerrados::wf_elegido(const Text& parametro) const {
  const int fila = dw_1.find("id_periodo_mensual", parametro);
  return fila > 0 ? dw_1.get(fila, "mes").date() : QDate();
}

// The month that the user chose last for documents tells the year only when he enters more of them. If the
// list is opened with a month, he is doing something else, for example reversing a document.
QDate ws_periodos_mensuales::wf_elegido(const Text& parametro) const {
  return parametro == "" ? gd_mes_ingresado.value(gs_id_empresa.text()) : QDate();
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

// Proposes the first open month. But if the books begin in the middle of a year, the months before are open
// and empty: then it proposes the first month with documents. The closing month is proposed only if no other
// is open, because an invoice that is entered there is missing from the VAT book of December.
//
// If an office never closes its months, the first open month is last January. This January, its sales would
// be entered there. So instead of a month that is a year old, the month of the latest documents is proposed,
// and in a new company the first month of this fiscal year. In older books, such as those of a client who
// comes once a year, the latest month is proposed once they fill a year.
int ws_periodos_mensuales::wf_si_no_se_nombra() {
  const int primero = dw_1.find_where("correlativo <> 13");
  const QDate abierto = dw_1.get(primero, "mes").date(), ultimo = std::min(ultimo_.mes, este_mes()),
              hace_un_ano = este_mes().addYears(-1);
  int de_ahora = 0;
  if (abierto <= hace_un_ano && ultimo_.id == "")
    de_ahora = mes_desde(dw_1, hace_un_ano.addMonths(1), "correlativo = 1");
  else if (abierto <= hace_un_ano && (ultimo > hace_un_ano || months_between(abierto, ultimo) >= 11))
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

// In March 2027, "febrero" is February 2027. But if the user works in 2026, and the list has February 2026,
// he may mean either: then no month is chosen, and a message asks for the year. He gets February 2026 without
// this question if he chose January or February 2026 last, or if the company is new and has only old months.
//
// A month that is closed, so that the list lacks it, isn't meant. But if he chose it last, he is told that it
// is closed. To reverse a document of February 2026, the list is opened with this month, so he may mean it.
int ws_periodos_mensuales_abier_y_cerrados::wf_buscar(const Text& tecleado) {
  id_dudoso = {};
  const int fila = wf_buscar_en_la_lista(wf_con_su_mes(tecleado));
  if (trim(tecleado) == "" || f_lleva_ano(tecleado) || dw_1.get(fila, "mes").is_null()) return fila;
  const QDate reciente = dw_1.dates_meant()->in_its_year(dw_1.get(fila, "mes").date());
  QDate mes = su_ano_.in_its_year(reciente);
  const QDate marcado = ws_periodos_mensuales_abier_y_cerrados::wf_elegido(message().text);
  if (marcado.isValid() && marcado.month() == mes.month()) mes = std::min(mes, marcado);
  while (mes < reciente && mes != elegido_ && dw_1.find("mes", mes) == 0) mes = mes.addYears(1);
  const int despues = months_between(elegido_, mes);
  const bool empieza_libros_viejos = ultimo_.id == "" && ultimo_.fin_del_ano < este_mes().addYears(-1);
  if (mes == reciente || despues == 0 || despues == 1 || empieza_libros_viejos) return dw_1.find("mes", mes);
  id_dudoso = mes;
  return 0;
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
  todos.set_dates_meant(su_ano_);
  const int parecido = todos.preferred(wf_nombrados(todos, buscado));
  if (parecido == 0) return no_esta + (f_lleva_ano(buscado) ? Text(" Un mes nuevo ") + se_crea : "");

  const Text esta_cerrado = Text(" está cerrado: ") + se_abre;
  const Value suya = todos.get(parecido, "mes");  // months from old archives may lack their date
  if (f_lleva_ano(buscado) || suya.is_null()) return todos.get(parecido, "nombre") + esta_cerrado;
  const QDate mes = su_ano_.in_its_year(suya.date());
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
