// Runs the benchmarks on five years of books, which are kept between runs. Arguments select benchmarks by
// name. The program ends with an error if one of them exceeds its limit.
#include <QApplication>
#include <QTemporaryDir>
#include <cstdio>

#include "bench/books.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "common/messagebox.h"
#include "runtime/database/engine.h"
#include "runtime/window/unattended.h"
#include "runtime/window/window.h"
#include "windows.h"

int main(int argc, char** argv) {
  if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  const QTemporaryDir user;  // for the settings, so that the user's own stay as they are
  qputenv("XDG_DATA_HOME", user.path().toLocal8Bit());
  QApplication application(argc, argv);
  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // prints each line at once, even into a file
  prepare_windows();
  const QString folder = BENCH_BOOKS;
  if (const QString fault = set_up_engine(folder); !fault.isEmpty()) qFatal("%s", qUtf8Printable(fault));
  const QString database = books_file(folder);
  if (database.isEmpty()) qFatal("The books can't be written");
  const QStringList chosen = QApplication::arguments().mid(1);
  const struct {
    const char* name;
    std::function<void(const QString&)> run;
  } measures[] = {{"store", measure_store},
                  {"pages", measure_pages},
                  {"windows", measure_windows},
                  {"queries", measure_queries},
                  {"reports", measure_reports},
                  {"accounts", [](const QString&) { measure_accounts(); }},
                  {"journal", measure_journal},
                  {"deletion", measure_deletion},
                  {"renumbering", measure_renumbering},
                  {"closing", measure_closing},
                  {"archives", measure_archives},
                  {"round_trips", [&](const QString&) { measure_round_trips(folder); }},
                  {"office", [&](const QString&) { measure_office(folder); }},
                  {"start", measure_start}};
  for (const auto& [name, run] : measures) {
    if (!chosen.isEmpty() && !chosen.contains(name)) continue;
    unattended().at_window = [](Window& window) -> bool {
      const auto* box = window.message().as<str_parametros_mb>();
      qFatal("Nobody is there to answer \"%s\"",
             qUtf8Printable((box ? box->mensaje : window.title()).text()));
    };
    const int before = held_measures;
    run(database);
    if (held_measures == before) qFatal("\"%s\" couldn't measure anything", name);
  }
  for (const std::string& name : over_their_limits) std::printf("OVER ITS LIMIT: %s\n", name.c_str());
  return over_their_limits.empty() ? 0 : 1;
}
