// Runs the tests of the store on copies of the ready database.
#include <gtest/gtest.h>

#include <QCoreApplication>

#include "tests/support/database.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  QCoreApplication application(argc, argv);
  set_up_test_engine();
  return RUN_ALL_TESTS();
}
