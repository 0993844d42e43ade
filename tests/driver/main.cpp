// The tests draw nowhere; QT_QPA_PLATFORM=xcb lets one watch.
#include <QByteArray>

#include "tests/driver/run.h"

int main(int argc, char** argv) {
  if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  return run_tests(argc, argv);
}
