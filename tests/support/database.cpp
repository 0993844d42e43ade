// Copies the database that the build has prepared for the tests. All copies are in the folder where the
// engine keeps its locks. So test programs that open the same copy see each other's locks, and don't destroy
// each other's work.
#include "tests/support/database.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>

#include "runtime/database/engine.h"

// The path without symbolic links, because isql hangs if it gets a path with one.
static const QString folder = QDir(TEST_DATABASES).canonicalPath();

void set_up_test_engine() {
  qputenv("LC_ALL", "C.UTF-8");  // else isql may not find a folder with accents
  if (const QString fault = set_up_engine(folder); !fault.isEmpty()) qFatal("%s", qUtf8Printable(fault));
}

TestDatabase::TestDatabase() {
  static int count = 0;
  path_ = QString("%1/%2-%3.fdb").arg(folder).arg(QCoreApplication::applicationPid()).arg(++count);
  QFile::remove(path_);  // a killed test may have left the file
  if (!QFile::copy(folder + "/ready.fdb", path_)) qFatal("%s can't be written", qUtf8Printable(path_));
}

TestDatabase::~TestDatabase() { QFile::remove(path_); }
