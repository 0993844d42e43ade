// Benchmark for closing the busiest month after years whose months are all open, on a copy of the books.
#include <QFile>

#include "app/conexiones.h"
#include "bench/bare_fetch.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "bench/open_books.h"
#include "periods/cierre_mensual.h"

namespace {

void measure(const QString& database) {
  const OpenBooks books(database);
  // The benchmark closes May, so the earlier months of its year must be closed.
  Connection& bd = conexionbd.of_bd();
  // There is no WHERE, so every month gets a new state: January to April 2024 are closed, and all
  // others, those of earlier years included, are open.
  const Fault fault = bd.execute_and_commit(
      "UPDATE periodos_mensuales SET periodo_abierto = "
      "IIF(mes BETWEEN DATE '2024-01-01' AND DATE '2024-04-01', 'N', 'S')");
  const Text month =
      bd.select("SELECT id_periodo_mensual FROM periodos_mensuales WHERE mes = DATE '2024-05-01'")
          .value_or("");
  BareFetch bare(database);
  // Each side keeps its fastest run, and any real time is below the starting value.
  double ours = 1e9, beside = 1e9;
  for (int run = 0; run < 3; ++run) {
    bool done = !fault;
    // The yardstick is one grouped sum over all lines up to and including May.
    beside = std::min(
        beside, milliseconds(
                    [&] {
                      bare.fetch(
                          "SELECT d.idf_cuenta_contable, SUM(d.cantidad) FROM periodos_mensuales m "
                          "JOIN documentos_contables dc ON dc.idf_periodo_mensual = m.id_periodo_mensual "
                          "JOIN detalles_de_diario d ON d.idf_documento_contable = dc.id_documento_contable "
                          "WHERE m.mes <= DATE '2024-05-01' GROUP BY 1");
                    },
                    1));
    ours = std::min(ours, milliseconds([&] { done = done && cerrar_mes(month) == 1; }, 1));
    // The month is opened again so that the next run can close it. After any failure the function
    // returns before it prints a ratio.
    if (!done || abrir_mes(month) != 1) return;
  }
  print_ratio("closing a month of 100,000 lines with five open years", ours, beside, 2);
}

}  // namespace

void measure_closing(const QString& database) {
  const QString copy = database + ".closing";
  // QFile::copy doesn't overwrite, so a copy left by an interrupted run must go first.
  QFile::remove(copy);
  if (QFile::copy(database, copy)) measure(copy);
  QFile::remove(copy);
}
