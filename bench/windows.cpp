// Benchmark for what the user feels: from a key or the mouse wheel to the redrawn window.
#include <QApplication>
#include <QKeyEvent>
#include <QScrollBar>

#include "bench/measure.h"
#include "bench/measures.h"
#include "runtime/window/application.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/inputs.h"

namespace {

// Opens real windows over the database, sends them events as Qt would, and stops the clock once
// the event queue has been worked off, so the redrawing counts too. A window is filled and shown
// before its first measurement. Typing is tested on the customers, and scrolling on the far longer
// journal.
constexpr const char* customers = R"(list
select
    SELECT nit, razon_social, nombre_comercial FROM clientes_y_proveedores ORDER BY nit
detail 60
  column  nit                  9 0  453
  column  razon_social       471 0 1200
  column  nombre_comercial  1680 0 1200
)";

constexpr const char* journal_lines = R"(list
select
    SELECT idf_documento_contable, descripcion, cantidad FROM detalles_de_diario
detail 60
  column   idf_documento_contable     9 0  900
  column   descripcion              918 0 1200
  column   cantidad                2127 0  453  right format "###,###,##0.00"
  compute  numero                  2589 0  300  right = getrow()
)";

// The list is filled before the window is shown, so the first picture already has the rows. A
// failed retrieval ends the program, since times for an empty list would mean nothing.
class w_lista : public Window {
  Q_OBJECT

 public:
  w_lista(Connection& bd, const char* source) : Window(Kind::Main, "Lista", 3100, 2000) {
    QString fault;
    dw_1.set_definition(Definition::parse("lista", source, &fault));
    dw_1.set_transaction(bd);
    if (dw_1.retrieve() < 0) std::exit(1);
    show();
  }

  LineEdit sle_buscar{*this, "sle_buscar", {9, 8, 2900, 92}};
  DataWindow dw_1{*this, "dw_1", "", {9, 120, 2900, 1700}};

 public slots:
  void sle_buscar_changed() { dw_1.search({"razon_social", "nombre_comercial", "nit"}, sle_buscar.text()); }
};

// The key code is 0 because the letter travels as the event's text. sendEvent() returns once the
// key is handled, but widgets usually repaint through posted events, so processEvents() belongs to
// the measured time.
double type(w_lista& window, QChar letter) {
  QKeyEvent key(QEvent::KeyPress, 0, Qt::NoModifier, letter);
  return milliseconds(
      [&] {
        QApplication::sendEvent(&window.sle_buscar, &key);
        QApplication::processEvents();
      },
      1);
}

void measure_typing(Connection& bd) {
  constexpr int runs = 5;
  double first = 1e9, next = 1e9;
  for (int run = 0; run < runs; ++run) {
    // A new window for each run makes 'd' the first key of a search again.
    w_lista window(bd, customers);
    // Finishes the first drawing of the window, which would otherwise be charged to the first key.
    QApplication::processEvents();
    first = std::min(first, type(window, 'd'));
    double slowest = 0;
    for (const QChar letter : QString("istribuidora lo")) slowest = std::max(slowest, type(window, letter));
    // Takes the slowest key within a run, then the best run: slowest keys of 20, 12 and 14 ms give
    // 12. So a key that is slow in every run still shows.
    next = std::min(next, slowest);
  }
  // The first key of a search takes longer, because it also prepares the texts to search. 33 ms are two
  // frames of the screen, and still seem immediate.
  print_time("the first key there, up to the picture", first, 33);
  print_time("the slowest of the next ones", next, 16);
}

void measure_scrolling(Connection& bd) {
  w_lista window(bd, journal_lines);
  QApplication::processEvents();
  double worst = 0;
  // Here the worst of the 50 pages counts, so a single slow page is enough to exceed the limit.
  for (int page = 0; page < 50; ++page)
    worst =
        std::max(worst, milliseconds(
                            [&] {
                              window.dw_1.verticalScrollBar()->triggerAction(QScrollBar::SliderPageStepAdd);
                              QApplication::processEvents();
                            },
                            1));
  print_time("scroll one page in 1,000,000 rows", worst, 16);
}

}  // namespace

void measure_windows(const QString& database) {
  prepare_application();
  Connection bd;
  if (!bd.open(database, "sysdba", "")) return;
  measure_typing(bd);
  measure_scrolling(bd);
}

#include "windows.moc"
