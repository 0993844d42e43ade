// The base window of all catalogues, tested with the document types of a company.
#include <QTest>

#include "app/conexiones.h"
#include "app/globales.h"
#include "tests/driver/oficina.h"
#include "ui/base/w_base_1_entidad.h"

namespace {

// Drives the base window of the catalogues with keys, buttons and clicks, and compares what it
// shows with what the database holds. w_tipos supplies a title, a list and the names of the
// fields; adding, saving, deleting and asking come from its base class. Each test has an Oficina
// of its own, and in several of them a second connection plays another workstation. The answer to
// a question is set with elegir() before the step that raises the question.
class w_tipos : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_tipos() : w_base_1_entidad("Tipos de documento", "dw_documentos") {
    // These words return in the question before a deletion: "Borrar el tipo" is its title, and
    // 'APE Asiento de apertura' joins the abbreviation and the name.
    wf_registrar_entidad("el tipo", "nombre", "abreviatura");
    wf_campo_llave("id_documento");
    wf_campo_protegido("abreviatura");
  }
};

const char* const sin_guardar = "¿Está seguro que desea perder los cambios?";

}  // namespace

TEST(Mantenimiento, cada_fila_nueva_tiene_su_llave_y_la_empresa) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_tipos>();
  const int antes = ventana.filas();
  // The text typed after each F4 lands in the abbreviation of the new row. The keys are never
  // typed, so the query counts distinct ones to show that the window made two.
  ventana.tecla(Key::F4).teclear("UNO").tecla(Key::F4).teclear("DOS").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos"), antes + 2);
  EXPECT_EQ(oficina.valor("SELECT COUNT(DISTINCT id_documento) FROM documentos "
                          "WHERE abreviatura IN ('UNO', 'DOS') AND idf_empresa = '0000000001'"),
            2);
  // No answer is prepared, because after saving there is nothing left to ask about.
  ventana.cerrar();
  EXPECT_FALSE(ventana.abierta());
}

TEST(Mantenimiento, un_doble_clic_agrega_una_sola_fila) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_tipos>();
  const int antes = ventana.filas();
  const auto doble_clic = [&](const char* boton) {
    const auto* uno = ventana->findChild<QAbstractButton*>(boton);
    // The click goes to the native window at the button's place, so Qt finds the button itself and
    // delivers the whole sequence of a double click, as it does for a real mouse.
    QTest::mouseDClick(uno->window()->windowHandle(), Qt::LeftButton, {},
                       uno->mapTo(uno->window(), uno->rect().center()));
    esperar();
  };
  doble_clic("pb_6");
  // From row 1, two steps lead to row 3. Adding is different: there a double click counts once, or
  // the user would get an empty row that he didn't want.
  EXPECT_EQ(ventana->findChild<DataWindow*>("dw_1")->row(), 3) << "each click is a step";
  doble_clic("pb_3");
  EXPECT_EQ(ventana.filas(), antes + 1);
  ventana.cerrar();
}

TEST(Mantenimiento, enter_recorre_los_campos_y_vuelve_al_primero) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_tipos>();
  ventana.tecla(Key::F4).teclear("UNO").tecla(Key::Enter).teclear("corto");
  EXPECT_EQ(ventana.celda("abreviatura"), "UNO");
  ventana.clic("usa_sucursal").tecla(Key::Enter).teclear("D");
  // After the last field, Enter leads back to the first one. A text typed there is refused, because the user
  // may mean a new record.
  EXPECT_EQ(oficina.mensaje().titulo, "Lo que tecleó no se ingresó");
  // Backspace shows that the user means to change this field. After it typing is accepted, and
  // "DOS" replaces "UNO" in the same record.
  ventana.tecla(Key::Backspace).teclear("DOS").tecla(Key::Enter);
  EXPECT_EQ(ventana.celda("nombre_corto"), "corto");
  EXPECT_EQ(ventana.celda("abreviatura"), "DOS");
  oficina.elegir("Si");
  ventana.cerrar();
}

TEST(Mantenimiento, cerrar_con_cambios_pregunta) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_tipos>();
  ventana.pulsar("Agregar");  // an untouched row is no change
  ventana.escribir("nombre", "Nuevo");
  const int filas = ventana.filas();
  oficina.elegir("No");
  // Ctrl-F4 asks to close the window. After "No" it stays open with the same rows and the typed
  // name.
  EXPECT_TRUE(ventana.tecla(Key::F4, Key::Ctrl).abierta());
  EXPECT_EQ(ventana.filas(), filas);
  EXPECT_EQ(oficina.pregunta(), sin_guardar);
  EXPECT_EQ(ventana.celda("nombre"), "Nuevo");

  // The name is saved by now and the added row is untouched, so the window closes without a
  // question.
  ventana.tecla(Key::F11).pulsar("Agregar").cerrar();
  EXPECT_FALSE(ventana.abierta());
}

TEST(Mantenimiento, si_falla_una_fila_no_se_guarda_ninguna_y_todas_esperan) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_tipos>();
  // The window has already read this row, so it still shows a record that is gone from the
  // database.
  oficina.otra_estacion().execute("DELETE FROM documentos WHERE abreviatura = 'APE'");
  oficina.otra_estacion().commit();
  // The next step writes into the current row, so the test makes sense only if that is the deleted
  // one.
  ASSERT_EQ(ventana.celda("abreviatura"), "APE");
  // The change in the second row could be saved by itself. It must wait all the same, because the
  // first one fails in the same save.
  ventana.escribir("nombre", "Cambiado").pulsar("Siguiente").escribir("nombre", "También").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(),
            "Este registro ya no existe: alguien lo eliminó mientras tanto.\r\n\r\n"
            "Elimínelo también aquí y salve de nuevo, o lea todo otra vez con \"Recuperar\".");
  const char* const guardados = "SELECT COUNT(*) FROM documentos WHERE nombre = 'También'";
  EXPECT_EQ(oficina.valor(guardados), 0);

  oficina.elegir("Si");
  // Once the lost row is deleted here too, the save goes through and writes the second change,
  // which the window had kept.
  ventana.pulsar("Primero").pulsar("Eliminar").tecla(Key::F11);
  EXPECT_EQ(oficina.valor(guardados), 1);
}

TEST(Mantenimiento, si_falla_el_final_todo_espera) {
  Oficina oficina;
  Connection& servidor = oficina.otra_estacion();
  servidor.execute("CREATE EXCEPTION lleno 'No queda espacio'");
  // The exception is committed first, so that the trigger below can refer to it.
  servidor.commit();
  // The trigger lets the UPDATE pass and fails only at the commit, when each row already seems to
  // be written.
  servidor.execute(
      "CREATE TRIGGER al_final ON TRANSACTION COMMIT AS BEGIN "
      "IF (EXISTS (SELECT 1 FROM documentos WHERE nombre = 'Grande')) THEN EXCEPTION lleno; END");
  servidor.commit();
  // Connections that are already open don't run the new trigger.
  conexionbd.of_desconectar();
  conexionbd.of_conectar("ConnectString='UXX=Csbwfnjh7;USER=SYSDBA;PASSWORD='");

  auto ventana = oficina.abrir<w_tipos>();
  ventana.escribir("nombre", "Grande").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje().titulo, "Error de base de datos");
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM documentos WHERE nombre = 'Grande'"), 0);

  // The new name no longer sets off the trigger, so this save succeeds. It would write nothing if
  // the window had taken its rows for saved after the failed commit.
  ventana.escribir("nombre_corto", "Pequeño").escribir("nombre", "Menor").tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT nombre_corto FROM documentos WHERE nombre = 'Menor'"), "Pequeño");
}

TEST(Mantenimiento, nada_cae_en_otra_empresa) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_tipos>();
  const int antes = ventana.filas();
  // This change is still unsaved when the company changes, so the test can see whether it gets
  // lost or lands in the wrong place.
  ventana.escribir("nombre", "De El Roble");

  oficina.elegir_empresa("OTRA");
  const char* const aviso =
      "Esta ventana es de la empresa \"Comercial El Roble\".\r\n\r\n"
      "Para seguir trabajando aquí, selecciónela de nuevo.";
  ventana.tecla(Key::F4);
  EXPECT_EQ(oficina.mensaje(), aviso);
  EXPECT_EQ(ventana.filas(), antes);
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), aviso);

  // With the first company selected again, the same change is saved without typing it anew.
  oficina.elegir_empresa("0000000001");
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM documentos WHERE nombre = 'De El Roble'"), 1);
}

// A user may choose a window in the menu without knowing that it is still open. Text that he types then is
// refused, because it could overwrite the current row. If nothing is unsaved, the rows are read again.
TEST(Mantenimiento, desde_el_menu_viene_con_lo_de_ahora_y_en_su_registro) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_tipos>();
  const auto elegir_en_el_menu = [&] {
    open_window(ventana->class_name());
    esperar();
  };
  const int antes = ventana.filas();
  const QString actual = ventana.pulsar("Siguiente").celda("abreviatura");
  insert(oficina.otra_estacion(), "documentos",
         {{"id_documento", "AAA"}, {"idf_empresa", "0000000001"}, {"abreviatura", "AAA"}});
  // commit() returns a fault that counts as true, so false means that the new row is stored.
  ASSERT_FALSE(oficina.otra_estacion().commit());
  ventana.escribir("nombre", "A medias");
  for (int vez = 1; vez <= 2; ++vez) {  // first with a text that is being typed, then with an accepted one
    elegir_en_el_menu();
    ventana.teclear("O");
    EXPECT_EQ(oficina.mensaje().titulo, "Lo que tecleó no se ingresó");
    // In the first pass this Enter accepts "A medias", which is how the second pass comes to start
    // with an accepted text.
    ventana.tecla(Key::Enter);
    EXPECT_EQ(ventana.celda("nombre"), "A medias") << "he goes on with what he has begun";
  }
  // The row of the other workstation isn't shown yet, because reading again would lose the unsaved
  // name.
  EXPECT_EQ(ventana.filas(), antes);

  ventana.tecla(Key::F11);
  elegir_en_el_menu();
  EXPECT_EQ(ventana.filas(), antes + 1);
  // The rows have been read again, but the current record is still the one that "Siguiente" led
  // to.
  EXPECT_EQ(ventana.celda("abreviatura"), actual);

  ventana.tecla(Key::F4).teclear("UNO").tecla(Key::Enter);
  elegir_en_el_menu();
  // In a row begun with F4 the user just goes on: the text is taken into the next field, and the
  // row keeps its "UNO".
  ventana.teclear("corto").tecla(Key::Enter);
  EXPECT_EQ(ventana.celda("abreviatura") + ' ' + ventana.celda("nombre_corto"), "UNO corto");
  // The same holds for a new row in which nothing has been typed.
  ventana.tecla(Key::F4);
  elegir_en_el_menu();
  ventana.teclear("DOS").tecla(Key::Enter);
  EXPECT_EQ(ventana.celda("abreviatura"), "DOS");

  oficina.elegir_empresa("OTRA");
  // The row with "DOS" is unsaved. "Si" gives it up, and the window changes to the other company,
  // which has no types yet.
  oficina.elegir("Si");
  elegir_en_el_menu();
  EXPECT_EQ(oficina.pregunta(), sin_guardar);
  EXPECT_EQ(ventana.filas(), 0);
  ventana.tecla(Key::F4).teclear("UNO").tecla(Key::F11);
  // The new row belongs to the company that is selected now, not to the one with which the window
  // was opened.
  EXPECT_EQ(oficina.valor("SELECT abreviatura FROM documentos WHERE idf_empresa = 'OTRA'"), "UNO");
}

TEST(Mantenimiento, borrar_pregunta_por_el_nombre_y_espera_a_que_se_guarde) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_tipos>();
  const int antes = ventana.filas();
  // An untouched row is removed without a question.
  ventana.pulsar("Agregar").pulsar("Eliminar");
  EXPECT_EQ(ventana.filas(), antes) << "nothing was in it";

  oficina.elegir("No");
  // The name is empty here, and so is the abbreviation, so the question shows a phrase in place of
  // the name.
  ventana.pulsar("Agregar").escribir("nombre_corto", "Algo").pulsar("Eliminar");
  EXPECT_EQ(oficina.pregunta().titulo, "Borrar el tipo");
  EXPECT_EQ(oficina.pregunta(),
            " '(no hay descripcion en el campo nombre)'\r\n\r\n¿Está seguro que desea hacerlo?");
  EXPECT_EQ(ventana.filas(), antes + 1);

  oficina.elegir("No");
  ventana.escribir("abreviatura", "UNO").pulsar("Eliminar");
  EXPECT_TRUE(oficina.pregunta().texto.startsWith(" 'UNO'")) << "still in its field";

  // One answer is for the deletion, the other for closing with that deletion unsaved.
  oficina.elegir("Si").elegir("Si");
  ventana.pulsar("Primero").pulsar("Eliminar");
  EXPECT_EQ(oficina.pregunta(), " 'APE Asiento de apertura'\r\n\r\n¿Está seguro que desea hacerlo?");
  ventana.cerrar();
  EXPECT_EQ(oficina.pregunta(), sin_guardar);
  // The window was closed without saving, so the table still has the row that was deleted on the
  // screen.
  EXPECT_EQ(oficina.filas("documentos"), antes);
}

TEST(Mantenimiento, sin_empresa_no_se_abre) {
  Oficina oficina;
  oficina.elegir_empresa("");
  EXPECT_FALSE(oficina.abrir<w_tipos>().abierta());
}

#include "base.moc"
