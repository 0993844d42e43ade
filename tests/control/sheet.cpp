// Opens and closes the sheet.
#include "tests/control/sheet.h"

#include "runtime/database/faults.h"
#include "runtime/window/unattended.h"

// Keeps a sheet open for the length of one test and logs what its datawindows report. The handlers
// append lines such as "debe=150" to `told`; a changed item is then answered by the test's
// `changing`, or with 0 if none is set.
int w_sheet::dw_2_itemchanged(int, Text column, Text data) {
  told += column.text() + '=' + data.text();
  return changing ? changing(column.text(), data.text()) : 0;
}

int w_sheet::dw_2_itemerror(int, Text column, Text data) {
  told += "refused " + column.text() + '=' + data.text();
  return silent;
}

int w_sheet::dw_2_textrefused(Text help) {
  told += "not typed: " + help.text();
  return 1;
}

ControlTest::ControlTest() {
  // Captures `this`, so the destructor must take the reporter back before `messages` is gone.
  set_fault_reporter([this](const Text&, const Text& message) { messages += message.text(); });
  // Without `at_window`, a new window would ignore a click where the test has clicked last.
  unattended().at_window = [](Window&) { return false; };
  Windows::add<w_sheet>();
  open_window("w_sheet");
  // Relies on the window just opened being the last in the list; the cast yields null for any
  // other class.
  sheet = dynamic_cast<w_sheet*>(Windows::all().back());
  window = Ventana(sheet);
  esperar();
}

ControlTest::~ControlTest() {
  window.cerrar();
  set_fault_reporter({});
  // These settings outlive the fixture, so the next test would inherit them.
  unattended() = {};
}

void ControlTest::show(DataWindow& datawindow, const QString& source) {
  QString fault;
  const auto definition = Definition::parse("prueba", source, &fault);
  // A failure leaves only this function: the datawindow keeps its old definition and the calling
  // test runs on.
  ASSERT_EQ(fault, "");
  datawindow.set_definition(definition);
}

// `protect` depends on the row: a debe of 150.00 gives 1 for haber, a null debe gives 0.
const char* const journal_lines = R"(grid
columns
  cuenta       text 20
  descripcion  text 12
  debe         decimal 2
  haber        decimal 2
  fecha        date
default height 52
header 64
  text    t_1  9    4 453 "Cuenta" bold
  text    t_2  471  4 900 "Descripción" bold
  text    t_3  1380 4 393 "Debe" bold right
  text    t_4  1782 4 393 "Haber" bold right
  text    t_5  2190 4 240 "Fecha" bold
detail 64
  column  cuenta       9    4 453 mask "#-##-###" tab background 16776960
  column  descripcion  471  4 900 tab background 16777215
  column  debe         1380 4 393 right format "###,###,##0.00" tab background 16777215
  column  haber        1782 4 393 right format "###,###,##0.00" tab background 16777215
    protect = if(isnull(debe),0,1)
  column  fecha        2190 4 240 mask "dd/mm/yyyy" tab
footer 64
  text    t_6        471  4 900 "Sumas" right
  compute suma_debe  1380 4 393 right format "###,###,##0.00" = sum(debe for all)
)";
