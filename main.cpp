// The program's start: the database, the user, the frame.
#include <QApplication>

#include "app/basededatos.h"
#include "app/conexiones.h"
#include "app/globales.h"
#include "app/ingreso.h"
#include "app/instalacion.h"
#include "common/messagebox.h"
#include "runtime/window/files.h"
#include "runtime/window/frame.h"
#include "windows.h"

int main(int argc, char** argv) {
  QApplication application(argc, argv);
  QApplication::setApplicationName("contabilidad");  // names the folder of its data
  prepare_windows();
  if (const Text fallo = preparar_instalacion(); fallo != "") {
    messagebox("Error", fallo, icon::StopSign);
    return 1;
  }
  gs_directorio_inicial = current_folder();

  if (f_basededatos_conectar() == 1) gs_usuario = f_login();
  if (gs_usuario != "") {
    Windows::open("w_ruzavoz_frame", [] { return new Frame(gs_nombre_programa, 5399, 2172, {}); }, {});
    QApplication::exec();
  }
  conexionbd.of_desconectar();
  conexionalternabd.of_desconectar();
  return 0;
}
