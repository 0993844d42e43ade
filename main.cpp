// The program's start.
#include <QApplication>

#include "app/instalacion.h"
#include "common/messagebox.h"
#include "windows.h"

int main(int argc, char** argv) {
  QApplication application(argc, argv);
  QApplication::setApplicationName("contabilidad");  // names the folder of its data
  prepare_windows();
  if (const Text fallo = preparar_instalacion(); fallo != "") {
    messagebox("Error", fallo, icon::StopSign);
    return 1;
  }
  return 0;
}
