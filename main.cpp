// The program's start: the database, the user, the frame.
#include <QApplication>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/messagebox.h"
#include "runtime/files/files.h"
#include "runtime/window/accents.h"
#include "runtime/window/application.h"
#include "start/instalacion.h"
#include "ui/frame/w_ruzavoz_frame.h"
#include "windows.h"

int main(int argc, char** argv) {
  use_own_accents();
  QApplication application(argc, argv);
  QApplication::setApplicationName("contabilidad");  // also names the data folder
  prepare_windows();
  if (const Text fallo = preparar_instalacion(); fallo != "") {
    messagebox("Error", fallo, icon::StopSign);
    return 1;
  }
  gs_directorio_inicial = current_folder();

  const auto desconectar = [] {  // whatever wasn't committed is rolled back
    conexionbd.of_desconectar();
    conexionalternabd.of_desconectar();
  };
  at_lost_display(desconectar);
  // The frame connects to the database and signs the user in as soon as exec() handles events.
  open_window<w_ruzavoz_frame>();
  close_at_signals();
  QApplication::exec();
  desconectar();
  return 0;
}
