// Runs the tests of a suite that opens windows. They draw nowhere; QT_QPA_PLATFORM=xcb lets one watch.
#include <gtest/gtest.h>

#include <QApplication>
#include <QTemporaryDir>

#include "tests/support/database.h"
#include "windows.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  const QTemporaryDir user;  // his settings
  qputenv("XDG_DATA_HOME", user.path().toLocal8Bit());

  QApplication application(argc, argv);
  set_up_test_engine();
  prepare_windows();
  return RUN_ALL_TESTS();
}
