// The one file that knows every window.
#include "windows.h"

#include "common/funciones_de_expresiones.h"
#include "common/messagebox.h"
#include "runtime/database/faults.h"
#include "runtime/window/application.h"
#include "runtime/window/window.h"
#include "ui/dialogs/w_mb_padre.h"

void prepare_windows() {
  prepare_application();
  registrar_funciones_de_expresiones();
  set_fault_reporter([](const Text& title, const Text& message) { messagebox(title, message); });

  Windows::add<w_mb_padre>();
}
