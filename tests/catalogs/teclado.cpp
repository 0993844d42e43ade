// Keys that do the same in every catalogue.
#include <QTest>

#include "catalogs/accounts/w_cuentas_contables.h"
#include "catalogs/banks/w_cuentasbancarias.h"
#include "catalogs/companies/w_configuracion_sistema.h"
#include "catalogs/companies/w_empresas.h"
#include "catalogs/companies/w_grupos_de_empresas.h"
#include "catalogs/companies/w_notas.h"
#include "catalogs/companies/w_origenes_de_documentos.h"
#include "catalogs/companies/w_sucursales.h"
#include "catalogs/companies/w_usuarios.h"
#include "catalogs/documents/w_documentos.h"
#include "catalogs/parties/w_clientes_y_proveedores.h"
#include "journal/w_consulta_documentos.h"
#include "periods/w_periodos_fiscales.h"
#include "periods/w_proceso_abrir_cerrar_periodos.h"
#include "periods/w_proceso_renumerar_periodo_mensual.h"
#include "runtime/window/editing/tab_order.h"
#include "start/ingreso.h"
#include "tests/driver/oficina.h"

namespace {

// Opens one window for each type in W. The braces guarantee that they open from left to right, in
// the order of the template arguments.
template <class... W>
std::vector<Ventana> abrir_todos(Oficina& oficina) {
  return {oficina.abrir<W>()...};
}

// The window must have a DataWindow named "dw_1", because the pointer is used without a check. The
// windows that the tests pass here keep their main list under that name.
DataWindow& lista(const Ventana& ventana) { return *ventana->findChild<DataWindow*>("dw_1"); }

}  // namespace

// Compares two lists of fields: those that can take the cursor in the new row, and those that the
// cursor really visits until it is back at the start.
TEST(Catalogos, enter_pasa_por_todos_los_campos_y_vuelve_al_primero) {
  Oficina oficina;
  for (Ventana& ventana : abrir_todos<w_clientes_y_proveedores, w_cuentas_contables, w_cuentasbancarias,
                                      w_documentos, w_empresas, w_grupos_de_empresas, w_notas,
                                      w_origenes_de_documentos, w_sucursales, w_usuarios>(oficina)) {
    DataWindow& dw = lista(ventana);
    ventana.tecla(Key::F4);
    QStringList campos, recorridos;
    for (const DrawingObject& objeto : dw.definition().objects)
      if (Fields(dw).takes_cursor({dw.row(), objeto.name})) campos << objeto.name;
    const Text primero = dw.column_name();
    // The second condition ends the walk if the cursor never comes back. With 3 fields it stops
    // after 4 steps, and the comparison below then fails instead of the loop running forever.
    do {
      recorridos << dw.column_name().text();
      const bool es_de_varias_lineas = dw.object(dw.column_name())->edit.multiline;
      // In a field of several lines Enter belongs to the text, so Tab has to lead out of it.
      ventana.tecla(es_de_varias_lineas ? Key::Tab : Key::Enter);
    } while (dw.column_name() != primero && recorridos.size() <= campos.size());
    // Sorting drops the order of the visit, which may differ from the order of the definition. A
    // field that is skipped or visited twice still makes the lists differ.
    campos.sort();
    recorridos.sort();
    EXPECT_EQ(recorridos, campos) << qPrintable(ventana.titulo());
    // F4 put the new record in the last row. Enter on the last field must return to the first
    // field of that same row and not move to another one.
    EXPECT_EQ(dw.row(), dw.row_count());
  }
}

// A user who forgets F4 would overwrite the supplier that he has just saved, or rename "admin".
TEST(Catalogos, lo_que_se_teclea_sin_f4_no_cambia_lo_guardado) {
  Oficina oficina;
  // All the windows are open at once before the first is used. Each "registro" holds the texts for
  // a new record, in the order in which the cursor reaches the fields.
  const struct {
    Ventana ventana;
    QStringList registro;
  } casos[] = {{oficina.abrir<w_clientes_y_proveedores>(), {"1234567-9", "La Ceiba"}},
               {oficina.abrir<w_cuentas_contables>(), {"101009", "Caja chica", "Activo"}},
               {oficina.abrir<w_cuentasbancarias>(), {"77", "Del banco"}},
               {oficina.abrir<w_documentos>(), {"ZZ"}},
               {oficina.abrir<w_empresas>(), {"CEDRO", "El Cedro"}},
               {oficina.abrir<w_grupos_de_empresas>(), {"Los Robles"}},
               {oficina.abrir<w_notas>(), {"Pendientes"}},
               {oficina.abrir<w_origenes_de_documentos>(), {"9"}},
               {oficina.abrir<w_periodos_fiscales>(), {"Año fiscal 2025"}},
               {oficina.abrir<w_sucursales>(), {"7"}},
               {oficina.abrir<w_usuarios>(), {"ana", "Ana", "secreto"}}};
  // The elements are const, and the copy made by "auto" is not, so keys can be sent to it. It
  // still stands for the same open window.
  for (auto [ventana, registro] : casos) {
    const DataWindow& dw = lista(ventana);
    // Types a character and saves, as someone would who forgot F4. The message must appear, and
    // the list must hold neither text being typed nor a modified row, or a later save would store
    // the "9".
    const auto olvidar_f4 = [&] {
      ventana.teclear("9").tecla(Key::F11);
      EXPECT_TRUE(oficina.mensaje().texto.startsWith("F4 comienza un registro nuevo."))
          << qPrintable(ventana.titulo());
      EXPECT_FALSE(dw.is_typing() || dw.modified_count() > 0);
    };
    // The same slip is tried in four situations: in a window just opened, after saving a new
    // record, after Enter and a second save, and after choosing the open window in the menu.
    olvidar_f4();
    const int filas = dw.row_count();
    ventana.tecla(Key::F4).llenar(registro).tecla(Key::F11);
    EXPECT_EQ(dw.row_count(), filas + 1);
    olvidar_f4();
    ventana.tecla(Key::Enter).tecla(Key::F11);  // in doubt about the last field, the user saves again
    olvidar_f4();
    ventana.tecla(Key::Enter);
    open_window(ventana->class_name());  // the user chooses the open window in the menu
    olvidar_f4();
  }
  // The password was the last text entered for "ana", so a stray "9" would most easily have ended
  // up there. The old password must still be valid.
  EXPECT_TRUE(f_validar_usuario_password("ana", "secreto"));
}

TEST(Catalogos, quien_lee_lo_que_ayuda_lo_hace_y_escribe) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_grupos_de_empresas>();
  ventana.tecla(Key::F4).llenar({"Los Robles"}).tecla(Key::F11);
  // Each round starts by opening the window again, which makes the stored record refuse text once
  // more. Without that, the key of the round before would still count, and the first "8" would be
  // accepted.
  for (const auto tecla : {Key::Up, Key::Down, Key::PageUp, Key::Left, Key::Enter}) {
    open_window("w_grupos_de_empresas");
    ventana.teclear("8");
    EXPECT_NE(oficina.mensaje(), "");
    ventana.tecla(tecla).teclear("8");  // after this key, text is accepted in the stored record
    EXPECT_TRUE(lista(ventana).is_typing()) << tecla;
    // Esc drops the "8", so the next round finds no text half typed.
    ventana.tecla(Key::Esc);
  }
}

// Tab leads from the last field to a button, which takes no text.
TEST(Catalogos, lo_que_se_teclea_en_un_boton_se_avisa) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_sucursales>();
  ventana.tecla(Key::F4).llenar({"7", "Del centro"}).tecla(Key::F11);
  auto* boton = ventana->findChild<CommandButton*>();
  boton->setFocus();
  // The digits of the keypad arrive with a modifier of their own and must be caught like the
  // others.
  for (const auto teclado : {Qt::NoModifier, Qt::KeypadModifier}) {
    ventana.teclear("8", teclado);
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("F4 comienza un registro nuevo."));
  }
  // Only the branch saved above exists: the typed digits neither started a record nor pressed a
  // button.
  EXPECT_EQ(oficina.filas("sucursales"), 1);

  // Without Num Lock the digits 2 and 6 are arrow keys: they would lead to "Eliminar", and Enter would press
  // it.
  QTest::keyClick(boton, Qt::Key_Right, Qt::KeypadModifier);
  EXPECT_TRUE(oficina.mensaje().texto.contains("\"Bloq Num\""));
  EXPECT_EQ(ventana->focusWidget(), boton);
}

TEST(Catalogos, f4_muestra_la_lista_en_que_comienza_el_registro) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  // The new record starts in "dw_1", which must come to the front when another page has been
  // chosen. Otherwise the user would type into a list that he doesn't see.
  ventana.elegir("Plantilla de jornalización").tecla(Key::F4);
  EXPECT_TRUE(lista(ventana).isVisible());
}

TEST(Catalogos, donde_no_se_escribe_nada_se_dice_que_hacer) {
  Oficina oficina;
  const struct {
    Ventana ventana;
    const char* que_ayuda;
  } casos[] = {
      {oficina.abrir<w_configuracion_sistema>(), "Aquí no hay nada que escribir."},
      {oficina.abrir<w_consulta_documentos>(), "Con el botón \"Consulta\" se escribe lo que se busca."},
      {oficina.abrir<w_proceso_abrir_cerrar_periodos>(), "Enter cierra el mes elegido, o lo abre."},
      {oficina.abrir<w_proceso_renumerar_periodo_mensual>("Mayo de 2024"),
       "Los números los pone el programa, en el orden de la lista."}};
  // The messages are compared whole, because each window explains its own way of working. A
  // general hint about F4 would be of no use in these windows.
  for (auto [ventana, que_ayuda] : casos) {
    ventana.teclear("x");
    EXPECT_EQ(oficina.mensaje(), que_ayuda) << qPrintable(ventana.titulo());
  }
}
