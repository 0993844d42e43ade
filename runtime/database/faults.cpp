// Hands database errors to whatever shows them.
#include "runtime/database/faults.h"

#include <QCoreApplication>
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

thread_local Fault unheard;

// What is deleted later outlives the events that run within this one, as while a long work draws its bar.
struct EndOfEvent : QObject {
  ~EndOfEvent() override { forget_unheard(); }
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

void leave_unheard(const Text& message) {
  if (unheard) return;  // what came first tells why
  unheard = message;
  (new EndOfEvent)->deleteLater();
}

void forget_unheard() { unheard = {}; }

Fault take_unheard() { return std::exchange(unheard, {}); }
