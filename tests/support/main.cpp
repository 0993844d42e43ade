// Runs the tests of a suite that works with databases but opens no windows.
#include <gtest/gtest.h>

#include <QCoreApplication>

#include "runtime/database/faults.h"
#include "tests/support/database.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  QCoreApplication application(argc, argv);
  set_up_test_engine();
  set_fault_reporter([](const Text& title, const Text& message) {
    ADD_FAILURE() << "Nobody expected \"" << qPrintable(title.text()) << "\": " << qPrintable(message.text());
  });
  return RUN_ALL_TESTS();
}
