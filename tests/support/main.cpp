// Runs the tests of a suite that works with databases but opens no windows.
#include <gtest/gtest.h>

#include <QCoreApplication>

#include "tests/support/database.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  QCoreApplication application(argc, argv);
  set_up_test_engine();
  return RUN_ALL_TESTS();
}
