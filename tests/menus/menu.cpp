// The whole menu, its variants, and what it lets a user choose.
#include "app/globales.h"
#include "menus/comandos.h"
#include "menus/menu_principal.h"
#include "tests/driver/oficina.h"
#include "tests/support/expected_text.h"
#include "ui/frame/w_ruzavoz_frame.h"

namespace {

// Returns a line for each item: name, text, when it can be used, and the window that it opens.
QString como_texto(const std::vector<MenuItem>& opciones, int nivel = 0) {
  QString texto;
  for (const MenuItem& opcion : opciones) {
    // A tab in the item's text is written as the two characters \t, so that it stays visible in
    // the compared text.
    texto +=
        QString(2 * nivel, ' ') + opcion.name.text() + "  \"" + opcion.text.text().replace('\t', "\\t") + '"';
    if (opcion.tag != "") texto += "  " + opcion.tag.text();
    // Only departures from the usual state are written: an item that is visible and enabled gets
    // neither word.
    if (!opcion.visible) texto += "  oculta";
    if (!opcion.enabled) texto += "  inactiva";
    if (opcion.opens != "") texto += "  " + opcion.opens.text();
    // The items below follow their parent, two spaces further in. An item with none below adds an
    // empty text, which ends the recursion.
    texto += '\n' + como_texto(opcion.items, nivel + 1);
  }
  return texto;
}

QString botones(const std::vector<MenuItem>& opciones) {
  const Menu menu(opciones);
  QStringList botones;
  for (const Menu::Button& boton : menu.buttons()) botones << boton.action->iconText();
  return botones.join(", ");
}

// These are the functions, not their lists, so each call builds new items that a test can change
// without touching another's.
const auto variantes = {m_ruzavoz_frame, m_ruzavoz_sheet, m_ruzavoz_reporte};

}  // namespace

TEST(Menu, dice_todo_en_su_orden) { EXPECT_PAGE(como_texto(m_ruzavoz_frame()), "menu.txt"); }

// A sheet opened as a plain window would have neither a menu nor a place in the frame.
TEST(Menu, abre_las_hojas_en_el_marco) {
  Oficina oficina;
  // The type_info lives as long as the program, so this reference outlasts the temporary item. It
  // stands for the kind of command that abre makes.
  const auto& como_ventana = abre("", {}).command.target_type();
  int opciones = 0;
  // The type is spelled out because a lambda declared with auto couldn't call itself by its name.
  const std::function<void(const std::vector<MenuItem>&)> revisar = [&](const auto& menu) {
    for (const MenuItem& opcion : menu) {
      revisar(opcion.items);
      // The items below were visited first, so skipping a parent here doesn't skip its submenu.
      if (!opcion.opens.text().startsWith("w")) continue;  // a menu item that opens no window
      const auto crear = Windows::known().constFind(opcion.opens);
      if (crear == Windows::known().constEnd()) {
        ADD_FAILURE() << opcion.opens << " is in the menu, but not in windows.cpp";
        continue;
      }
      ++opciones;
      const std::unique_ptr<Window> ventana((*crear)());
      const bool es_hoja = ventana->kind() == Window::Kind::Sheet;
      // Only the two together are wrong: other kinds of window may use the command of abre, and a
      // sheet needs a different one.
      EXPECT_FALSE(es_hoja && opcion.command.target_type() == como_ventana)
          << opcion.opens.text().toStdString();
    }
  };
  revisar(m_ruzavoz_frame());
  // Without this floor, the test would also pass if the walk found no windows to check.
  EXPECT_GT(opciones, 50);
}

TEST(Menu, cambia_poco_mientras_hay_una_hoja) {
  const QString principal = como_texto(m_ruzavoz_frame());
  EXPECT_EQ(como_texto(m_ruzavoz_reporte()), principal);

  auto hoja = m_ruzavoz_sheet();
  for (const char* con_tecla : {"m_print", "m_print_query"}) {
    // This is checked before the item is turned off, as one that was already off would otherwise
    // go unnoticed. With both off, the rest must match the frame's menu line by line.
    EXPECT_TRUE(item_named(hoja, con_tecla).enabled) << con_tecla;
    item_named(hoja, con_tecla).enabled = false;
  }
  EXPECT_EQ(como_texto(hoja), principal);
}

TEST(Menu, pone_sus_botones_en_orden_y_uno_solo_para_terminar) {
  const QString todos =
      "Operar, Empresa, Proveedores, Calculadora, Calc FE, Reportes, Notas, Exportar, Backup, Leyes, Ayuda";
  EXPECT_EQ(botones(m_ruzavoz_frame()), todos + ", Terminar");
  EXPECT_EQ(botones(m_ruzavoz_sheet()), todos);
  EXPECT_EQ(botones(m_ruzavoz_reporte()), todos);
}

TEST(Menu, ofrece_lo_que_el_usuario_y_la_empresa_permiten) {
  Oficina oficina;
  // Each row is a user, a company and the state they must give an item. "Admin" differs from
  // "admin" only in case and gets no access to the users, while "admin" without a company gets no
  // balance.
  const struct {
    const char* opcion;
    const char* usuario;
    const char* empresa;
    bool activa;
  } casos[] = {
      {"m_usuarios", "admin", "", true},
      {"m_eliminarunatotalmenteunaempresa", "admin", "", true},
      {"m_eliminarunatotalmenteunaempresa", "ana", "", false},
      {"m_usuarios", "ana", "", false},
      {"m_usuarios", "Admin", "ALFA", false},
      {"m_crearyredefinirempresas", "ana", "", true},
      {"m_cambiardeempresa", "ana", "", true},
      {"m_balancedesaldos", "admin", "", false},
      {"m_balancedesaldos", "ana", "ALFA", true},
      {"m_librodediario", "ana", "", false},
      {"m_librodediario", "ana", "ALFA", true},
      {"m_listadosdeempresas22", "ana", "", true},
      {"m_estadosderesultados", "ana", "ALFA", true},
      {"m_tilevertical", "admin", "ALFA", false},
      {"m_helpindex", "", "ALFA", false},
  };
  for (const auto& variante : variantes) {
    // As in the program, the menu stays the same when the user changes the company.
    Menu menu(variante());
    for (const auto& [opcion, usuario, empresa, activa] : casos) {
      // The row for "Admin" follows one that turns this item off. Turning it on again makes each
      // expected false the work of f_habilitar_menu and not a leftover.
      menu.set_enabled("m_usuarios", true);
      // f_habilitar_menu is given only the menu, so the user and the company must be set before it
      // is called.
      gs_usuario = usuario;
      oficina.elegir_empresa(empresa);
      f_habilitar_menu(menu);
      EXPECT_EQ(menu.is_enabled(opcion), activa) << opcion << ' ' << usuario << ' ' << empresa;
    }
  }
}

TEST(Menu, cada_acceso_se_da_y_se_quita) {
  Menu menu(m_ruzavoz_frame());
  const struct {
    void (*activar)(Menu& menu, bool acceso);
    const char* opcion;
  } casos[] = {{mf_activar_acceso_a_empresas, "m_crearyredefinirempresas"},
               {mf_activar_acceso_a_usuarios, "m_usuarios"},
               {mf_activar_acceso_a_eliminar_empresa, "m_eliminarunatotalmenteunaempresa"},
               {wf_empresa, "m_balancedesaldos"}};
  // Both values go to the same menu, so a function that can only give access, or only take it
  // away, fails.
  for (const auto& [activar, opcion] : casos)
    for (const bool acceso : {false, true}) {
      activar(menu, acceso);
      EXPECT_EQ(menu.is_enabled(opcion), acceso) << opcion;
    }
  wf_definir_base_de_datos(menu, "libros.fdb");
  EXPECT_EQ(menu.labels_below("m_file")[1].text, "Valores globales de libros.fdb");
}

TEST(Menu, un_backup_lo_restaura_solo_admin_y_sin_otras_ventanas) {
  Oficina oficina;
  // Each case breaks one condition only: the first has the wrong user and no windows, the second
  // the right user and two windows. So neither refusal can hide the lack of the other.
  for (const auto& [usuario, ventanas] : {std::pair("ana", 0), {"admin", 2}}) {
    for (int i = 0; i < ventanas; ++i) oficina.abrir("w_empresas");
    gs_usuario = usuario;
    restaurar_backup();
    EXPECT_EQ(oficina.mensaje().titulo, "Restricción del sistema") << usuario;
  }
}

TEST(Menu, espera_a_que_exista_la_ventana) {
  // Builds the same item anew for each menu, so the two menus differ only in whether its window is
  // known.
  const auto opciones = [] {
    return std::vector{abre("w_por_llegar", {.name = "m_nueva", .text = "Nueva", .tag = "Empresa=S"})};
  };
  Menu antes(opciones());
  // The tag alone would turn the item on; it stays off because nothing is registered under the
  // name of its window yet.
  antes.enable_tagged("Empresa=S", true);
  EXPECT_FALSE(antes.is_enabled("m_nueva"));

  Windows::add("w_por_llegar", [] { return new Window(Window::Kind::Popup, "Nueva", 1000, 1000); });
  EXPECT_TRUE(Menu(opciones()).is_enabled("m_nueva"));
}
