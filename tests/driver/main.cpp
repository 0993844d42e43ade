// Runs tests without a display. QT_QPA_PLATFORM=xcb shows their windows.
#include <QByteArray>

#include "tests/driver/run.h"

int main(int argc, char** argv) {
  if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  return run_tests(argc, argv);
}
