// The one file that knows every window.
#include "windows.h"

#include "app/w_generador_password_ini.h"
#include "app/w_login.h"
#include "app/w_seleccion_de_perfil.h"
#include "app/w_splash.h"
#include "catalogs/companies/w_empresas.h"
#include "catalogs/companies/w_usuarios.h"
#include "common/funciones_de_expresiones.h"
#include "common/messagebox.h"
#include "runtime/database/faults.h"
#include "runtime/window/application.h"
#include "runtime/window/window.h"
#include "ui/dialogs/w_a_ruzavoz_about.h"
#include "ui/dialogs/w_a_ruzavoz_toolbars.h"
#include "ui/dialogs/w_ayuda_rapida_teclas.h"
#include "ui/dialogs/w_calculadora_facturas_especiales.h"
#include "ui/dialogs/w_colour_picker.h"
#include "ui/dialogs/w_dw_print_options.h"
#include "ui/dialogs/w_historia_de_versiones.h"
#include "ui/dialogs/w_mas_o_menos.h"
#include "ui/dialogs/w_mb_padre.h"

void prepare_windows() {
  prepare_application();
  registrar_funciones_de_expresiones();
  set_fault_reporter([](const Text& title, const Text& message) { messagebox(title, message); });

  Windows::add<w_generador_password_ini>();
  Windows::add<w_login>();
  Windows::add<w_seleccion_de_perfil>();
  Windows::add<w_splash>();

  Windows::add<w_a_ruzavoz_about>();
  Windows::add<w_a_ruzavoz_toolbars>();
  Windows::add<w_ayuda_rapida_teclas>();
  Windows::add<w_calculadora_facturas_especiales>();
  Windows::add<w_colour_picker>();
  Windows::add<w_dw_print_options>();
  Windows::add<w_historia_de_versiones>();
  Windows::add<w_mas_o_menos>();
  Windows::add<w_mb_padre>();

  Windows::add<w_empresas>();
  Windows::add<w_usuarios>();
}
