// Runs the tests of runtime/window without a display.
#include <gtest/gtest.h>

#include <QApplication>
#include <QTemporaryDir>

#include "runtime/window/application.h"
#include "tests/support/printer.h"

// Sets up the environment before QApplication exists, because Qt chooses its platform there. A
// platform already set wins, and the temporary data directory lasts until main returns.
int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  const QTemporaryDir user;
  qputenv("XDG_DATA_HOME", user.path().toLocal8Bit());
  hide_printers();

  QApplication application(argc, argv);
  prepare_application();
  return RUN_ALL_TESTS();
}
