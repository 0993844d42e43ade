// Connects, signs the user in, and asks before the program ends.
#include "ui/frame/w_ruzavoz_frame.h"

#include "app/globales.h"
#include "common/messagebox.h"
#include "runtime/window/services.h"
#include "start/basededatos.h"
#include "start/ingreso.h"

// Drives the program's start and end around gs_usuario, which is empty until somebody has signed
// in. on_open clears it and posts ue_postopen, which registers the sheets, connects, signs the
// user in, and only then enables the menu and asks for the company. f_habilitar_menu sets the
// whole menu first, then the items that depend on a company, and last disables the items kept for
// "admin".
void f_habilitar_menu(Menu& menu) {
  menu.set_enabled(gs_usuario != "");
  wf_empresa(menu, gs_id_empresa != "");
  if (gs_usuario == "admin") return;
  mf_activar_acceso_a_usuarios(menu, false);
  mf_activar_acceso_a_eliminar_empresa(menu, false);
}

void wf_empresa(Menu& m, bool ab_hay_empresa) {
  // The two calls take opposite values, so the two groups of items are never enabled together.
  m.enable_tagged("Empresa=S", ab_hay_empresa);
  m.enable_tagged("Empresa=N", !ab_hay_empresa);
}

void mf_activar_acceso_a_empresas(Menu& m, bool ab_acceso) {
  m.set_enabled("m_crearyredefinirempresas", ab_acceso);
}

void mf_activar_acceso_a_usuarios(Menu& m, bool ab_acceso) { m.set_enabled("m_usuarios", ab_acceso); }

void mf_activar_acceso_a_eliminar_empresa(Menu& m, bool ab_acceso) {
  m.set_enabled("m_eliminarunatotalmenteunaempresa", ab_acceso);
}

void wf_definir_base_de_datos(Menu& m, const Text& as_archivo) {
  m.set_text("m_configuracionsistema", "Valores globales de " + as_archivo);
}

w_ruzavoz_frame::w_ruzavoz_frame() : Frame(gs_nombre_programa, 5399, 2172, menu_named("m_ruzavoz_frame")) {}

void w_ruzavoz_frame::on_open() {
  gw_ventanaprincipal = this;
  gs_usuario = "";
  menu().set_enabled(false);   // until somebody has signed in
  post(*this, "ue_postopen");  // the frame must appear before its first dialog
}

void w_ruzavoz_frame::ue_postopen() {
  inv_sheetmgt.of_registersheets({"w_documentos_contables"}, {"Documentos contables"});
  // If the connection fails, gs_usuario keeps the empty text from on_open, so this case ends the
  // same way as a sign-in without a user.
  if (f_basededatos_conectar() != -1) gs_usuario = f_login();
  if (gs_usuario == "") {
    close_window();
    return;
  }
  // Must follow the sign-in, because it reads gs_usuario to decide what to enable.
  f_habilitar_menu(menu());
  ue_seleccionar_empresa();
  revisar_configuracion_regional();
}

int w_ruzavoz_frame::on_closequery() {
  if (gs_usuario == "") return 0;  // nobody has signed in
  // Button 2 is "No" and also the default. Choosing it makes the comparison true, and the result 1
  // keeps the window open; "Sí" gives 0 and lets it close.
  return messagebox("Por favor confirme", "¿Está seguro que desea abandonar el programa?", icon::Question,
                    button::SiNo, 2) == 2;
}

// Other code reaches the frame through this global pointer, which must not outlive the window.
void w_ruzavoz_frame::on_close() { gw_ventanaprincipal = nullptr; }

void w_ruzavoz_frame::ue_close() {
  if (Sheet* hoja = active_sheet()) hoja->close_window();
}

void w_ruzavoz_frame::ue_print() {
  if (Sheet* hoja = active_sheet()) trigger(*hoja, "ue_imprimir");
}

void w_ruzavoz_frame::ue_print_query() {
  Sheet* hoja = active_sheet();
  if (!hoja) return;
  set_status("Printing active sheet...");
  print_picture(*hoja);
  set_status("");
}

// The program always writes 20,450.00. If the user's system takes the comma for a decimal point, a message
// says so.
void w_ruzavoz_frame::revisar_configuracion_regional() {
  const auto con_coma = number_by_system("20,450"), sin_coma = number_by_system("20450");
  // With a decimal comma, "20,450" is read as 20.45, which differs from 20450, so the message
  // follows. With a comma for thousands both are 20450. If either text can't be read as a number,
  // nothing is said.
  if (!con_coma || !sin_coma || *con_coma == *sin_coma) return;
  messagebox(
      "Posible problema",
      "El sistema indica que la configuración regional de esta computadora podría no ser compatible con el "
      "programa. Asegúrese de configurar en 'Configuración Regional' del Panel de Control un país en donde "
      "los números se representen con , (coma) para separar los miles y . (punto) para separar los "
      "decimales\r\n\r\n"
      "De preferencia haga su configuración regional para Guatemala, Honduras o El Salvador");
}
