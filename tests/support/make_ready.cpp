// Run by the build: makes the database that tests copy.
#include <QCoreApplication>
#include <QDir>
#include <QFile>

#include "runtime/database/engine.h"
#include "runtime/database/schema.h"
#include "tests/support/books.h"

// Creates the database file named by the first argument and fills it with the ready books; any
// fault ends the program, which also stops the build step.
static void stop_at(const QString& fault) {
  if (!fault.isEmpty()) qFatal("%s", qUtf8Printable(fault));
}

int main(int argc, char** argv) {
  QCoreApplication application(argc, argv);
  const QString path = argv[1], folder = QFileInfo(path).path();
  QDir().mkpath(folder);
  stop_at(set_up_engine(folder));

  // Removes the result of an earlier run.
  QFile::remove(path);
  stop_at(create_passing_database(path, [](Connection& bd) {
    write_ready_books(bd);
    return true;
  }));
  return 0;
}
