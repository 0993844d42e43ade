// The journal editor as a whole: keys, buttons, and several sheets.
#include "tests/journal/editor.h"

#include <QMdiSubWindow>
#include <QScrollBar>
#include <QStatusBar>
#include <QTest>

#include "app/conexiones.h"
#include "journal/w_consulta_documentos.h"
#include "reports/books/wr_documento_contable.h"
#include "ui/frame/w_ruzavoz_frame.h"

// Opens another editor sheet in a frame, for May 2024 and the type PDA, and returns it. The two
// answers must be queued before `open_sheet`, because the window asks for month and type while it
// opens. The window class must have been registered with `Windows::add`, since it is opened by its
// name. Tests with one window use `abrir` instead; those with a frame check what happens between
// sheets. Stored documents come from a second connection, and must be committed before the editor
// looks for them.
static Sheet* abrir_hoja(Oficina& oficina, Frame& marco) {
  oficina.elegir("Mayo de 2024").elegir("PDA");
  EXPECT_EQ(marco.open_sheet("w_documentos_contables"), 1);
  esperar();
  return marco.active_sheet();
}

TEST_F(Editor, una_compra_se_contabiliza_sola_y_se_guarda_sin_soltar_el_teclado) {
  Ventana hoja = abrir("COM");
  EXPECT_EQ(hoja.titulo(), "COM 05/2024 (Mayo de 2024)");

  hoja.tecla(Key::F4);
  responder(Key::Enter);  // puts the total into the column for goods
  // The empty text passes over a field without changing it.
  teclear(hoja, {"03/05/2024", "576937-K", "A", "15", "", "Mercaderías", "1120"});
  // The total includes the tax: 1120 / 1.12 = 1000, and 120 of VAT. The supplier is credited with
  // all of it, hence the minus.
  EXPECT_EQ(lineas(hoja), QStringList({"201001 -1120.00", "101004 120.00", "101005 1000.00"}));
  EXPECT_EQ(hoja.celda("descripcion", 1), "Mercaderías");
  EXPECT_EQ(hoja.celda("bienes"), "1,120.00");
  hoja.tecla(Key::F11);
  EXPECT_EQ(hoja.celda("secuencia"), "1");
  // Counts the rows in the database, so the lines were really stored and not only shown.
  EXPECT_EQ(oficina.filas("detalles_de_diario"), 3);

  hoja.tecla(Key::F4);  // the next document
  // The date is carried over from the document just saved, while the amount starts empty.
  EXPECT_EQ(hoja.celda("fecha"), "03/05/2024");
  EXPECT_EQ(hoja.celda("valor"), "");
}

TEST_F(Editor, quien_vuelve_de_otra_ventana_sigue_donde_estaba) {
  Ventana hoja = abrir("PDA");
  hoja.tecla(Key::F4);
  hasta_las_lineas(hoja, {"03/05/2024", "", "", "1", "", "Ajuste", "", ""});
  hoja.teclear("601002").tecla(Key::Enter).tecla(Key::Enter).teclear("100").tecla(Key::Enter);
  // The "2" replaces the 100, but the field isn't left yet, so the amount is still being typed
  // when the other window opens.
  hoja.clic("debe", 1).teclear("2");
  const int filas = hoja.filas("dw_2");

  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  consulta.tecla(Key::Down);
  hoja.teclear("5").tecla(Key::Tab);
  // The "5" continues the "2". If the field were selected anew on return, the amount would be
  // 5.00; if it were entered on leaving, the 2 would stand alone.
  EXPECT_EQ(lineas(hoja).value(0), "601002 25.00");
  EXPECT_EQ(hoja.filas("dw_2"), filas);
}

TEST_F(Editor, y_quien_vuelve_de_otra_hoja_tambien) {
  Windows::add<w_documentos_contables>();
  Frame marco("Marco", 6000, 2800, {});
  marco.show();
  Ventana hoja(abrir_hoja(oficina, marco));
  // Enter passes the date, so the "C" is the first half of "CF" in the NIT.
  hoja.tecla(Key::F4).tecla(Key::Enter).teclear("C");
  Ventana otra(abrir_hoja(oficina, marco));
  otra.tecla(Key::F4);
  // Activates the sheet through the MDI area. The sheet's parent is the subwindow that the area
  // knows.
  const auto volver_a = [&marco](const Ventana& hoja) {
    marco.findChild<QMdiArea*>()->setActiveSubWindow(qobject_cast<QMdiSubWindow*>(hoja->parentWidget()));
  };
  volver_a(hoja);
  hoja.teclear("F").tecla(Key::Tab);
  // Only the complete "CF" gives this name, so the "C" typed before the change of sheets must
  // still be there.
  EXPECT_EQ(hoja.celda("compute_nit"), "Consumidor final");
  volver_a(otra);
  otra.teclear("150524").tecla(Key::Tab);  // replaces the proposed date
  EXPECT_EQ(otra.celda("fecha"), "15/05/2024");
}

TEST_F(Editor, una_hoja_que_fue_icono_sigue_donde_estaba) {
  Windows::add<w_documentos_contables>();
  Frame marco("Marco", 6000, 2800, {});
  marco.show();
  Ventana hoja(abrir_hoja(oficina, marco));
  hoja.tecla(Key::F4).tecla(Key::Enter);
  hoja->parentWidget()->showMinimized();
  // Lets the events of minimizing arrive, so that the sheet has really lost the cursor before it
  // comes back.
  esperar();
  hoja->come_forward();
  EXPECT_EQ(hoja.teclear("CF").tecla(Key::Tab).celda("compute_nit"), "Consumidor final");
}

TEST_F(Editor, una_hoja_estrecha_muestra_el_encabezado_entero) {
  Windows::add<w_documentos_contables>();
  Frame marco("Marco", 6000, 2800, {});
  marco.show();
  Ventana hoja(abrir_hoja(oficina, marco));  // at first the sheet fills the frame
  // The sheet was laid out for the full width, so the heading must follow when it shrinks.
  hoja->parentWidget()->resize(683, 600);
  hoja.tecla(Key::F4);
  // A maximum of 0 means that there is nothing to scroll to: all fields fit into the width.
  EXPECT_EQ(hoja->findChild<DataWindow*>("dw_1")->horizontalScrollBar()->maximum(), 0);
}

TEST_F(Editor, quien_aparta_una_hoja_escribe_en_la_que_ve) {
  Windows::add<w_documentos_contables>();
  Frame marco("Marco", 6000, 2800, {});
  marco.show();
  Sheet* detras = abrir_hoja(oficina, marco);
  Sheet* delante = abrir_hoja(oficina, marco);
  Ventana hoja(delante);
  // No such date exists, but the text isn't checked before the field is left.
  hoja.tecla(Key::F4).teclear("31/13");
  delante->parentWidget()->showMinimized();
  esperar();
  EXPECT_EQ(marco.active_sheet(), detras);
  // Minimizing the sheet must not count as leaving the field, or a message would appear about a
  // sheet that is no longer seen.
  EXPECT_EQ(oficina.mensaje(), "");

  delante->come_forward();
  // The text has survived, and only now is it checked.
  hoja.tecla(Key::Tab);
  EXPECT_EQ(oficina.mensaje(), "\"31/13\" no es una fecha.");
}

// Both sheets show the same document. When one saves it, the other reads it again, but doesn't come to the
// front.
TEST_F(Editor, lo_que_una_hoja_salva_no_trae_otra_adelante) {
  write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3}, {{"601002", 100}, {"101001", -100}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  Windows::add<w_documentos_contables>();
  Frame marco("Marco", 6000, 2800, {});
  marco.show();
  // The sheets open from left to right, so the second is in front at first.
  Sheet* hojas[] = {abrir_hoja(oficina, marco), abrir_hoja(oficina, marco)};
  for (Sheet* hoja : hojas) {
    hoja->come_forward();
    oficina.elegir("7");
    Ventana(hoja).pulsar("Recuperar").clic("cuenta", 2);
  }
  // Saving here makes the first sheet, which shows the same document, read it again.
  Ventana(hojas[1]).escribir("descripcion", "Nueva").tecla(Key::F11);
  EXPECT_EQ(marco.active_sheet(), hojas[1]);
  hojas[0]->come_forward();
  // The first sheet still takes text after reading again: the account goes into a third line,
  // below the two stored ones.
  EXPECT_EQ(Ventana(hojas[0]).teclear("601003").tecla(Key::Enter).celda("cuenta", 3), "6-01-003");
}

TEST_F(Editor, al_salir_se_ve_la_hoja_por_la_que_se_pregunta) {
  Windows::add<w_documentos_contables>();
  Frame marco("Marco", 6000, 2800, {});
  marco.show();
  Sheet* con_cambios = abrir_hoja(oficina, marco);
  Ventana(con_cambios).tecla(Key::F4).tecla(Key::Enter).teclear("CF");
  // The sheet with changes is now an icon, and the next one opens in front of it. The question
  // must bring it back, or the user couldn't see what it is about.
  con_cambios->parentWidget()->showMinimized();
  abrir_hoja(oficina, marco);
  // Has to be prepared before the frame closes, because `close_window` returns only after the
  // question is answered.
  oficina.en_el_dialogo([&](Ventana& pregunta) {
    EXPECT_EQ(marco.active_sheet(), con_cambios);
    EXPECT_FALSE(con_cambios->parentWidget()->isMinimized());
    pregunta.pulsar("No");
  });
  // "No" keeps the changes, so the frame must stay open, too.
  EXPECT_FALSE(marco.close_window());
}

TEST_F(Editor, un_documento_que_se_abre_espera_en_lo_que_se_puede_cambiar) {
  write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3}, {{"601002", 100}, {"101001", -100}},
              {{"descripcion", "Renta"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA").tecla(Key::F4);
  oficina.elegir("Renta");
  // Nothing is clicked after opening. The text must reach the description, the first field that
  // can still be changed, and replace "Renta".
  hoja.pulsar("Recuperar").teclear("Alquiler");
  EXPECT_EQ(hoja.tecla(Key::Enter).celda("descripcion"), "Alquiler");
}

// A click beside the lines moves the cursor to the empty line at the end. If it stayed in an amount, the
// account typed next would replace this amount.
TEST_F(Editor, un_clic_en_ninguna_linea_lleva_a_la_siguiente) {
  write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3}, {{"601002", 100}, {"101001", -100}},
              {{"descripcion", "Renta"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  for (const char* donde : {"below the last line", "at the headings"}) {
    SCOPED_TRACE(donde);
    Ventana hoja = abrir("PDA");
    oficina.elegir("Renta");
    hoja.pulsar("Recuperar").clic("debe", 1);
    QWidget& lineas = *hoja->findChild<DataWindow*>("dw_2")->viewport();
    // Half the height lies below the two stored lines, and 5 pixels from the top are the headings.
    // The first letter of `donde` chooses between them.
    QTest::mouseClick(&lineas, Qt::LeftButton, {},
                      {lineas.width() / 2, *donde == 'b' ? lineas.height() / 2 : 5});
    hoja.teclear("601003").tecla(Key::Enter);
    EXPECT_EQ(hoja.celda("cuenta", 3), "6-01-003");
    EXPECT_EQ(hoja.celda("debe", 1), "100.00");
    // Answers the question about the unsaved third line, so that the next round starts with a new
    // window.
    oficina.elegir("Si");
    hoja.cerrar();
  }
}

// The user types where nothing can be entered, perhaps because he has forgotten F4.
TEST_F(Editor, lo_que_no_se_ingresa_se_dice) {
  write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3}, {{"601002", 100}, {"101001", -100}},
              {{"descripcion", "Renta"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA"), venta = abrir("VEN");
  // Types a digit where it can't be entered and compares the message, which depends on the state
  // of the window and on the field.
  const auto dice = [&](Ventana& donde, const char* texto) {
    donde.teclear("5");
    EXPECT_EQ(oficina.mensaje(), texto);
  };
  dice(hoja, "F4 comienza un documento nuevo.");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "No hay documento que salvar. F4 comienza uno nuevo.");
  dice(venta.tecla(Key::F4).clic("bienes"), "Eso lo escribe el programa. F2, en el valor, lo distribuye.");
  dice(hoja.tecla(Key::F4).clic("secuencia"), "Eso lo escribe el programa. Enter pasa a lo que sigue.");
  // The new document has no changes yet, so opening another one asks nothing.
  oficina.elegir("Renta");
  hoja.pulsar("Recuperar");
  dice(hoja.clic("valor"),
       "Este documento ya está salvado, y ahí no se cambia. F4 comienza uno nuevo.\r\n\r\n"
       "Para corregir lo que está bloqueado, elimine el documento e ingréselo de nuevo, o reviértalo en "
       "Operación > Consulta y reversión de documentos.");
  // Confirms the annulment. It is then pending until F11 saves it, and the two messages that
  // follow tell these states apart.
  oficina.elegir("Si");
  hoja.pulsar("Anulación por reducción cero");
  dice(hoja, "F11 salva la anulación. Después, F4 comienza un documento nuevo.");
  dice(hoja.tecla(Key::F11), "Este documento ya no se puede cambiar. F4 comienza uno nuevo.");
  // The window stays with the company for which it was opened, and refuses input while another is
  // selected.
  oficina.elegir_empresa("otra");
  dice(hoja,
       "Esta ventana es de la empresa \"Comercial El Roble\".\r\n\r\nPara seguir trabajando aquí, "
       "selecciónela de nuevo.");
}

// If Enter led to a button, the next Enter would press it, and text typed there would be lost.
TEST_F(Editor, lo_que_no_se_cambia_no_lleva_a_los_botones) {
  // The reference to an annulling document makes this one unchangeable, so no field can take the
  // cursor.
  write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3}, {{"601002", 100}, {"101001", -100}},
              {{"descripcion", "Renta"}, {"idf_documento_anulacion", "PDA-7"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA");
  // "none" is only a label for the first round, in which no document is open. "Renta" is opened at
  // the end of that round, for the second.
  for (const char* documento : {"none", "Renta"}) {
    SCOPED_TRACE(documento);
    // A "5" follows each key. If one of them had moved the cursor to a button, the text would
    // vanish without this message.
    for (const int tecla : {Key::Enter, Key::Enter, Key::Enter, Key::Up, Key::Enter}) {
      hoja.tecla(tecla).teclear("5");
      EXPECT_EQ(oficina.mensaje().titulo, "Lo que tecleó no se ingresó");
    }
    oficina.elegir("Renta");
    hoja.pulsar("Recuperar");
  }
}

// The comment of a stored document can be changed, but text typed right after the save is meant for the next
// document.
TEST_F(Editor, lo_que_se_teclea_tras_salvar_no_cambia_el_documento) {
  // Some users press Enter after F11 and some don't. The cursor is in a different place each time,
  // and the text must be refused in all of them.
  for (const int enters : {0, 1, 5}) {
    Ventana hoja = abrir("COM").tecla(Key::F4);
    responder(Key::Enter);
    // The count serves as the number, too, so that the three documents have different ones.
    hoja.escribir("nit", "CF").escribir("numero", QString::number(enters)).escribir("valor", "1120");
    hoja.escribir("comentario", "Papel").tecla(Key::F11);
    for (int veces = 0; veces < enters; ++veces) hoja.tecla(Key::Enter);
    hoja.teclear("15").tecla(Key::Enter);
    // The user must be told at least once that the text was not entered.
    EXPECT_NE(oficina.mensaje(), "") << enters;
    while (oficina.mensaje().texto != "") continue;  // each key causes a message
    EXPECT_EQ(hoja.celda("comentario"), "Papel");
    // The purchase has three lines of its own; a fourth would have come from the "15".
    EXPECT_EQ(lineas(hoja).size(), 3);
    hoja.tecla(Key::Esc);
  }
}

TEST_F(Editor, del_encabezado_bloqueado_se_pasa_a_las_lineas) {
  // Set for all types, so that the stored heading has no field left that can be changed.
  oficina.otra_estacion().execute("UPDATE documentos SET usa_descripcion = '1', usa_comentario = '1'");
  write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3}, {{"601002", 100}, {"101001", -100}},
              {{"descripcion", "Renta"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA");
  oficina.elegir("Renta");
  hoja.pulsar("Recuperar").tecla(Key::Enter).teclear("601003").tecla(Key::Enter);
  // Enter has gone past the heading to the empty third line, where 601003 is found by its name.
  EXPECT_EQ(hoja.celda("compute_1", 3), "Combustibles");
}

TEST_F(Editor, se_imprime_lo_que_esta_salvado) {
  Windows::add<w_documentos_contables>();
  Windows::add<wr_documento_contable>();
  w_ruzavoz_frame marco;
  marco.show();
  // Printing opens the report in this frame. The pointer is reset at the end, because the frame
  // dies with the test.
  gw_ventanaprincipal = &marco;
  Ventana hoja(abrir_hoja(oficina, marco));
  // Once without a document and once with a new one that isn't saved. Both give the same message,
  // read twice below.
  for (const auto tecla : {Key::F12, Key::F4, Key::F12}) hoja.tecla(tecla);
  for (int veces = 0; veces < 2; ++veces)
    EXPECT_EQ(oficina.mensaje(), "No hay documento salvado que imprimir.");
  hoja.linea("601002").debe("5");
  hoja.linea("101001").haber("5");
  // "Si" saves the document before it is printed. The frame then holds the editor and one report.
  oficina.elegir("Si");
  hoja.tecla(Key::F12);
  ASSERT_EQ(marco.sheets().size(), 2U);
  hoja->come_forward();
  hoja.linea("601003").debe("7");
  // "No" prints without saving, so the report shows the stored state.
  oficina.elegir("No");
  hoja.tecla(Key::F12);
  ASSERT_EQ(marco.sheets().size(), 3U);
  // The two stored lines; the 7.00 typed since is not among them.
  EXPECT_EQ(marco.sheets()[2]->findChild<DataWindow*>("dw_1")->row_count(), 2);
  EXPECT_EQ(lineas(hoja).last(), "601003 7.00") << "what was typed stays";
  oficina.elegir("Si");
  hoja.cerrar();
  gw_ventanaprincipal = nullptr;
}

// Esc, in the question about unsaved changes, cancels the command, and the changes stay.
TEST_F(Editor, quien_regresa_con_esc_encuentra_su_documento_como_lo_dejo) {
  write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3}, {{"601002", 100}, {"101001", -100}},
              {{"descripcion", "Renta"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA");
  oficina.elegir("Renta");
  hoja.pulsar("Recuperar").escribir("descripcion", "Alquiler");
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  // Each command comes with the answer to whatever it asks before the question about the changes:
  // F9 wants a type, and the reversal a confirmation. An empty text means that nothing comes
  // first.
  const std::pair<const char*, std::function<void()>> casos[] = {
      {"", [&] { hoja.tecla(Key::F4); }},
      {"COM", [&] { hoja.tecla(Key::F9); }},
      {"", [&] { hoja.tecla(Key::F12); }},
      {"", [&] { hoja.cerrar(); }},
      {"Si", [&] { consulta.pulsar("Revertir el documento"); }}};
  for (const auto& [antes, hacer] : casos) {
    if (*antes) oficina.elegir(antes);
    // Queued after the other answer, so Esc meets the question about the changes.
    oficina.en_el_dialogo([](Ventana& pregunta) { pregunta.tecla(Key::Esc); });
    hacer();
    EXPECT_EQ(hoja.titulo(), "PDA 05/2024 (Mayo de 2024)");
    EXPECT_EQ(hoja.celda("descripcion"), "Alquiler");
    // The database still has the old description: cancelling has neither saved nor removed
    // anything.
    EXPECT_EQ(oficina.filas("documentos_contables WHERE descripcion = 'Renta'"), 1);
  }
  // The document can still be saved after all the cancelled commands, and its state is empty, so
  // the reversal left no trace.
  EXPECT_EQ(hoja.tecla(Key::F11).celda("compute_estado"), "");
}

TEST_F(Editor, los_botones_se_presionan_sin_el_raton) {
  write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3}, {{"601002", 100}, {"101001", -100}},
              {{"descripcion", "Renta"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA");
  oficina.elegir("Renta");
  // F6 goes to the buttons, and Enter presses the first, which opens a document.
  hoja.tecla(Key::F6).tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("descripcion"), "Renta");

  hoja.clic("debe", 1).tecla(Key::F6);
  for (int veces = 0; veces < 5; ++veces) hoja.tecla(Key::Right);
  oficina.elegir("Si");
  hoja.tecla(Key::Enter);
  EXPECT_EQ(
      oficina.pregunta(),
      "¿Está seguro que desea borrar el detalle contable?\r\n\r\n6-01-002 Alquileres, 100.00 en el debe");
  hoja.teclear("601003");  // the cursor stands in the lines again
  EXPECT_EQ(hoja.tecla(Key::Enter).celda("compute_1", 2), "Combustibles");

  // Shift+Tab in the first field leads to a button. There, a letter or Esc only moves the cursor back.
  for (const bool con_texto : {true, false}) {
    // A letter is lost on a button and needs a message; Esc carries no text and needs none. The
    // casts give both branches one type.
    hoja.clic("descripcion").tecla(Key::Tab, Key::Shift).tecla(con_texto ? int('X') : int(Key::Esc));
    EXPECT_EQ(oficina.mensaje().titulo, con_texto ? "Lo que tecleó no se ingresó" : "");
    EXPECT_EQ(hoja.teclear("Alquiler").tecla(Key::Enter).celda("descripcion"), "Alquiler");
  }
}

TEST_F(Editor, sin_documento_los_botones_lo_dicen) {
  Ventana hoja = abrir("PDA");
  for (const char* boton :
       {"Limpiar", "Eliminar el documento", "Anulación por reducción cero", "Eliminar detalle contable",
        "Copiar el detalle contable de un documento del mismo tipo ya ingresado"}) {
    hoja.pulsar(boton);
    EXPECT_EQ(oficina.mensaje(),
              "No hay ningún documento abierto. F4 comienza uno nuevo, y Recuperar abre uno ya salvado.")
        << boton;
  }
}

// On a server each query takes time, so longer entries must not need more queries.
TEST_F(Editor, un_asiento_largo_se_abre_con_las_mismas_preguntas_que_uno_corto) {
  Connection& otra = oficina.otra_estacion();
  write_entry(otra, "PDA", "1", {2024, 5, 3}, {{"601002", 1}, {"101001", -1}}, {{"descripcion", "Corto"}});
  write_entry(otra, "PDA", "2", {2024, 5, 3},
              {{"601001", 1}, {"601002", 1}, {"601003", 1}, {"101001", -1}, {"101002", -1}, {"101003", -1}},
              {{"descripcion", "Largo"}});
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("PDA");
  // Counts the queries of one opening on the editor's own connection. The hook runs before each
  // query and returns an empty fault, which lets it pass. It is removed afterwards because it
  // refers to a local variable.
  const auto preguntas = [&](const char* documento) {
    int preguntas = 0;
    oficina.elegir(documento);
    conexionbd.of_bd().disturb([&] { return ++preguntas, Fault(); });
    hoja.pulsar("Recuperar");
    conexionbd.of_bd().disturb({});
    return preguntas;
  };
  // The first opening may also fetch what is kept afterwards. It isn't counted, so that the
  // comparison is fair in whichever order the two calls are made.
  preguntas("Corto");
  EXPECT_EQ(preguntas("Largo"), preguntas("Corto"));
}

TEST_F(Editor, el_titulo_sigue_al_tipo) {
  Ventana hoja = abrir("COM");
  oficina.elegir("PDA");
  EXPECT_EQ(hoja.tecla(Key::F9).titulo(), "PDA 05/2024 (Mayo de 2024)");
}

TEST_F(Editor, un_tipo_que_se_corrige_vale_desde_el_proximo_documento) {
  // This document begins before the type is changed, so it keeps the old account even though it is
  // filled in later.
  Ventana hoja = abrir("COM").tecla(Key::F4);
  oficina.otra_estacion().execute(
      "UPDATE documentos SET idf_cuenta_contable_complemento = '601002' WHERE id_documento = 'COM'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  int numero = 0;
  // 112 is 100 and 12 of VAT. Only the account of the 100 differs: 101005 in the document already
  // begun, 601002 in the next.
  for (const char* asiento :
       {"201001 -112.00 101004 12.00 101005 100.00", "201001 -112.00 101004 12.00 601002 100.00"}) {
    // Answers the question that F4 has raised, before the loop in the first round and at the end
    // of the previous round in the second.
    responder(Key::Enter);
    hoja.escribir("nit", "CF").escribir("numero", QString::number(++numero)).escribir("valor", "112");
    hoja.tecla(Key::Enter);
    EXPECT_EQ(lineas(hoja).join(' '), asiento);
    hoja.clic("valor").tecla(Key::F11).tecla(Key::F4);
  }
}

TEST_F(Editor, conoce_lo_que_se_agrego_despues_de_abrirla) {
  // Opened before the accounts and the type exist, so whatever the window has read by now doesn't
  // contain them.
  Ventana hoja = abrir("PDA").tecla(Key::F4);
  Connection& otra = oficina.otra_estacion();
  for (const char* cuenta : {"601008", "601009"})
    insert(otra, "cuentas_contables",
           {{"id_cuenta_contable", cuenta},
            {"idf_empresa", "0000000001"},
            {"cuenta", cuenta},
            {"nombre", QString("Nueva ") + cuenta},
            {"uso_de_la_cuenta", "O"},
            {"cuenta_activa", "S"},
            {"nivel_de_la_cuenta", 3}});
  insert(otra, "documentos",
         {{"id_documento", "NUE"},
          {"idf_empresa", "0000000001"},
          {"abreviatura", "NUE"},
          {"nombre", "Nuevo"},
          {"activo", "S"}});
  ASSERT_FALSE(otra.commit());
  // The new data is reached in three ways: an account typed by its number, one found with F2, and
  // a type chosen with F9.
  hoja.linea("601008").debe("5");
  oficina.elegir("Nueva 601009");
  hoja.tecla(Key::F2);
  EXPECT_EQ(hoja.celda("compute_1", 1) + hoja.celda("compute_1", 2), "Nueva 601008Nueva 601009");
  // The answers are used in this order: the type first, then the question about the two unsaved
  // lines.
  oficina.elegir("NUE").elegir("No");
  EXPECT_EQ(hoja.tecla(Key::F9).titulo(), "NUE 05/2024 (Mayo de 2024)");
}

TEST_F(Editor, la_barra_de_estado_dice_lo_que_ofrece_el_campo) {
  Windows::add<w_documentos_contables>();
  Frame marco("Marco", 6000, 2800, {});
  marco.show();
  // `abrir_hoja` would choose PDA, but the hint on the amount needs a type with VAT.
  oficina.elegir("Mayo de 2024").elegir("COM");
  ASSERT_EQ(marco.open_sheet("w_documentos_contables"), 1);
  esperar();
  Ventana hoja(marco.active_sheet());
  // Reads the last label of the status bar anew at each call.
  const auto dice = [&] { return marco.findChild<QStatusBar*>()->findChildren<QLabel*>().last()->text(); };
  hoja.tecla(Key::F4);
  hoja.clic("valor");
  EXPECT_EQ(dice(), "Con IVA, F2 aparta el impuesto de los combustibles y distribuye el total");
  hoja.clic("comentario");
  // A field that offers nothing must clear the hint of the field before it.
  EXPECT_EQ(dice(), "");
  hoja.tecla(Key::Enter);
  EXPECT_EQ(dice(), "F2 busca una cuenta");
}

TEST_F(Editor, el_rotulo_nombra_el_campo_del_cursor) {
  Ventana hoja = abrir("PDA").tecla(Key::F4);
  EXPECT_EQ(hoja.clic("comentario").texto("st_campo"), "docto.comentario");
  EXPECT_EQ(hoja.tecla(Key::Enter).texto("st_campo"), "det.cuenta");
  EXPECT_EQ(hoja.clic("comentario").texto("st_campo"), "docto.comentario");
}

TEST_F(Editor, el_nombre_del_tipo_toma_el_ancho_que_hay) {
  // RPAD repeats the text up to 120 characters, longer than one row of the label.
  oficina.otra_estacion().execute("UPDATE documentos SET nombre = RPAD('', 120, 'Factura especial ')");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA");
  hoja->resize(1400, 900);
  const auto* nombre = hoja->findChild<QLabel*>("st_nombre_documento");
  // Compares the height that the wrapped name needs at this width with the height it has, so no
  // row is cut off.
  EXPECT_LE(nombre->heightForWidth(nombre->width()), nombre->height());
}

TEST_F(Editor, un_mes_o_un_tipo_sin_nombre_no_borra_el_titulo) {
  oficina.otra_estacion().execute("UPDATE periodos_mensuales SET nombre = NULL WHERE correlativo = 1");
  oficina.otra_estacion().execute("UPDATE documentos SET abreviatura = NULL WHERE id_documento = 'FAC'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  // The month is chosen here by hand, as the one without a name is January.
  oficina.en_el_dialogo([](Ventana& meses) { meses.teclear("01/2024").tecla(Key::Enter); });
  // The missing name leaves only its place empty. If NULL spread through the whole text, type and
  // month would vanish, too.
  EXPECT_EQ(oficina.abrir<w_documentos_contables>("PDA").titulo(), "PDA 01/2024 ()");
  EXPECT_EQ(abrir("Factura").titulo(), " 05/2024 (Mayo de 2024)");
}

TEST_F(Editor, lo_que_se_esta_tecleando_no_se_pierde_al_cerrar) {
  Ventana hoja = abrir("PDA");
  // The field isn't left, so "CF" is still only typed text. Closing must count it as a change.
  hoja.tecla(Key::F4).tecla(Key::Enter).teclear("CF");
  oficina.elegir("No");
  hoja.cerrar();
  EXPECT_TRUE(hoja.abierta());
  EXPECT_EQ(oficina.pregunta(),
            "¿Está seguro que desea abandonar y perder los cambios?\r\n\r\nPartida de diario del 01/05/2024");
  // The same question again, now answered with yes: the window that stayed open before must close.
  oficina.elegir("Si");
  hoja.cerrar();
  EXPECT_FALSE(hoja.abierta());
}

TEST_F(Editor, sin_la_base_de_datos_tambien_se_puede_cerrar) {
  Ventana hoja = abrir("COM").tecla(Key::F4).escribir("nit", "576937-K").escribir("numero", "15");
  // From here on each query fails. What was read before is forgotten as well, so closing can't
  // rely on either.
  conexionbd.of_bd().disturb([] { return Fault("No hay comunicación."); });
  forget_database_results();
  oficina.elegir("Si");
  hoja.cerrar();
  EXPECT_FALSE(hoja.abierta());
  // Restores the connection before the fixture is taken down.
  conexionbd.of_bd().disturb({});
}
