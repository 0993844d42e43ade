// Clipboard, browser, calculator, printers.
#include "runtime/window/services.h"

#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QDesktopServices>
#include <QDialogButtonBox>
#include <QLocale>
#include <QPainter>
#include <QPrintDialog>
#include <QPrinter>
#include <QPrinterInfo>
#include <QProcess>
#include <QPushButton>
#include <QRandomGenerator>
#include <QUrl>

#include "runtime/database/faults.h"
#include "runtime/datawindow/printer.h"
#include "runtime/window/front.h"
#include "runtime/window/unattended.h"

// Connects the program with the desktop: clipboard, browser, calculator and printers. Functions
// set in unattended() take the place of other programs and of the printer dialog, so
// open_web_page(), start_calculator() and run() look there first. choose_default_printer() builds
// on choose_printer(), while print_picture() shows a dialog of its own, and both dialogs go
// through run(). Problems with the calculator or a printer reach the user through report_fault().
void copy_to_clipboard(const Text& text) { QApplication::clipboard()->setText(text.text()); }

void open_web_page(const Text& address) {
  if (unattended().at_other_program) return unattended().at_other_program(address);
  QDesktopServices::openUrl(QUrl::fromUserInput(address.text()));
}

void start_calculator() {
#ifdef Q_OS_WIN
  const QStringList programs{"calc.exe"};
#else
  const QStringList programs{"gnome-calculator", "kcalc", "mate-calc", "galculator", "xcalc"};
#endif
  // The substitute gets the first name in the list, whether or not that program is installed.
  if (unattended().at_other_program) return unattended().at_other_program(programs.first());
  // startDetached() returns false if a program can't be started, so the next one is tried. The
  // fault below is reached only when all have failed.
  for (const QString& program : programs)
    if (QProcess::startDetached(program, {})) return;
  report_fault("Calculadora",
               "No hay ninguna calculadora instalada en esta computadora. Sirve una de estas: " +
                   Text(programs.join(", ")) + ".");
}

std::optional<qint64> number_by_system(const Text& text) {
  bool is_number = false;
  const double number = QLocale::system().toDouble(text.text(), &is_number);
  // The cast cuts off the fraction towards zero: 12.9 gives 12, and -12.9 gives -12. Text that
  // isn't a number gives no value, so callers can tell it from 0.
  return is_number ? std::optional(qint64(number)) : std::nullopt;
}

int random_number(int highest) {
  // bounded() excludes its upper end, hence the + 1: a `highest` of 6 draws from 1 to 6. Anything
  // below 1 gives 1.
  return highest < 1 ? 1 : QRandomGenerator::global()->bounded(1, highest + 1);
}

namespace {

bool run(QPrintDialog& dialog) {
  if (unattended().at_printer_dialog) return unattended().at_printer_dialog();
  return dialog.exec() == QDialog::Accepted;
}

}  // namespace

bool choose_printer(Text& name) {
  // With a substitute for the dialog, this works on a computer without printers too.
  if (!unattended().at_printer_dialog && QPrinterInfo::availablePrinterNames().isEmpty()) {
    report_fault("Impresora", "No hay ninguna impresora instalada en esta computadora.");
    return false;
  }
  QPrinter printer;
  printer.setPrinterName((name == "" ? default_printer() : name).text());
  Asking<QPrintDialog> dialog(&printer, front_window());
  // The user only chooses a printer here. The options for printing are asked elsewhere.
  dialog.setWindowTitle("Elegir la impresora");
  dialog.setOptions({});
  // Makes the dialog wide enough for its title.
  if (auto* names = dialog.findChild<QComboBox*>()) names->setMinimumWidth(300);
  // findChild() returns null if the dialog has no such part, so its look is adjusted only where
  // Qt's own widgets are found.
  if (auto* buttons = dialog.findChild<QDialogButtonBox*>()) {
    buttons->button(QDialogButtonBox::Ok)->setText("&Aceptar");
    for (QAbstractButton* button : buttons->buttons())
      if (buttons->buttonRole(button) == QDialogButtonBox::ResetRole) button->hide();
  }
  if (!run(dialog)) return false;
  // The dialog stores the choice in `printer`. After a cancel this line isn't reached, and the
  // caller's `name` keeps its old value.
  name = printer.printerName();
  return true;
}

void choose_default_printer() {
  Text printer;
  if (!choose_printer(printer)) return;
  // A Fault counts as true when something went wrong, and then carries the text for the user.
  if (const Fault fault = set_default_printer(printer)) report_fault("Impresora", fault.text());
}

void print_picture(QWidget& window) {
  QPrinter printer(QPrinter::HighResolution);
  printer.setPrinterName(default_printer().text());
  {
    Asking<QPrintDialog> dialog(&printer, front_window());
    if (!run(dialog)) return;
  }  // as long as the dialog exists, a message gets no keyboard
  QPainter painter;
  if (!painter.begin(&printer)) return report_fault("Impresora", "No se pudo imprimir la ventana.");
  // Prints the window as large as on the screen, or smaller if the page is too small.
  const QRect page = printer.pageLayout().paintRectPixels(printer.resolution());
  // The smallest factor wins. At 600 dots per inch, a window of 800 by 600 on a page of 4800 by
  // 6600 gives 6.25, 6 and 11, so it is enlarged 6 times and just fits the width.
  const double scale = std::min({printer.resolution() / 96.0, double(page.width()) / window.width(),
                                 double(page.height()) / window.height()});
  painter.scale(scale, scale);
  window.render(&painter);
  painter.end();
  // Output to a file, such as a PDF, involves no printer that could refuse it.
  if (printer.outputFormat() != QPrinter::NativeFormat) return;
  if (const Fault fault = refusal_by(printer.printerName())) report_fault("Impresora", fault.text());
}
