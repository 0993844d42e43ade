// Finds the month that the user means, and recognises one that is closed or doesn't exist yet.
#include "ui/select/ws_periodos_mensuales.h"

#include <algorithm>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/periodos.h"
#include "runtime/values/functions.h"

namespace {

constexpr const char* se_abre = "se abre de nuevo en Procesos > Cierre mensual.";
constexpr const char* se_crea = "se crea en Configuración > Períodos contables anuales y mensuales.";

// Adds the months of the next year that have begun, although nobody has created them yet. Otherwise a user
// who types "enero" this January would get last January, eleven months before his last documents.
void agregar_los_que_faltan(DataStore& meses) {
  const int ultimo = meses.row_count();
  if (meses.get(ultimo, "mes").is_null()) return;  // months from old archives may lack their date
  const QDate su_fecha = meses.get(ultimo, "mes").date();
  const Text ano = Number(meses.get(ultimo, "periodos_anuales_nombre_corto")) + 1;
  for (int correlativo = 1; correlativo <= 12; ++correlativo) {
    const QDate mes = QDate(su_fecha.year(), su_fecha.month(), 1).addMonths(correlativo);
    if (mes > today().date()) return;
    const Text nombre = wordcap(f_nombre_mes(mes.month())) + mes.toString(" 'de' yyyy");
    const Text numero = ano + " " + Text(correlativo);
    const int fila = meses.insert();
    meses.set(fila, "correlativo", correlativo);
    meses.set(fila, "nombre", nombre);
    meses.set(fila, "numero_en_el_ano", numero);
    meses.set(fila, "escrito", mes.toString("yyyy ") + nombre + mes.toString(" yyyy-MM-yyyy yy"));
    meses.set(fila, "leido", numero + " " + nombre);
    meses.set(fila, "meses_de_distancia", meses.get(ultimo, "meses_de_distancia") + correlativo);
  }
}

}  // namespace

// Prepares the list in which the user chooses the last month of a range that begins with `inicio`. If he
// types "mayo", he means the first May from `inicio` on. If he types only a year, he still means its latest
// month.
void preferir_meses_desde(DataStore& meses, const Text& inicio) {
  constexpr int un_ano = 10000;  // more than any `meses_de_distancia`, so the first year is preferred
  const int primero = meses.find("id_periodo_mensual", inicio);
  for (int fila = 1; primero > 0 && fila <= meses.row_count(); ++fila) {
    const int ano = fila < primero ? 9999 : meses.get(fila, "ano").text().toInt();
    meses.set(fila, "meses_de_distancia",
              coalesce(meses.original(fila, "meses_de_distancia"), 0) + ano * un_ano);
  }
}

// The running month keeps its distance: it is meant only if it has documents.
void preferir_meses_terminados(DataStore& meses) {
  for (int fila = 1; fila <= meses.row_count(); ++fila)
    if (const Value hace = meses.get(fila, "hace_meses"); hace > 0)
      meses.set(fila, "meses_de_distancia", hace);
}

Text ws_periodos_mensuales::wf_si_no_hay() const {
  return Text(si_no_hay::meses) + " Uno cerrado " + se_abre;
}

bool ws_periodos_mensuales_abier_y_cerrados::leer_todos() {
  if (todos_.transaction()) return true;
  todos_.set_transaction(conexionbd.of_bd());
  if (todos_.retrieve(gs_id_empresa) <= 0) return false;
  agregar_los_que_faltan(todos_);
  return true;
}

// Proposes the first open month. But if the books begin in the middle of a year, the months before are open
// and empty: then it proposes the first month with documents. The closing month is proposed only if no other
// is open, because an invoice that is entered there is missing from the VAT book of December.
int ws_periodos_mensuales::wf_si_no_se_nombra() {
  constexpr const char* con_documentos = "doctos_en_periodo > 0 and correlativo <> 13";
  const int primero = dw_1.find_where("correlativo <> 13");
  if (dw_1.find_where(con_documentos) <= primero || !leer_todos()) return primero;
  const Text empiezan = todos_.get(todos_.find_where(con_documentos), "id_periodo_mensual");
  return std::max(primero, dw_1.find("id_periodo_mensual", empiezan));
}

// Searches for the text with a blank behind it, so that its last number must match as a whole. Otherwise
// "2024 1" would find October if there is no January.
std::vector<int> ws_periodos_mensuales_abier_y_cerrados::wf_nombrados(DataStore& meses, const Text& tecleado,
                                                                      std::vector<Name> busca_en) {
  // "2024-05" is written as a date, so it means May, also if the fiscal year begins in July.
  if (match(tecleado, "[-/.]").is_true()) busca_en = {"escrito"};
  return meses.named(busca_en, tecleado + " ");
}

int ws_periodos_mensuales_abier_y_cerrados::wf_buscar(const Text& tecleado) {
  const int fila = wf_buscar_en_la_lista(tecleado);
  is_impedimento = "";
  if (trim(tecleado) == "" || !leer_todos()) return fila;
  const std::vector<int> nombrados = wf_nombrados(todos_, tecleado);
  const int buscado = todos_.preferred(nombrados);
  const Text id = todos_.get(buscado, "id_periodo_mensual");
  if (buscado == 0 || dw_1.find("id_periodo_mensual", id) > 0) return fila;
  // The typed text fits a month that isn't in the list, `buscado`. If it fits a month of the list with
  // another name, `fila`, equally well, the user hasn't named a single month: he may have typed only a year,
  // such as "2024". Then he gets the month of the list.
  const auto es_la_fila = [&](int nombrado) {
    return todos_.get(nombrado, "id_periodo_mensual") == dw_1.get(fila, "id_periodo_mensual");
  };
  if (fila > 0 && dw_1.get(fila, "correlativo") != todos_.get(buscado, "correlativo") &&
      std::ranges::any_of(nombrados, es_la_fila))
    return fila;
  const Text nombre = todos_.get(buscado, "nombre");
  is_impedimento =
      id.is_null() ? nombre + " todavía no existe: " + se_crea : nombre + " está cerrado: " + se_abre;
  return 0;
}

Text ws_periodos_mensuales_abier_y_cerrados::wf_por_que_no(const Text& buscado) const {
  if (is_impedimento == "") return ws_basica::wf_por_que_no(buscado);
  return is_impedimento + (dw_1.row_count() > 0 ? " Para el de otro año escriba también el año." : "");
}
