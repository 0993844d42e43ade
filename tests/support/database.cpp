// Copies the ready database into the build folder, where all test programs share the engine's locks.
#include "tests/support/database.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>

#include "runtime/database/engine.h"

static const QString folder = QDir(TEST_DATABASES).canonicalPath();  // isql hangs if the path has a link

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
