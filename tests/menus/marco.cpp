// The main window of the program, from signing in to leaving.
#include <QApplication>
#include <QLabel>
#include <QStatusBar>
#include <QTextBrowser>
#include <QTimer>

#include "app/contrasenas.h"
#include "app/globales.h"
#include "menus/menu_principal.h"
#include "runtime/drawing/pictures.h"
#include "runtime/files/settings.h"
#include "tests/driver/oficina.h"
#include "ui/dialogs/w_mb_padre.h"
#include "ui/frame/w_ruzavoz_basesheet.h"
#include "ui/frame/w_ruzavoz_frame.h"

namespace {

// A sheet with a help page and an icon of its own. The tests of F1 and of the icons tell it by
// these from w_informe, which sets neither.
class w_hoja : public w_ruzavoz_basesheet {
  Q_OBJECT

 public:
  w_hoja() : w_ruzavoz_basesheet("Hoja", 2000, 1000) {
    // F1 in this sheet must show 17.md.
    ii_help_topic_id = 17;
    set_icon("notas16x16.ico");
  }
};

// A sheet with the menu of the reports, on which Ctrl+P must not print a picture as it does on
// w_hoja.
class w_informe : public w_ruzavoz_basesheet {
  Q_OBJECT

 public:
  w_informe() : w_ruzavoz_basesheet("Informe", 2000, 1000, "m_ruzavoz_reporte") {}
};

const char* const abandonar = "¿Está seguro que desea abandonar el programa?";

// Fixture for the tests of the frame. A test signs in with oficina.entrar(), opens windows through
// the menu or the frame's events, and compares titles, menus, messages and the status line.
// Answers to questions are given before the action that raises them.
class Marco : public testing::Test {
 protected:
  Marco() {
    // The frame opens sheets by the name of their class, so these two must be registered before
    // hoja() asks for them.
    Windows::add<w_hoja>();
    Windows::add<w_informe>();
    EXPECT_FALSE(set_installation_value("UsuarioBDPorDefecto", "SYSDBA"));
    oficina.elegir_empresa("");
  }

  // Leaves the program properly. It expects just one question, so the windows must hold no unsaved
  // changes.
  void salir(Ventana& marco) {
    oficina.elegir("Si");
    marco.cerrar();
    EXPECT_FALSE(marco.abierta());
  }
  // Chooses a menu item, and returns the window that it opens or brings to the front.
  Ventana opcion(Ventana& marco, const Name& opcion) {
    // The window opened or raised last is at the end of the list. If the choice opens nothing, the
    // result is whatever window was there before.
    EXPECT_TRUE(menu(marco).choose(opcion)) << opcion.folded().toStdString();
    esperar();
    return Ventana(Windows::all().back());
  }
  // The cast is to a reference, so it throws if the window isn't a frame.
  static Frame& frame(Ventana& marco) { return dynamic_cast<Frame&>(*marco.operator->()); }
  static Menu& menu(Ventana& marco) { return frame(marco).menu(); }
  static Sheet& hoja(Ventana& marco, const char* clase) {
    // The event gets the class by name, and the new sheet becomes the active one. The reference is
    // good only until that sheet is closed.
    trigger(frame(marco), "ue_new", clase);
    esperar();
    return *frame(marco).active_sheet();
  }

  Oficina oficina;
};

}  // namespace

TEST_F(Marco, un_usuario_nuevo_encuentra_su_empresa) {
  Ventana marco = oficina.entrar();
  Ventana empresas = opcion(marco, "m_crearyredefinirempresas");
  // The company must exist before the user is added, because the user is expected to get access to
  // it.
  empresas.tecla(Key::F4).escribir("id_empresa", "ALFA").escribir("nombre", "Alfa").tecla(Key::F11);
  Ventana usuarios = opcion(marco, "m_usuarios");
  usuarios.tecla(Key::F4).teclear("ana").tecla(Key::Enter).tecla(Key::Enter).teclear("clave");
  usuarios.tecla(Key::F11).clic("nivel_de_acceso").tecla(Key::F11);
  // An ASSERT, since signing in as this user below makes no sense without his company.
  ASSERT_EQ(oficina.valor("SELECT idf_empresa FROM usuarios_empresas WHERE idf_usuario = 'ana'"), "ALFA");
  salir(marco);
  // Closing the frame must also close the lists that were opened from it.
  EXPECT_FALSE(empresas.abierta() || usuarios.abierta());

  marco = oficina.entrar("Alfa", "ana", "clave");
  EXPECT_EQ(marco.titulo(), "Zerozez Uvirurur (2.13.0119 ) Alfa  [ana ] ");
  EXPECT_FALSE(menu(marco).is_enabled("m_usuarios"));
  EXPECT_TRUE(menu(marco).is_enabled("m_balancedesaldos"));
  oficina.en_el_dialogo([](Ventana& lista) {
    // The list offers only the companies that this user may enter, so the example company must not
    // appear.
    EXPECT_FALSE(lista.ofrece("Comercial El Roble"));
    lista.elegir("Alfa");
  });
  opcion(marco, "m_cambiardeempresa");
}

TEST_F(Marco, quien_no_tiene_empresa_sabe_quien_le_da_acceso) {
  // The password is stored in the form that signing in compares with. No row links the user with a
  // company, so he can enter only without one.
  insert(oficina.otra_estacion(), "usuarios",
         {{"id_usuario", "ana"}, {"password", contrasena_para_guardar("clave")}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  Ventana marco = oficina.entrar("*** SIN EMPRESA ***", "ana", "clave");
  const QString quien =
      "Todavía no tiene acceso a ninguna empresa activa. Se lo da \"admin\" en Configuración > Usuarios";
  EXPECT_EQ(oficina.mensaje().texto, "No se ha seleccionado empresa\r\n\r\n" + quien);
  marco.tecla(Key::ShiftKey);  // activates the frame, which then updates its status line
  EXPECT_EQ(marco->findChild<QStatusBar*>()->findChild<QLabel*>()->text(), quien);
}

TEST_F(Marco, una_lista_no_tapa_la_hoja_que_se_abre) {
  Ventana marco = oficina.entrar();
  Ventana cuentas = opcion(marco, "m_nomenclatura");
  Sheet& una = hoja(marco, "w_hoja");
  // The list of accounts is hidden, not closed: it must be visible again when the sheet that took
  // its place is gone.
  EXPECT_FALSE(cuentas->isVisible());
  una.close_window();
  esperar();
  EXPECT_TRUE(cuentas->isVisible());
  cuentas.cerrar();
  salir(marco);
}

TEST_F(Marco, una_hoja_muestra_su_propio_icono) {
  Ventana marco = oficina.entrar();
  // Icons can't be compared with each other, so each is drawn in 16 pixels and the pictures are
  // compared.
  const auto dibujo = [](const QIcon& icono) { return icono.pixmap(16).toImage(); };
  const QImage suyo = dibujo(picture_named("notas16x16.ico")),
               del_programa = dibujo(QApplication::windowIcon());
  // If both pictures were equal, the two checks below could not tell one icon from the other.
  ASSERT_NE(suyo, del_programa);
  // The icon is shown by the window that the frame puts around the sheet, hence the parent.
  EXPECT_EQ(dibujo(hoja(marco, "w_hoja").parentWidget()->windowIcon()), suyo);
  EXPECT_EQ(dibujo(hoja(marco, "w_informe").parentWidget()->windowIcon()), del_programa);
}

TEST_F(Marco, la_linea_de_estado_dice_lo_que_sigue) {
  // Rows that refer to others are deleted before those, with the companies last. execute() gives
  // the number of rows, so 0 is fine and only a negative result is a failure.
  for (const char* tabla :
       {"documentos", "periodos_mensuales", "periodos_anuales", "cuentas_contables", "empresas"})
    ASSERT_GE(oficina.otra_estacion().execute(QString("DELETE FROM ") + tabla), 0) << tabla;
  oficina.otra_estacion().commit();
  Ventana marco = oficina.entrar("");
  // The same label is read throughout. Its text must follow each step of a first use: create a
  // company, add a record, fill it in, save it, choose the company, write its accounts.
  const auto* linea = marco->findChild<QStatusBar*>()->findChild<QLabel*>();
  const QString crear =
      "Cree su empresa en Configuración > Empresas. Alt lleva al menú y F1 muestra la ayuda";
  EXPECT_EQ(linea->text(), crear);

  Ventana empresas = opcion(marco, "m_crearyredefinirempresas");
  EXPECT_EQ(linea->text(), "F4 agrega un registro");
  empresas.tecla(Key::F4);
  EXPECT_EQ(linea->text(), "Enter pasa al campo siguiente y F11 salva");
  empresas.escribir("id_empresa", "ALFA").escribir("nombre", "Alfa").tecla(Key::F11);
  // After the save there is nothing more to suggest in this window.
  EXPECT_EQ(linea->text(), "");
  empresas.cerrar();
  // A key in the frame makes it active again, so the line speaks of the program and not of the
  // closed list.
  marco.tecla(Key::ShiftKey);
  EXPECT_EQ(linea->text(), "Elija su empresa en Operación > Cambiar empresa");

  // Chooses the only company.
  oficina.en_el_dialogo([](Ventana& lista) { lista.tecla(Key::Tab).tecla(Key::Enter); });
  opcion(marco, "m_cambiardeempresa");
  EXPECT_EQ(gs_id_empresa, "ALFA");
  EXPECT_EQ(linea->text(), "Escriba sus cuentas en Configuración > Catálogo de cuentas contables");

  empresas = opcion(marco, "m_crearyredefinirempresas");
  oficina.elegir("Si");
  // F11 makes the deletion final. The chosen company is then gone, so the title loses its name and
  // the advice returns to the first step.
  empresas.pulsar("Eliminar").tecla(Key::F11).cerrar();
  marco.tecla(Key::ShiftKey);
  EXPECT_EQ(marco.titulo(), "Zerozez Uvirurur (2.13.0119 )   [admin ] ");
  EXPECT_EQ(linea->text(), crear);
  salir(marco);
}

TEST_F(Marco, sin_usuario_nada_se_abre_y_termina_sin_preguntar) {
  // A std::function and not `auto`, because the function calls itself for the items of each
  // submenu and needs a name to do so.
  const std::function<void(const std::vector<MenuItem>&)> elegir_todo = [&](const auto& opciones) {
    for (const MenuItem& una : opciones) {
      // While the sign-in dialog is open, no item of the menu may do anything, whatever its level.
      EXPECT_FALSE(dynamic_cast<Frame*>(gw_ventanaprincipal)->menu().choose(una.name))
          << qPrintable(una.name.text());
      elegir_todo(una.items);
    }
  };
  oficina.en_el_dialogo([&](Ventana& dialogo) {
    elegir_todo(m_ruzavoz_frame());
    dialogo.tecla(Key::F1).tecla('T', Key::Ctrl);
    // The two windows are the frame and the sign-in dialog, so neither F1 nor Ctrl+T has opened a
    // third.
    EXPECT_EQ(Windows::all().size(), 2u);
    dialogo.tecla(Key::Esc);
  });
  // The handler above runs inside this call. Esc gives up signing in, and the frame must then
  // close without its usual question, for which no answer was given.
  EXPECT_FALSE(oficina.abrir("w_ruzavoz_frame").abierta());
}

TEST_F(Marco, salir_pregunta_y_nada_se_pierde) {
  Ventana marco = oficina.entrar();
  oficina.elegir("No");
  EXPECT_TRUE(marco.cerrar().abierta());
  EXPECT_EQ(oficina.pregunta(), abandonar);

  Ventana empresas = opcion(marco, "m_crearyredefinirempresas");
  // Leaves a change unsaved, so closing the frame raises a second question.
  empresas.escribir("nombre", "Otro nombre");
  // "Si" answers whether to leave the program, "No" whether to lose the changes. One refusal is
  // enough to keep both windows open.
  oficina.elegir("Si").elegir("No");
  marco.cerrar();
  EXPECT_EQ(oficina.pregunta(), "¿Está seguro que desea perder los cambios?");
  EXPECT_TRUE(marco.abierta() && empresas.abierta());
  // Once the change is saved, salir() meets only the question that it answers.
  empresas.tecla(Key::F11);
  salir(marco);
}

TEST_F(Marco, apagar_la_computadora_lo_cierra_aunque_haya_una_pregunta_abierta) {
  Ventana marco = oficina.entrar();
  // Shows the question about leaving and gives it no answer. leave() must close the frame all the
  // same.
  oficina.abrir_con<w_mb_padre>(str_parametros_mb{"Por favor confirme", abandonar, icon::Question});
  frame(marco).leave();
  QTimer::singleShot(0, [] { QApplication::exit(); });  // ends the test even if the frame stays open
  QApplication::exec();
  EXPECT_FALSE(marco.abierta());
}

TEST_F(Marco, cambiar_de_empresa_deja_las_hojas_y_pone_al_dia_sus_menus) {
  Ventana marco = oficina.entrar();
  Sheet &primera = hoja(marco, "w_hoja"), &segunda = hoja(marco, "w_hoja");
  EXPECT_EQ(primera.title(), "Hoja:1");
  EXPECT_EQ(segunda.title(), "Hoja:2");
  EXPECT_TRUE(segunda.menu().is_enabled("m_balancedesaldos"));

  oficina.elegir("*** SIN EMPRESA ***");
  // The company is changed from the menu of a sheet, not of the frame, and the frame must follow.
  EXPECT_TRUE(segunda.menu().choose("m_cambiardeempresa"));
  esperar();
  EXPECT_EQ(oficina.mensaje(), "No se ha seleccionado empresa");
  EXPECT_EQ(marco.titulo(), "Zerozez Uvirurur (2.13.0119 )   [admin ] ");
  // Both sheets stay open. The loop below covers their menus as well as the frame's own, since an
  // item left enabled in one of them could still be chosen there.
  EXPECT_EQ(frame(marco).sheets().size(), 2u);
  for (Menu* menu : frame(marco).menus()) EXPECT_FALSE(menu->is_enabled("m_balancedesaldos"));
}

TEST_F(Marco, las_hojas_de_plantilla_se_cuentan_por_su_clase) {
  Ventana marco = oficina.entrar();
  const auto& hojas = dynamic_cast<w_ruzavoz_frame&>(frame(marco));
  Sheet& primera = hoja(marco, "w_ruzavoz_sheet1");
  // The name is written in capitals on purpose: it is the same class, so it counts as the second
  // sheet of it.
  hoja(marco, "W_RUZAVOZ_SHEET1");
  // Numbers run by class. This is the third sheet that is open, but the first of its kind, so its
  // title ends in 1.
  EXPECT_EQ(hoja(marco, "w_ruzavoz_sheet2").title(), "Untitled for Sheet 2:1");
  EXPECT_EQ(primera.title(), "Untitled for Sheet 1:1");
  EXPECT_EQ(hojas.of_classcount(dynamic_cast<w_ruzavoz_basesheet&>(primera)), 2);
  // Tells how many sheets remain once this one closes: 3 - 1 = 2. The count after the close must
  // agree.
  EXPECT_EQ(hojas.of_sheetisclosing(primera), 2);
  primera.close_window();
  EXPECT_EQ(hojas.of_getsheetcount(), 2);
}

TEST_F(Marco, las_clases_registradas_dan_nombre_a_lo_que_hay_bajo_nuevo) {
  static const auto con_lugares = [] {
    std::vector<MenuItem> menu = m_ruzavoz_frame();
    // Gives the menu two places under "Nuevo". The frame fills them with the registered classes,
    // in order.
    item_named(menu, "m_new").items = {{.name = "m_1", .text = "a"}, {.name = "m_2", .text = "b"}};
    return menu;
  };
  add_menu("m_ruzavoz_frame", con_lugares);
  Ventana marco = oficina.entrar();
  // Puts the usual menu back as soon as the frame has built its own, because the registration is
  // shared with the tests that follow.
  add_menu("m_ruzavoz_frame", m_ruzavoz_frame);
  auto& hojas = dynamic_cast<w_ruzavoz_frame&>(frame(marco)).inv_sheetmgt;
  const auto lugares = [](const Menu& menu) {
    QStringList textos;
    // The text is what the user sees, and the tag names the class that the place opens. A place
    // that no class has taken must be hidden.
    for (const Menu::Label& uno : menu.labels_below("m_new"))
      textos << uno.text.text() + '|' + uno.tag.text() + (uno.visible ? "" : " oculto");
    return textos;
  };
  EXPECT_EQ(lugares(menu(marco)),
            QStringList({"Documentos contables|w_documentos_contables", "<sheet2>|<sheet2> oculto"}));
  // Refused, as the class is registered already. Case makes no difference here either.
  EXPECT_EQ(hojas.of_registersheet("W_Documentos_contables", "Otra vez"), -1);
  EXPECT_EQ(hojas.of_registersheet("w_hoja", "Hoja"), 1);
  Menu otro(con_lugares());
  // Fits a menu made later to the classes registered by now, so w_hoja takes the second place.
  hojas.of_adjustmenu(otro);
  EXPECT_EQ(lugares(otro), QStringList({"Documentos contables|w_documentos_contables", "Hoja|w_hoja"}));

  hojas.of_unregistersheet("w_documentos_contables");
  // Opens one sheet for each class still registered. Only w_hoja is left, hence 1.
  EXPECT_EQ(hojas.of_openallsheets(), 1);
  EXPECT_EQ(frame(marco).active_sheet()->class_name(), "w_hoja");
}

TEST_F(Marco, una_empresa_que_ya_no_se_puede_leer_no_se_elige) {
  insert(oficina.otra_estacion(), "empresas",
         {{"id_empresa", "ALFA"}, {"nombre", "Alfa"}, {"empresa_activa", "S"}});
  oficina.otra_estacion().commit();
  Ventana marco = oficina.entrar();
  oficina.en_el_dialogo([this](Ventana& lista) {
    // Deletes the company while the list is open, so the row can still be chosen but no longer
    // read. The company chosen before must then stay, both in the global and in the title.
    oficina.otra_estacion().execute("DELETE FROM empresas WHERE id_empresa = 'ALFA'");
    oficina.otra_estacion().commit();
    lista.elegir("Alfa");
  });
  opcion(marco, "m_cambiardeempresa");
  EXPECT_EQ(oficina.mensaje(), "No puedo recuperar los datos de la empresa");
  EXPECT_EQ(gs_id_empresa, "0000000001");
  EXPECT_EQ(marco.titulo(), "Zerozez Uvirurur (2.13.0119 ) Comercial El Roble  [admin ] ");
}

TEST_F(Marco, lee_de_nuevo_la_empresa_y_abre_los_clientes) {
  Ventana marco = oficina.entrar();
  // The name is changed behind the program's back. It keeps the old one until the event makes it
  // read the company again.
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit("UPDATE empresas SET nombre = 'El Roble Nuevo'"));
  trigger(frame(marco), "ue_forzar_datos_empresa");
  EXPECT_EQ(gs_nombre_empresa, "El Roble Nuevo");
  EXPECT_EQ(marco.titulo(), "Zerozez Uvirurur (2.13.0119 ) El Roble Nuevo  [admin ] ");

  trigger(frame(marco), "ue_open_clientes");
  Ventana clientes(Windows::all().back());
  EXPECT_EQ(clientes->class_name(), "w_clientes_y_proveedores");
  clientes.cerrar();
}

TEST_F(Marco, los_avisos_globales_se_muestran_una_vez) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "notas", {{"id_nota", "1"}, {"titulo", "De todos"}, {"texto", "Feriado"}, {"es_aviso", "S"}});
  // This notice belongs to the company, while the first one names none. Signing in shows both;
  // choosing the company again must repeat only this one. It has no text, so its message ends
  // after the blank line.
  insert(bd, "notas",
         {{"id_nota", "2"}, {"titulo", "Suya"}, {"idf_empresa", "0000000001"}, {"es_aviso", "S"}});
  bd.commit();
  Ventana marco = oficina.entrar();
  EXPECT_EQ(oficina.mensaje(), "De todos\r\n\r\nFeriado");
  EXPECT_EQ(oficina.mensaje(), "Suya\r\n\r\n");

  oficina.en_el_dialogo([](Ventana& lista) { lista.cerrar(); });  // keeps the current company
  opcion(marco, "m_cambiardeempresa");
  EXPECT_EQ(oficina.mensaje(), "Suya\r\n\r\n");
}

TEST_F(Marco, los_libros_de_iva_son_de_una_sucursal_donde_las_hay) {
  // Static, because the functions registered below stay registered after this test and still write
  // to it.
  static QString abierto;
  for (const char* libro :
       {"wr_iva_credito_v3", "wr_iva_credito_v3_sucursal", "wr_iva_debito_v2", "wr_iva_debito_v2_sucursal",
        "wr_iva_debito_v2_por_dia", "wr_iva_debito_v2_sucursal_por_dia"})
    Windows::add(libro, [libro] {
      // Notes which report was asked for and opens a simple sheet instead, so the check needs no
      // data of a report.
      abierto = libro;
      return new w_informe;
    });
  // For each menu item, the report expected without and with branches. An empty name means that
  // none may open and that the user gets a message.
  const struct {
    const char *opcion, *sin_sucursales, *con_sucursales;
  } casos[] = {
      {"m_ivacomprasversionampliada", "wr_iva_credito_v3", "wr_iva_credito_v3_sucursal"},
      {"m_ivaventasversionampliada", "wr_iva_debito_v2", "wr_iva_debito_v2_sucursal"},
      {"m_ivaventasconsolidadopordía", "wr_iva_debito_v2_por_dia", "wr_iva_debito_v2_sucursal_por_dia"},
      {"m_ivacomprasconsolidado", "", "wr_iva_credito_v3"},
      {"m_ivaventasconsolidado", "", "wr_iva_debito_v2"},
  };
  Ventana marco = oficina.entrar();
  // The first round adds a branch that isn't active, which must count as having none. The second
  // adds an active one, and from then on the reports by branch are expected.
  for (const bool con_sucursales : {false, true}) {
    insert(oficina.otra_estacion(), "sucursales",
           {{"id_sucursal", con_sucursales ? "S1" : "S0"},
            {"idf_empresa", "0000000001"},
            {"activa", con_sucursales ? "S" : "N"}});
    oficina.otra_estacion().commit();
    for (const auto& caso : casos) {
      // Cleared each time. Otherwise an item that opens nothing would seem to have opened the
      // report of the item before it.
      abierto = "";
      EXPECT_TRUE(menu(marco).choose(caso.opcion)) << caso.opcion;
      EXPECT_EQ(abierto, con_sucursales ? caso.con_sucursales : caso.sin_sucursales) << caso.opcion;
      EXPECT_EQ(oficina.mensaje().titulo, abierto == "" ? "Mensaje del sistema" : "");
    }
  }
}

TEST_F(Marco, las_teclas_del_menu) {
  Ventana marco = oficina.entrar();
  marco.tecla(Key::F1);
  EXPECT_EQ(Windows::all().back()->title(), "Ayuda");
  marco.tecla('T', Key::Ctrl);
  EXPECT_EQ(Windows::all().back()->class_name(), "w_ayuda_rapida_teclas");

  // F1 and Ctrl+T also work in windows outside the frame, and while a dialog is open.
  const auto ayuda_abierta = [] { return Windows::all().back()->title() == "Ayuda"; };
  Ventana empresas = opcion(marco, "m_crearyredefinirempresas");
  EXPECT_TRUE(empresas.tecla(Key::F1).abierta() && ayuda_abierta());
  oficina.en_el_dialogo([&](Ventana& lista) {
    EXPECT_TRUE(lista.tecla(Key::F1).abierta() && ayuda_abierta());
    // The help is closed, so that Ctrl+T goes to the list again and the window it opens can be
    // told apart.
    Ventana(Windows::all().back()).cerrar();
    lista.tecla('T', Key::Ctrl);
    EXPECT_EQ(Windows::active()->class_name(), "w_ayuda_rapida_teclas");
    Ventana(Windows::active()).cerrar();
    lista.tecla(Key::Esc);
  });
  // Opens the list for which the handler above waits. The call returns when Esc has closed it.
  open_window("ws_cuentas_contables");
  empresas.cerrar();

  // Ctrl+P and Ctrl+F4 work, although no menu item shows them. Ctrl+P prints a picture of a sheet for typing,
  // but not of a report.
  hoja(marco, "w_informe");
  // No printer dialog is expected for a report, so no answer is given. Ctrl+F4 then closes the
  // sheet, and no sheets remain.
  marco.tecla('P', Key::Ctrl).tecla(Key::F4, Key::Ctrl);
  EXPECT_EQ(frame(marco).sheets().size(), 0u);
  hoja(marco, "w_hoja");
  oficina.elegir("");  // cancels the printer dialog
  marco.tecla('P', Key::Ctrl).tecla(Key::F4, Key::Ctrl);
  EXPECT_EQ(frame(marco).sheets().size(), 0u);
}

TEST_F(Marco, F1_muestra_la_pagina_de_lo_que_se_trabaja_y_el_menu_el_indice) {
  const auto pagina = [] {
    // The page is read from the window opened last. If that isn't the help, the result is empty
    // and no comparison can succeed.
    const auto* texto = Windows::all().back()->findChild<QTextBrowser*>();
    return texto ? texto->source().fileName() : QString();
  };
  Ventana marco = oficina.entrar();
  EXPECT_TRUE(marco.tecla(Key::F1).abierta());
  // No sheet is open, so there is no topic and the index appears.
  EXPECT_EQ(pagina(), "0.md");
  hoja(marco, "w_hoja");
  marco.tecla(Key::F1);
  EXPECT_EQ(pagina(), "17.md");
  // F1 in the help itself goes from the page of the sheet to the index.
  Ventana(Windows::all().back()).tecla(Key::F1);
  EXPECT_EQ(pagina(), "0.md");
  // In a list that the sheet has opened, F1 shows the help page of the sheet.
  oficina.en_el_dialogo([&](Ventana& lista) {
    lista.tecla(Key::F1);
    EXPECT_EQ(pagina(), "17.md");
    lista.tecla(Key::Esc);
  });
  // Returns from the help to the frame, so that the list below is opened while the sheet is the
  // one in use.
  marco.tecla(Key::ShiftKey);
  open_window("ws_cuentas_contables");
  // In the list of companies, which the menu opens, F1 shows the index of the help.
  oficina.en_el_dialogo([&](Ventana& empresas) {
    empresas.tecla(Key::F1);
    EXPECT_EQ(pagina(), "0.md");
    empresas.tecla(Key::Esc);
  });
  open_window("ws_empresas", "ESCAPE");
  opcion(marco, "m_helpindex");
  EXPECT_EQ(pagina(), "0.md");
}

#include "marco.moc"
