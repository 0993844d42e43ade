// Prepares an application, and runs the tests in it.
#include "tests/driver/run.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QTemporaryDir>

#include "tests/driver/consultas.h"
#include "tests/support/database.h"
#include "tests/support/printer.h"
#include "windows.h"

// Points XDG_DATA_HOME at a temporary directory and hides the printers before QApplication starts,
// then prepares the test engine, the windows and the queries, and returns the result of the tests.
int run_tests(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  const QTemporaryDir user;
  qputenv("XDG_DATA_HOME", user.path().toLocal8Bit());
  hide_printers();

  QApplication application(argc, argv);
  set_up_test_engine();
  prepare_windows();
  revisar_las_consultas();
  return RUN_ALL_TESTS();
}
