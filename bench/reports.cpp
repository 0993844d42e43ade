// What statements are measured by: the trial balance of the busiest month, from the user's answer to the
// first page on the screen.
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
#include "windows.h"

namespace {

// With all months open, all entries of five years are added up.
void measure_balances() {
  Connection& bd = conexionbd.of_bd();
  Text month;
  bd.select("SELECT FIRST 1 id_periodo_mensual FROM periodos_mensuales ORDER BY mes DESC").into(month);
  const Connection::Snapshot one_moment(bd);
  const double sum = milliseconds(
      [&] {
        bd.select(
              "SELECT COUNT(*) FROM (SELECT idf_cuenta_contable || '' cuenta, SUM(cantidad) suma "
              "FROM detalles_de_diario GROUP BY 1)")
            .value_or(0);
      },
      3);
  const double balances = milliseconds([&] { saldos_al_fin_del_mes(month); }, 3);
  print_ratio("balances at the end of five open years", balances, sum, 2);
}

}  // namespace

void measure_reports(const QString& database) {
  prepare_windows();
  const OpenBooks books(database);
  Text company, month;
  conexionbd.of_bd()
      .select(
          "SELECT e.id_empresa, m.id_periodo_mensual FROM empresas e "
          "JOIN periodos_anuales a ON a.idf_empresa = e.id_empresa "
          "JOIN periodos_mensuales m ON m.idf_periodo_anual = a.id_periodo_anual WHERE m.mes = :mes",
          QDate(2024, 5, 1))
      .into(company, month);
  if (abrir_empresa(company)) return;

  double until_asked = 1e9;
  QElapsedTimer since_the_command, since_the_answer;
  unattended().at_window = [&](Window& dialog) {
    until_asked = std::min(until_asked, double(since_the_command.nsecsElapsed()) / 1e6);
    dialog.findChild<DataWindow*>("dw_1")->set(1, "periodo_inicio", month);
    since_the_answer.start();
    trigger(dialog, "pb_aceptar_clicked");
    return true;
  };
  since_the_command.start();
  Window* balance = Windows::prepare("wr_balance_de_saldos");
  balance->show();
  QApplication::processEvents();
  const DataWindow& report = *balance->findChild<DataWindow*>("dw_1");
  BareFetch bare(database);
  double ours = 1e9, beside = 1e9;
  for (int run = 0; run < 5; ++run) {
    beside = std::min(beside, milliseconds([&] { bare.fetch(query_of(report)); }, 1));
    since_the_command.start();
    trigger(*balance, "ue_recuperar");
    QApplication::processEvents();
    ours = std::min(ours, double(since_the_answer.nsecsElapsed()) / 1e6);
  }
  std::printf("%d accounts\n", report.row_count());
  print_time("parameter dialog of a report, from the command to its picture", until_asked, 100);
  print_ratio("trial balance of 100,000 lines, from the answer to the first page", ours, beside, 2);
  delete balance;
  measure_balances();
  unattended() = {};
}
