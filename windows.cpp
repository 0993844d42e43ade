// The one file that knows every window.
#include "windows.h"

#include "app/w_generador_password_ini.h"
#include "app/w_login.h"
#include "app/w_seleccion_de_perfil.h"
#include "app/w_splash.h"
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

  Windows::add<w_generador_password_ini>();
  Windows::add<w_login>();
  Windows::add<w_seleccion_de_perfil>();
  Windows::add<w_splash>();

  Windows::add<w_mb_padre>();
}
