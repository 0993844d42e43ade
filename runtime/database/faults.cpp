// Passes database errors to the function that shows them, and keeps those that no caller has checked.
#include "runtime/database/faults.h"

#include <QCoreApplication>
#include <QThread>
#include <utility>

namespace {

FaultReporter& reporter() {
  static FaultReporter reporter;
  return reporter;
}

std::map<QString, QString>& table_titles() {
  static std::map<QString, QString> titles;
  return titles;
}

struct UncheckedError {
  // Whether the current event may depend on the failed read. If a dialog was opened after the read, its
  // events run in a deeper event loop, and don't depend on the read.
  bool concerns_now() const { return fault && QThread::currentThread()->loopLevel() <= loops; }

  Fault fault;
  bool is_told = false;
  int loops = 0;  // how many event loops were nested when the read failed
  const QObject* end = nullptr;
};
thread_local UncheckedError unchecked;

// Shows the error when it is destroyed: deleteLater() does this only after the current event. A queued call
// could run too early, because a long operation handles queued calls while it draws its progress bar.
struct EndOfEvent : QObject {
  ~EndOfEvent() override {
    if (unchecked.end != this) return;
    if (const Fault fault = unchecked_error_to_show())
      report_fault_soon("Error de base de datos", fault.text());
    forget_unchecked_error();
  }
};

}  // namespace

void set_fault_reporter(FaultReporter new_reporter) { reporter() = std::move(new_reporter); }

void set_table_titles(std::map<QString, QString> titles) { table_titles() = std::move(titles); }

QString table_title(const QString& table) {
  const auto title = table_titles().find(table);
  return title == table_titles().end() ? QString() : title->second;
}

void report_fault(const Text& title, const Text& message) {
  if (reporter()) return reporter()(title, message);
  qCritical("%s: %s", qUtf8Printable(title.text()), qUtf8Printable(message.text()));
}

void report_fault_soon(const Text& title, const Text& message) {
  QCoreApplication* application = QCoreApplication::instance();
  if (!application) return report_fault(title, message);
  QMetaObject::invokeMethod(
      application, [=] { report_fault(title, message); }, Qt::QueuedConnection);
}

void keep_unchecked_error(const Text& message) {
  if (unchecked.concerns_now() && !unchecked.is_told) return;  // only the first error tells the cause
  auto* const end = new EndOfEvent;
  unchecked = {.fault = message, .loops = QThread::currentThread()->loopLevel(), .end = end};
  end->deleteLater();
}

void read_to_draw(const std::function<void()>& draw) {
  const UncheckedError before = unchecked;
  draw();
  unchecked = before;
}

void forget_unchecked_error() { unchecked = {}; }

Fault take_unchecked_error() {
  return unchecked.concerns_now() ? std::exchange(unchecked, {}).fault : Fault();
}

Fault unchecked_error_to_show() {
  if (!unchecked.concerns_now() || std::exchange(unchecked.is_told, true)) return {};
  return unchecked.fault;
}
