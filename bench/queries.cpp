// Benchmark for the lists of all documents and of all journal lines, from the command to their first page.
#include <QApplication>

#include "app/conexiones.h"
#include "bench/bare_fetch.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "bench/open_books.h"
#include "common/empresa_actual.h"
#include "runtime/window/datawindow.h"

// Times a window from its creation until its pending events, painting included, are processed, and
// holds the fastest run against a bare fetch of the same query. Both lists need the connections
// and the company that measure_queries() opens first.
static void measure(const QString& database, const char* window, const char* name) {
  BareFetch bare(database);
  double ours = 1e9, beside = 1e9;
  for (int run = 0; run < 3; ++run) {
    std::unique_ptr<Window> query;
    ours = std::min(ours, milliseconds(
                              [&] {
                                query.reset(Windows::prepare(window));
                                query->show();
                                QApplication::processEvents();
                              },
                              1));
    // The query is taken from the window that was just opened, so the bare fetch can only come
    // second.
    const QByteArray sql = query_of(*query->findChild<DataWindow*>("dw_1"));
    beside = std::min(beside, milliseconds([&] { bare.fetch(sql); }, 1));
  }
  print_ratio(name, ours, beside, 1.5);
}

void measure_queries(const QString& database) {
  const OpenBooks books(database);
  Text company;
  conexionbd.of_bd().select("SELECT FIRST 1 id_empresa FROM empresas").into(company);
  // Without a company nothing is held, which main() treats as an error.
  if (abrir_empresa(company)) return;
  measure(database, "w_consulta_documentos", "list of 500,000 documents");
  measure(database, "w_consulta_detalles_de_diario", "list of 1,000,000 journal lines");
}
