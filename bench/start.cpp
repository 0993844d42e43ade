// Benchmark for the program's start, until its sign-in dialog is drawn.
#include <QFile>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>

#include "bench/measure.h"
#include "bench/measures.h"

namespace {

// Starts the program, and ends it as soon as Qt logs that the sign-in dialog is drawn.
bool start_to_sign_in(const QString& user_folder) {
  QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
  environment.insert("QT_QPA_PLATFORM", "offscreen");
  environment.insert("QT_LOGGING_RULES", "qt.widgets.painting=true");
  environment.insert("XDG_DATA_HOME", user_folder);
  environment.remove("FIREBIRD");
  environment.remove("FIREBIRD_LOCK");

  QProcess program;
  program.setProcessEnvironment(environment);
  program.setWorkingDirectory(user_folder);
  program.setReadChannel(QProcess::StandardError);
  program.start(PROGRAM, QStringList());
  static const QRegularExpression drawn("Flushing .* of w_login");
  QString log;
  const auto is_drawn = [&] { return drawn.match(log).hasMatch(); };
  while (!is_drawn() && program.waitForReadyRead(60'000)) log += program.readAll();
  program.kill();
  program.waitForFinished();
  return is_drawn();
}

}  // namespace

void measure_start(const QString& database) {
  const QTemporaryDir user;
  const auto start = [&] {
    if (!start_to_sign_in(user.path())) qFatal("%s doesn't reach its sign-in dialog", PROGRAM);
  };
  start();  // isn't measured, because the first start creates the database
  const double empty = milliseconds(start);
  print_time("process start to the sign-in dialog", empty, 300);

  const QString own = user.filePath("contabilidad/contabilidad.fdb");
  if (!QFile::remove(own) || !QFile::copy(database, own)) qFatal("The books can't be copied");
  start();  // isn't measured: the first start with these books also adds the user "admin"
  print_ratio("the same with 500,000 documents, beside empty books", milliseconds(start), empty, 1.2);
}
