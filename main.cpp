// The program's start.
#include <QApplication>

#include "windows.h"

int main(int argc, char** argv) {
  QApplication application(argc, argv);
  prepare_windows();
  return 0;
}
