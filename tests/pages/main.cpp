// Runs the tests of pages with the program's own typeface, but without a screen.
#include <gtest/gtest.h>

#include <QGuiApplication>

#include "runtime/drawing/fonts.h"
#include "tests/support/database.h"
#include "tests/support/printer.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  qputenv("QT_QPA_PLATFORM", "offscreen");
  hide_printers();
  QGuiApplication application(argc, argv);
  load_fonts();
  set_up_test_engine();
  return RUN_ALL_TESTS();
}
