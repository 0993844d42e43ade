// Benchmark for catalogue windows: opens a chart of 5,000 accounts, and types into it.
#include <QApplication>
#include <QKeyEvent>
#include <QTemporaryDir>
#include <memory>

#include "app/conexiones.h"
#include "bench/bare_fetch.h"
#include "bench/books.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "bench/open_books.h"
#include "common/empresa_actual.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/events.h"
#include "runtime/window/unattended.h"

namespace {

// Times two things in the window of accounts: opening it with a full chart, and the slowest single
// key while new accounts are typed. The chart is written into a fresh database in a temporary
// folder, and the opening is compared with a bare fetch of the window's own query.
constexpr const char* company = "CATALOGO";

bool write_chart(Connection& bd) {
  // The company must be there first, because each account refers to it.
  if (bd.execute("INSERT INTO empresas (id_empresa, nombre, mascara_de_cuenta) "
                 "VALUES (:id, 'Catálogo', '#-##-##-###')",
                 company) < 0)
    return false;
  // The codes run from 10000007 to 10035000 in steps of 7. They have the eight digits of the mask,
  // and stay below the codes 10199001 and 10199002 that are typed later.
  for (int number = 1; number <= 5'000; ++number)
    if (bd.execute(
            "INSERT INTO cuentas_contables (id_cuenta_contable, idf_tipo_de_cuenta, idf_empresa, cuenta, "
            "nombre, uso_de_la_cuenta, es_cuenta_de_isr, cuenta_activa, nivel_de_la_cuenta) "
            "VALUES (:llave, '0004', :empresa, :cuenta, :nombre, 'O', 'E', 'S', 4)",
            QString("C%1").arg(number), company, QString::number(10'000'000 + number * 7),
            QString("Cuenta de clientes %1").arg(number)) < 0)
      return false;
  // The commit returns a fault, so no fault becomes true.
  return !bd.commit();
}

// Returns the longest time from a key to the redrawn window.
double slowest_key(const QString& keys) {
  double worst = 0;
  for (const QChar key : keys) {
    // Qt's codes for letters are those of the capitals, so "c" is sent as the code of "C" while
    // the event's text keeps the small letter.
    const int code = key == '\n'  ? int(Qt::Key_Return)
                     : key == '+' ? int(Qt::Key_F4)
                                  : int(key.toUpper().unicode());
    QKeyEvent press(QEvent::KeyPress, code, Qt::NoModifier,
                    key.isLetterOrNumber() ? QString(key) : QString());
    // The focus is looked up for each key, because a key may move it to another control. Handling
    // the waiting events brings the redrawing into the measured time.
    const auto type = [&] {
      QApplication::sendEvent(QApplication::focusWidget(), &press);
      QApplication::processEvents();
    };
    worst = std::max(worst, milliseconds(type, 1));
  }
  return worst;
}

}  // namespace

void measure_accounts() {
  const QTemporaryDir folder;
  const QString database = books_file(folder.path(), {1'000, 100, 10, 1});
  const OpenBooks books(database);
  if (!write_chart(conexionbd.of_bd()) || abrir_empresa(company)) qFatal("The chart can't be written");

  unattended().at_window = [](Window&) { return true; };
  std::unique_ptr<Window> chart;
  const double ours = milliseconds([&] {
    chart.reset(Windows::prepare("w_cuentas_contables"));
    chart->show();
    chart->activateWindow();
    QApplication::processEvents();
  });
  const DataWindow& accounts = *chart->findChild<DataWindow*>("dw_1");
  // The query and its arguments are taken from the open window, so both sides fetch the same rows.
  BareFetch bare(database);
  const double beside = milliseconds([&] { bare.fetch(query_of(accounts)); });
  std::printf("%d accounts\n", accounts.row_count());
  print_ratio("chart of accounts, from the command to its picture", ours, beside, 2);
  print_time("typing a new account, the slowest key",
             slowest_key("+10199001\nCaja de la tarde\n+10199002\nOtra"), 16);
  // The window goes first, while the handler set above is still in place. The settings outlive
  // this function, so they are cleared for whatever runs next.
  chart.reset();
  unattended() = {};
}
