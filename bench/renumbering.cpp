// Benchmark for renumbering a month, from the user's command until it is stored, compared with plain
// statements on the same copy of the books.
#include <QFile>

#include "app/conexiones.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "bench/open_books.h"
#include "common/empresa_actual.h"
#include "common/messagebox.h"
#include "runtime/database/query.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/unattended.h"

namespace {

// Fills one month up to this number of documents, then lets the program's own window renumber it,
// with a handler that answers its dialogs. The comparison updates the same documents one by one,
// in the order of the window's list. Both sides store their numbers in the database, so all of
// this happens on a copy of the books.
constexpr int documents = 100'000;

// Moves documents from other months into the busiest one until it has 100,000, and returns that month.
Text crowded_month(Connection& bd) {
  const Text month =
      bd.select("SELECT id_periodo_mensual FROM periodos_mensuales WHERE mes = DATE '2024-05-01'")
          .value_or("");
  const int present =
      bd.select("SELECT COUNT(*) FROM documentos_contables WHERE idf_periodo_mensual = :month", month)
          .value_or(0);
  // ROWS limits the update to the documents that the month still lacks: with 8,000 present, it
  // moves 92,000.
  if (bd.execute("UPDATE documentos_contables SET idf_periodo_mensual = :month "
                 "WHERE idf_periodo_mensual <> :month ROWS :missing",
                 month, documents - present) < 0 ||
      bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'S'") < 0 || bd.commit())
    qFatal("%s", qUtf8Printable(bd.sqlerrtext().text()));
  return month;
}

bool number_plainly(Connection& bd, const DataWindow& list) {
  // One Query object serves all rows; only the parameters change from row to row.
  Query numbering(
      bd, "UPDATE documentos_contables SET secuencia_mes_fiscal = :number WHERE id_documento_contable = :id");
  for (int row = 1; row <= list.row_count(); ++row)
    if (numbering.execute({row, list.get(row, "id_documento_contable")}) != 1) return false;
  // The commit is part of the measured time, since the program's side also runs until its numbers
  // are stored.
  return !bd.commit();
}

void measure() {
  Connection& bd = conexionbd.of_bd();
  const Text month = crowded_month(bd);
  if (abrir_empresa(bd.select("SELECT id_empresa FROM empresas").value_or(""))) return;
  // Replaces the handler from main(), which would end the program at the first dialog. A message
  // box is answered with its "cb_si" button; any other dialog closes with the month as its result.
  unattended().at_window = [&](Window& dialog) {
    if (!dialog.message().as<str_parametros_mb>()) return dialog.close_with(month);
    trigger(dialog, "cb_si_clicked");
    return true;
  };
  const std::unique_ptr<Window> window(Windows::prepare("w_proceso_renumerar_periodo_mensual"));
  trigger(*window, "ue_post_open");
  const DataWindow& list = *window->findChild<DataWindow*>("dw_1");
  double ours = 1e9, bare = 1e9;
  for (int run = 0; run < 3; ++run) {
    bare = std::min(bare, milliseconds([&] { number_plainly(bd, list); }, 1));
    ours = std::min(ours, milliseconds([&] { trigger(*window, "ue_cambiar"); }, 1));
  }
  std::printf("%d documents\n", list.row_count());
  print_ratio("renumbering a month of 100,000 documents", ours, bare, 1.5);
}

}  // namespace

void measure_renumbering(const QString& database) {
  const OpenBooks books(database, OpenBooks::As::Copy);
  measure();
  // The handler refers to local variables of measure(), so it must not stay in place after that
  // function has returned.
  unattended() = {};
}
