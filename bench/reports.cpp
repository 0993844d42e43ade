// Benchmark for reports of the busiest month, compared with a bare fetch of the same query.
#include <QApplication>

#include "app/conexiones.h"
#include "app/globales.h"
#include "bench/bare_fetch.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "bench/open_books.h"
#include "common/empresa_actual.h"
#include "common/saldos.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/events.h"
#include "runtime/window/unattended.h"

namespace {

using Answer = std::pair<const char*, Value>;
struct Report {
  const char *window, *name;
  double at_most;  // highest allowed time, as a multiple of the bare query's
  std::vector<Answer> answers;
  const char* bare = nullptr;  // the query to compare with, if the report's own query adds up no entries
};

// `|| ''` avoids the accounts' index: reading all lines in one pass is faster.
const char* const all_entries =
    "SELECT idf_cuenta_contable || '', SUM(cantidad) FROM detalles_de_diario GROUP BY 1";

// The stored balances of a month are used only if the month is closed. So with all months open, the program
// adds up the entries of five years.
void measure_balances(const QString& database) {
  const OpenBooks books(database, OpenBooks::As::Copy);
  Connection& bd = conexionbd.of_bd();
  if (bd.execute_and_commit("UPDATE periodos_mensuales SET periodo_abierto = 'S'"))
    qFatal("The months can't be opened");
  Text month;
  bd.select("SELECT FIRST 1 id_periodo_mensual FROM periodos_mensuales ORDER BY mes DESC").into(month);
  BareFetch bare(database);
  const double sum = milliseconds([&] { bare.fetch(all_entries); }, 3);
  const Connection::Snapshot one_moment(bd);
  const double balances = milliseconds([&] { saldos_al_fin_del_mes(month); }, 3);
  print_ratio("balances at the end of five open years", balances, sum, 2);
}

}  // namespace

namespace {

// Measures the time from the user's answer until the first page is drawn.
void measure(const QString& database, const Report& report) {
  double until_asked = 1e9;
  QElapsedTimer since_the_command, since_the_answer;
  unattended().at_window = [&](Window& dialog) {
    until_asked = std::min(until_asked, double(since_the_command.nsecsElapsed()) / 1e6);
    DataWindow& form = *dialog.findChild<DataWindow*>("dw_1");
    for (const auto& [field, answer] : report.answers) form.set(1, field, answer);
    since_the_answer.start();
    trigger(dialog, "pb_aceptar_clicked");
    return true;
  };
  since_the_command.start();
  const std::unique_ptr<Window> window(Windows::prepare(report.window));
  window->show();
  QApplication::processEvents();
  const DataWindow& rows = *window->findChild<DataWindow*>("dw_1");
  BareFetch bare(database);
  double ours = 1e9, beside = 1e9;
  for (int run = 0; run < 3; ++run) {
    beside = std::min(
        beside, milliseconds([&] { bare.fetch(report.bare ? QByteArray(report.bare) : query_of(rows)); }, 1));
    since_the_command.start();
    trigger(*window, "ue_recuperar");
    QApplication::processEvents();
    ours = std::min(ours, double(since_the_answer.nsecsElapsed()) / 1e6);
  }
  print_ratio(report.name, ours, beside, report.at_most);
  static bool is_first = true;
  if (std::exchange(is_first, false))
    print_time("parameter dialog of a report, from the command to its picture", until_asked, 100);
  unattended() = {};
}

}  // namespace

void measure_reports(const QString& database) {
  measure_balances(database);
  const OpenBooks books(database);
  Text company, year, month;
  conexionbd.of_bd()
      .select(
          "SELECT e.id_empresa, a.id_periodo_anual, m.id_periodo_mensual FROM empresas e "
          "JOIN periodos_anuales a ON a.idf_empresa = e.id_empresa "
          "JOIN periodos_mensuales m ON m.idf_periodo_anual = a.id_periodo_anual WHERE m.mes = :mes",
          QDate(2024, 5, 1))
      .into(company, year, month);
  if (abrir_empresa(company)) return;

  const Answer first{"periodo_inicio", month}, last{"periodo_final", month};
  for (const Report& report : std::vector<Report>{
           {"wr_balance_de_saldos",
            "trial balance of 100,000 lines, from the answer to the first page",
            2,
            {first}},
           {"wr_balance_general", "balance sheet", 2, {last}, all_entries},
           {"wr_estado_de_resultados", "income statement", 2, {last}, all_entries},
           {"wr_estado_de_resultados_acumulado", "income statement of twelve months", 2, {{"ano", year}}},
           {"wr_libro_mayor", "general ledger of 100,000 lines", 1.5, {first}},
           {"wr_iva_credito_v3", "VAT purchase book", 2.0, {first}},
           {"wr_saldos_a_clientes", "balances of 50,000 customers", 1.5, {}},
           {"wr_movimiento_de_una_cuenta",
            "entries of all accounts in a month",
            2,
            {first, last, {"cuenta_inicial", "0"}, {"cuenta_final", "9999999999"}}},
           {"wr_saldos_mensuales_de_cuentas",
            "balances at the end of a month",
            1.5,
            {first, last, {"cuenta_inicial", "0"}, {"cuenta_final", "9999999999"}}},
           {"wr_exportacion_tablas_dinamicas", "100,000 lines for other programs", 1.5, {first, last}},
       })
    measure(database, report);
}
