// Finds the month that the user means, and recognises a closed one.
#include "ui/select/ws_periodos_mensuales.h"

#include <algorithm>

#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/values/functions.h"

namespace {

constexpr const char* se_abre = "se abre de nuevo en Procesos > Cierre mensual.";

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

Text ws_periodos_mensuales::wf_si_no_hay() const {
  return Text(si_no_hay::meses) + " Uno cerrado " + se_abre;
}

bool ws_periodos_mensuales::leer_todos() {
  if (todos_.transaction()) return true;
  todos_.set_transaction(conexionbd.of_bd());
  return todos_.retrieve(gs_id_empresa) > 0;
}

// Proposes the first open month. But if the books begin in the middle of a year, the months before are open
// and empty: then it proposes the first month with documents.
int ws_periodos_mensuales::wf_si_no_se_nombra() {
  constexpr const char* con_documentos = "doctos_en_periodo > 0";
  if (dw_1.find_where(con_documentos) <= 1 || !leer_todos()) return 1;
  return dw_1.find("id_periodo_mensual", todos_.get(todos_.find_where(con_documentos), "id_periodo_mensual"));
}

int ws_periodos_mensuales::wf_buscar(const Text& tecleado) {
  const int fila = ws_periodos_mensuales_abier_y_cerrados::wf_buscar(tecleado);
  is_cerrado = "";
  if (trim(tecleado) == "" || !leer_todos()) return fila;
  const std::vector<int> nombrados = wf_nombrados(todos_, tecleado);
  const int buscado = todos_.preferred(nombrados);
  if (buscado == 0 || todos_.get(buscado, "periodo_abierto") == "S") return fila;
  // The typed text fits a closed month, `buscado`. If it fits an open month with another name, `fila`,
  // equally well, the user hasn't named a single month: he may have typed only a year, such as "2024". Then
  // he gets the open month.
  const auto es_la_fila = [&](int nombrado) {
    return todos_.get(nombrado, "id_periodo_mensual") == dw_1.get(fila, "id_periodo_mensual");
  };
  if (fila > 0 && dw_1.get(fila, "correlativo") != todos_.get(buscado, "correlativo") &&
      std::ranges::any_of(nombrados, es_la_fila))
    return fila;
  is_cerrado = todos_.get(buscado, "nombre");
  return 0;
}

Text ws_periodos_mensuales::wf_por_que_no(const Text& buscado) const {
  if (is_cerrado == "") return ws_periodos_mensuales_abier_y_cerrados::wf_por_que_no(buscado);
  return is_cerrado + " está cerrado: " + se_abre +
         (dw_1.row_count() > 0 ? " Para el de otro año escriba también el año." : "");
}
