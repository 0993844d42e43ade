// Prints how quick the program is on five years of books, which stay between runs.
#include <QApplication>
#include <cstdio>

#include "bench/books.h"
#include "bench/measures.h"
#include "runtime/database/engine.h"

int main(int argc, char** argv) {
  if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  QApplication application(argc, argv);
  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // each line at once, also into a file
  const QString folder = BENCH_BOOKS;
  if (const QString fault = set_up_engine(folder); !fault.isEmpty()) qFatal("%s", qUtf8Printable(fault));
  const QString database = books_file(folder);
  if (database.isEmpty()) qFatal("The books can't be written");
  measure_store(database);
  measure_pages(database);
  measure_windows(database);
  measure_queries(database);
  measure_reports(database);
  measure_accounts();
  measure_journal(database);
  measure_deletion(database);
  measure_renumbering(database);
  measure_closing(database);
  measure_start();
}
