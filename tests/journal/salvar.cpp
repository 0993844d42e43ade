// Saving documents when something fails, and when two workstations save in the same month.
#include <thread>

#include "app/conexiones.h"
#include "common/documentos.h"
#include "periods/w_proceso_renumerar_periodo_mensual.h"
#include "tests/journal/editor.h"
#include "tests/support/failing_statement.h"

namespace {

// Drives the journal editor by keys and buttons while a second database connection acts as the
// other workstation, then compares what the sheet shows with what the tables hold. The fixture
// starts May 2024 with documents 15 to 17, of which 16 and 17 name each other as reversal. Tests
// prepare the answer to a dialog before the action that opens it. Changes that must already be
// visible are committed at once over the second connection, whereas tests about waiting leave its
// transaction open and end it from a thread while F11 runs in the main one.
class Salvar : public Editor {
 protected:
  Salvar() {
    escribir("15", 1, {});
    escribir("16", 2, {{"idf_documento_anulacion", "PDA-17"}});
    escribir("17", 3, {{"idf_documento_anulacion", "PDA-16"}, {"estado_del_documento", "3"}});
    // The counter has to agree with the highest entry number written above. The next document
    // saved then gets 3 + 1 = 4, the number several tests expect.
    en_la_otra("UPDATE periodos_mensuales SET sq_doctos_en_periodo = 3 WHERE id_periodo_mensual = '2024-05'");
  }

  // The list is taken by value because the two common fields are appended to it. The commit
  // matters: until then the program's own connection can't see the document. A null secuencia
  // gives a document without an entry number.
  void escribir(const char* numero, const Value& secuencia, std::vector<Field> mas) {
    mas.insert(mas.end(), {{"secuencia_mes_fiscal", secuencia}, {"idf_nit", "CF"}});
    write_entry(oficina.otra_estacion(), "PDA", numero, {2024, 5, 3}, {{"101001", 100}, {"401001", -100}},
                mas);
    ASSERT_FALSE(oficina.otra_estacion().commit());
  }
  // Executes and commits in one step, so no lock outlasts the call. Tests that need a lock held
  // use execute() on the connection directly.
  void en_la_otra(const QString& sql) {
    const Fault fallo = oficina.otra_estacion().execute_and_commit(sql);
    EXPECT_FALSE(fallo) << fallo.text().text().toStdString();
  }

  Ventana abierto(const char* numero) {
    Ventana hoja = abrir("PDA");
    recuperar(hoja, numero);
    return hoja;
  }
  void recuperar(Ventana& hoja, const char* numero) {
    oficina.elegir(numero);
    hoja.pulsar("Recuperar");
  }
  // Expects the debit in row 1 and the credit in row 2. The same positive amount is typed in both,
  // and the credit is stored negative: "120" gives 101001 120.00 and 401001 -120.00. The header's
  // total isn't touched, so it stays at 100.00.
  static void corregir(Ventana& hoja, const char* cantidad) {
    auto& lineas = *hoja->findChild<DataWindow*>("dw_2");
    for (const int fila : {1, 2}) {
      lineas.take_focus();
      lineas.set_row(fila);
      lineas.set_column(fila == 1 ? "debe" : "haber");
      hoja.teclear(cantidad).tecla(Key::Enter);
    }
  }

  // Returns the entry number, state, reversal, total and lines of a document, such as
  // "1 1 100.00 101001 100.00, 401001 -100.00".
  QString documento(const char* numero) {
    // In SQL, joining anything with NULL gives NULL, hence the COALESCE around the reversal and
    // the lines. LIST skips NULL, so a line without an account is left out of the text. LIST
    // separates with a comma and each element starts with a space, which gives ", " between lines.
    // A document that doesn't exist, or has no entry number, yields an empty text.
    return oficina
        .valor(
            "SELECT secuencia_mes_fiscal || ' ' || estado_del_documento || COALESCE(' con ' || "
            "idf_documento_anulacion, '') || ' ' || valor || COALESCE((SELECT LIST(' ' || "
            "idf_cuenta_contable || ' ' || cantidad) FROM detalles_de_diario "
            "WHERE idf_documento_contable = id_documento_contable), '') "
            "FROM documentos_contables WHERE numero = :numero",
            numero)
        .text();
  }
  // A snapshot to compare before and after. Besides four documents it holds the month's counter
  // and the number of lines and templates, so a leftover shows even if it belongs to a document
  // not named here, such as 31.
  QString libros() {
    QStringList libros;
    for (const char* numero : {"15", "16", "17", "30"}) libros << documento(numero);
    return libros.join("; ") +
           oficina
               .valor(
                   "SELECT sq_doctos_en_periodo || (SELECT COUNT(*) FROM detalles_de_diario) || "
                   "(SELECT COUNT(*) FROM empresas_cyp) FROM periodos_mensuales "
                   "WHERE id_periodo_mensual = '2024-05'")
               .text();
  }
};

// Has the form that dice() builds below: the message's title, a colon and its text.
constexpr const char* lo_cambio_otra =
    "Error: Otra estación de trabajo cambió este documento. Vuelva a abrirlo";

}  // namespace

// Repeats each operation with its first statement failing, then its second, and so on, until it
// runs through. Every failed attempt must report the error and leave the tables as they were, and
// the next attempt works from the same sheet without anything being entered again.
TEST_F(Salvar, lo_que_falla_no_deja_nada_a_medias_y_entra_al_siguiente_intento) {
  Ventana hoja = abrir("PDA");
  const auto salvar = [&] { hoja.tecla(Key::F11); };
  bool se_espera = false;  // whether an answer still waits for its question
  const auto eliminar = [&] {
    // A statement can fail before the question is asked, and then the prepared answer is still
    // pending. A second one would be left over and answer some later dialog.
    if (!std::exchange(se_espera, true))
      oficina.en_el_dialogo([&](Ventana& pregunta) {
        se_espera = false;
        pregunta.elegir("Si");
      });
    hoja.pulsar("Eliminar el documento");
  };
  // The order counts, because the cases build on each other: 15 is corrected, voided and then
  // deleted. The new documents get 4 and 5, which also shows that failed attempts use up no entry
  // number.
  const struct {
    const char* numero;
    // preparar runs once per case, guardar once per attempt. What preparar enters must therefore
    // survive the failed attempts.
    std::function<void()> preparar, guardar;
    const char* queda;
  } casos[] = {
      {"30",
       [&] {
         hoja.tecla(Key::F4).escribir("numero", "30").escribir("valor", "50");
         hoja.linea("101001").debe("50");
         hoja.linea("401001").haber("50");
       },
       salvar, "4 1 50.00 101001 50.00, 401001 -50.00"},
      {"15", [&] { corregir(hoja, "120"); }, salvar, "1 1 100.00 101001 120.00, 401001 -120.00"},
      {"15",
       [&] {
         // The button only changes the sheet, and F11 stores the result: state 2, total 0.00 and
         // no lines.
         oficina.elegir("Si");
         hoja.pulsar("Anulación por reducción cero");
       },
       salvar, "1 2 0.00"},
      {"15", [] {}, eliminar, ""},
      {"17", [] {}, eliminar, ""},
      {"31",
       [&] {
         // The lambdas hold hoja by reference, so salvar presses F11 in this new sheet from here
         // on. The sale of 112 is split into 100 for 401001 and 12 for 201002.
         hoja = abrir("VEN");
         responder(Key::Enter);
         hoja.tecla(Key::F4).llenar({"06/05/2024", "CF", "F", "31", "", "Venta", "112"});
       },
       salvar, "5 1 112.00 101003 112.00, 201002 -12.00, 401001 -100.00"},
  };
  for (const auto& [numero, preparar, guardar, queda] : casos) {
    // Documents 30 and 31 don't exist yet, so there is nothing to open and preparar creates them.
    if (documento(numero) != "") recuperar(hoja, numero);
    preparar();
    const QString antes = libros();
    // fallo starts at 1 only to enter the loop. An operation of n statements takes n + 1 rounds:
    // in the last one no statement is left to fail, and the loop ends.
    for (int paso = 1, fallo = 1; fallo; ++paso) {
      {
        // The inner block ends the life of falla before the checks below query the tables. Its
        // result has to be read before that.
        const FailingStatement falla(conexionbd.of_bd(), paso);
        guardar();
        fallo = falla.has_failed();
      }
      EXPECT_EQ(oficina.mensaje().texto, fallo ? "El disco está lleno." : "") << numero << " " << paso;
      // Works in both directions: a failed attempt must change nothing, and a successful one must
      // change something. A save that reports no error but stores nothing is noticed too.
      EXPECT_EQ(libros() == antes, bool(fallo)) << numero << " " << paso;
    }
    EXPECT_EQ(documento(numero), queda);
  }
  EXPECT_EQ(documento("16"), "2 1 100.00 101001 100.00, 401001 -100.00") << "its reversal is gone";
}

TEST_F(Salvar, una_plantilla_que_no_se_guarda_lo_dice) {
  Ventana hoja = abierto("15");
  for (int paso = 1, fallo = 1; fallo; ++paso) {
    // The template is stored over the alternate connection, not the one that saves documents, so
    // the failure has to be set there.
    const FailingStatement falla(conexionalternabd.of_bd(), paso);
    hoja.tecla(Key::F7, Key::Shift);
    fallo = falla.has_failed();
    EXPECT_EQ(oficina.mensaje(), fallo
                                     ? "No pude cambiar la plantilla. El error es El disco está lleno."
                                     : "He creado una plantilla en base a este documento para el NIT [CF] ");
    EXPECT_EQ(oficina.filas("empresas_cyp"), fallo ? 0 : 1);
  }
}

// Whatever another workstation has stored, the user's work neither mixes with it nor is lost.
TEST_F(Salvar, lo_que_otra_estacion_corrigio_no_se_mezcla) {
  // Joins title and text so that one comparison covers both.
  const auto dice = [this] {
    const Mensaje mensaje = oficina.mensaje();
    return mensaje.titulo + ": " + mensaje.texto;
  };
  // One change for each kind of difference: amounts, an account, the NIT, the state and the whole
  // document gone. The loop below adds one for each amount column of the header.
  QStringList cambios = {
      "UPDATE detalles_de_diario SET cantidad = cantidad * 2 WHERE idf_documento_contable = 'PDA-15'",
      "UPDATE detalles_de_diario SET idf_cuenta_contable = '101002' "
      "WHERE id_detalle_de_diario = 'PDA-15/01'",
      "UPDATE documentos_contables SET idf_nit = '576937-K' WHERE numero = '15'",
      "UPDATE documentos_contables SET estado_del_documento = '2' WHERE numero = '15'",
      "DELETE FROM documentos_contables WHERE numero = '15'"};
  for (const char* importe : importes_de_documento)
    cambios << QString("UPDATE documentos_contables SET %1 = 77 WHERE numero = '15'").arg(importe);
  for (const QString& otra : cambios) {
    SCOPED_TRACE(otra.toStdString());
    // Each round needs a fresh document 15, because the previous change is committed and one of
    // them deletes it.
    en_la_otra("DELETE FROM documentos_contables WHERE numero = '15'");
    escribir("15", 1, {});
    Ventana hoja = abierto("15");
    corregir(hoja, "120");
    // Must come after the sheet has been opened and corrected, so that the sheet still holds the
    // earlier values when it saves.
    en_la_otra(otra);
    // Taken after the other workstation's change. The comparison below thus proves that neither
    // the save nor the deletion overwrote it.
    const QString antes = libros();
    hoja.tecla(Key::F11);
    EXPECT_EQ(dice(), lo_cambio_otra);
    oficina.elegir("Si");
    hoja.pulsar("Eliminar el documento");
    EXPECT_EQ(dice(), lo_cambio_otra);
    EXPECT_EQ(lineas(hoja), QStringList({"101001 120.00", "401001 -120.00"}));
    EXPECT_EQ(libros(), antes);
    // The refused save leaves the sheet with unsaved changes, so closing it asks first.
    oficina.elegir("Si");
    hoja.cerrar();
  }
}

// A change in another sheet of this program isn't reported as one of another workstation.
TEST_F(Salvar, un_documento_abierto_en_dos_hojas_es_el_mismo) {
  Ventana una = abierto("15"), otra = abierto("15");
  const auto debe_y_haber = [](const char* cantidad) {
    return QStringList({QString("101001 ") + cantidad, QString("401001 -") + cantidad});
  };
  corregir(una, "120");
  una.tecla(Key::F11);
  // The other sheet shows the saved amounts without being opened again. That is why it can save
  // 130 next without a conflict.
  EXPECT_EQ(lineas(otra), debe_y_haber("120.00"));
  corregir(otra, "130");
  otra.tecla(Key::F11);
  EXPECT_EQ(lineas(una), debe_y_haber("130.00"));

  // Unsaved changes in the other sheet are dropped only if the user agrees.
  corregir(otra, "150");
  una.tecla(Key::F11);
  EXPECT_EQ(lineas(otra).mid(0, 2), debe_y_haber("150.00")) << "nothing was changed in this one";
  corregir(una, "140");
  // "No" has to come first: it must keep the changes of both sheets, so that the second round
  // meets the same question. Until then 130 stays stored, and after "Si" both the table and the
  // other sheet have 140.
  for (const char* perder : {"No", "Si"}) {
    oficina.elegir(perder);
    una.tecla(Key::F11);
    EXPECT_EQ(oficina.pregunta(),
              "Este mismo documento tiene otros cambios en otra ventana. ¿Está seguro que desea perderlos?"
              "\r\n\r\nPartida de diario 15 del 03/05/2024, Consumidor final, 100.00");
    const bool se_pierden = QString(perder) == "Si";
    EXPECT_EQ(lineas(otra).mid(0, 2), debe_y_haber(se_pierden ? "140.00" : "150.00"));
    EXPECT_EQ(documento("15"), se_pierden ? "1 1 100.00 101001 140.00, 401001 -140.00"
                                          : "1 1 100.00 101001 130.00, 401001 -130.00");
  }

  // Once its reversal is deleted, a document can be changed again.
  recuperar(una, "17");
  // Document 16 is already open when its reversal is deleted in the first sheet. It must become
  // editable there without being opened again.
  recuperar(otra, "16");
  oficina.elegir("Si");
  una.pulsar("Eliminar el documento");
  EXPECT_TRUE(oficina.pregunta().texto.endsWith(
      "¿Está seguro que desea eliminarlo?\r\n\r\n"
      "Partida de diario 17 del 03/05/2024, Consumidor final, 100.00\r\n\r\n"
      "Es una reversión. Sin ella, el documento que revierte vuelve a contar:\r\n"
      "Partida de diario 16 del 03/05/2024, Consumidor final, 100.00"));
  corregir(otra, "50");
  otra.tecla(Key::F11);
  EXPECT_EQ(documento("16"), "2 1 100.00 101001 50.00, 401001 -50.00");
}

// Two sheets show an old document that has a line without an amount. The first sheet has no changes, so its
// save must not remove this line. Otherwise the second sheet, where the user corrects the document, couldn't
// save any more.
TEST_F(Salvar, una_hoja_sin_cambios_no_estorba_a_la_que_corrige) {
  en_la_otra(
      "INSERT INTO detalles_de_diario (id_detalle_de_diario, idf_documento_contable, idf_cuenta_contable, "
      "cantidad) VALUES ('PDA-15/03', 'PDA-15', '101002', 0)");
  Ventana una = abierto("15"), otra = abierto("15");
  una.tecla(Key::F11);
  corregir(otra, "130");
  otra.tecla(Key::F11);
  // The line with amount 0 is gone now: the sheet with real changes removes it when it saves.
  EXPECT_EQ(documento("15"), "1 1 100.00 101001 130.00, 401001 -130.00");
}

TEST_F(Salvar, lo_que_se_renumera_en_otra_ventana_se_ve_en_las_hojas) {
  // With 15 at number 9, the order in the month is 16, 17, 15. Renumbering gives them 1, 2 and 3,
  // so the sheet must show 3.
  en_la_otra("UPDATE documentos_contables SET secuencia_mes_fiscal = 9 WHERE numero = '15'");
  Ventana hoja = abierto("15"), en_curso = abierto("15");
  corregir(en_curso, "120");
  auto renumerar = oficina.abrir<w_proceso_renumerar_periodo_mensual>("Mayo de 2024");
  oficina.elegir("Si").elegir("Si");
  renumerar.pulsar("Cambiar el estado");
  EXPECT_EQ(hoja.celda("secuencia"), "3");
  EXPECT_EQ(lineas(en_curso)[0], "101001 120.00") << "what is typed there stays";
  oficina.elegir("Si");
  en_curso.cerrar();
}

TEST_F(Salvar, la_numeracion_es_la_que_vale_al_salvar) {
  // The document was renumbered while it was open.
  Ventana hoja = abierto("15");
  en_la_otra("UPDATE documentos_contables SET secuencia_mes_fiscal = 9 WHERE numero = '15'");
  corregir(hoja, "120");
  hoja.tecla(Key::F11);
  // The sheet loaded number 1. The stored 9 wins, and the difference isn't reported as a conflict.
  EXPECT_EQ(hoja.celda("secuencia"), "9");
  EXPECT_EQ(documento("15"), "9 1 100.00 101001 120.00, 401001 -120.00");

  // The other workstation takes a number first, and is still storing its document.
  hoja.tecla(Key::F4);
  Connection& otra = oficina.otra_estacion();
  // Not committed yet, so the month's row stays locked. F11 has to wait for it and then count on
  // from 14 to 15; with the counter it saw before, it would take 4.
  ASSERT_EQ(otra.execute("UPDATE periodos_mensuales SET sq_doctos_en_periodo = 14 "
                         "WHERE id_periodo_mensual = '2024-05'"),
            1);
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_FALSE(otra.commit());
  });
  oficina.elegir("Si");  // agrees to save without journal lines
  hoja.escribir("numero", "30").tecla(Key::F11);
  // The thread uses the second connection, so it must have ended before the test goes on.
  despues.join();
  EXPECT_EQ(hoja.celda("secuencia"), "15");
}

TEST_F(Salvar, nadie_espera_a_quien_salva_o_corrige_otra_cosa_del_mismo_nit) {
  Ventana hoja = abrir("PDA");
  hoja.tecla(Key::F4).escribir("numero", "30").escribir("valor", "50").escribir("nit", "CF");
  hoja.linea("101001").debe("50");
  hoja.linea("401001").haber("50");
  Connection& otra = oficina.otra_estacion();
  // Stays uncommitted during the save, and no thread ends it. A save that waited for this row
  // couldn't finish normally, so the empty message shows that it didn't wait.
  ASSERT_EQ(otra.execute("UPDATE clientes_y_proveedores SET factor_otros_impuestos = 1 WHERE nit = 'CF'"), 1);
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "");
  EXPECT_EQ(documento("30"), "4 1 50.00 101001 50.00, 401001 -50.00");
  otra.rollback();

  // If another workstation is deleting the NIT, the save waits, because the document needs this NIT.
  hoja.tecla(Key::F4).escribir("numero", "31").escribir("valor", "50").escribir("nit", "CF");
  hoja.linea("101001").debe("50");
  hoja.linea("401001").haber("50");
  for (const char* sql : {"INSERT INTO empresas_cyp (idf_empresa, idf_nit) VALUES ('', 'CF')",
                          "DELETE FROM empresas_cyp WHERE idf_empresa = ''",
                          "DELETE FROM clientes_y_proveedores WHERE nit = 'CF'"})
    ASSERT_EQ(otra.execute(sql), 1);
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(1'200));
    otra.commit();
  });
  // Waits until the deletion is committed. Only then is it certain that the NIT is gone, and the
  // save must say so and store nothing.
  hoja.tecla(Key::F11);
  despues.join();
  EXPECT_EQ(oficina.mensaje(), "El NIT [CF] ya no está registrado.");
  EXPECT_EQ(documento("31"), "");
}

TEST_F(Salvar, una_venta_que_espera_a_un_nombre_nuevo_lo_lleva) {
  Ventana hoja = abrir("VEN");
  responder(Key::Enter);
  hoja.tecla(Key::F4).llenar({"06/05/2024", "576937-K", "F", "101", "", "Venta", "1120"});
  // The register locks the months of the customer's documents, then stores his new name.
  Connection& otra = oficina.otra_estacion();
  for (const char* sql :
       {"UPDATE periodos_mensuales SET periodo_abierto = 'S' WHERE id_periodo_mensual = '2024-05'",
        "UPDATE clientes_y_proveedores SET razon_social = 'La Ceiba' WHERE nit = '576937-K'"})
    ASSERT_EQ(otra.execute(sql), 1);
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    otra.commit();
  });
  // The save waits for the month's row. It must read the customer's name after that wait, or the
  // document would carry the old one.
  hoja.tecla(Key::F11);
  despues.join();
  EXPECT_EQ(oficina.valor("SELECT nombre_comercial FROM documentos_contables WHERE numero = '101'"),
            "La Ceiba");
}

TEST_F(Salvar, en_un_mes_que_se_cierra_el_trabajo_espera) {
  Ventana hoja = abierto("15");
  corregir(hoja, "120");
  en_la_otra("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual = '2024-05'");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(),
            "El mes ya está cerrado. Para ingresar o cambiar documentos en él hay que abrirlo de nuevo en "
            "Procesos > Cierre mensual.");
  oficina.elegir("Si");
  hoja.pulsar("Eliminar el documento");
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("El mes ya está cerrado."));
  en_la_otra("UPDATE periodos_mensuales SET periodo_abierto = 'S' WHERE id_periodo_mensual = '2024-05'");
  // The typed 120 is still in the sheet after both refusals, so once the month is open again the
  // same key stores it.
  hoja.tecla(Key::F11);
  EXPECT_EQ(documento("15"), "1 1 100.00 101001 120.00, 401001 -120.00");
}

TEST_F(Salvar, un_documento_sin_numero_de_asiento_se_elimina_o_lo_recibe) {
  for (const char* numero : {"30", "31"}) escribir(numero, null, {});
  Ventana hoja = abierto("30");
  // Nothing was changed in the sheet, but the missing entry number is reason enough to save: the
  // document gets 3 + 1 = 4.
  hoja.tecla(Key::F11);
  EXPECT_EQ(hoja.celda("secuencia"), "4");
  recuperar(hoja, "31");
  oficina.elegir("Si");
  hoja.pulsar("Eliminar el documento");
  // Documents 15, 16, 17 and 30 are left.
  EXPECT_EQ(oficina.filas("documentos_contables"), 4);
}

// The lines take the header's description at both workstations, but only one conflict is reported.
TEST_F(Salvar, de_una_descripcion_que_otra_estacion_cambio_se_habla_una_vez) {
  en_la_otra("UPDATE detalles_de_diario SET descripcion = '[CF] (15)'");
  Ventana hoja = abierto("15");
  hoja.escribir("descripcion", "Papel");
  en_la_otra("UPDATE detalles_de_diario SET descripcion = '[CF] (15) Tinta'");
  hoja.tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.contains("Ahora dice:\r\n\r\n[CF] (15) Tinta"));
  // The first F11 only told the user about the other text. Pressing it again stores the user's
  // own, in both lines.
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT LIST(descripcion) FROM detalles_de_diario WHERE "
                          "idf_documento_contable = 'PDA-15'"),
            "[CF] (15) Papel,[CF] (15) Papel");
}

// Some archives contain lines without an account. The journal prints them, but no balance contains them.
TEST_F(Salvar, una_linea_sin_cuenta_recibe_la_suya) {
  en_la_otra(
      "UPDATE detalles_de_diario SET idf_cuenta_contable = NULL WHERE id_detalle_de_diario = 'PDA-15/02'");
  Ventana hoja = abierto("15");
  corregir(hoja, "120");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta la cuenta contable de una línea");
  // No cell is chosen before typing, because the refused save has put the cursor on the missing
  // account.
  hoja.teclear("101002").tecla(Key::Enter).tecla(Key::F11);
  EXPECT_EQ(documento("15"), "1 1 100.00 101001 120.00, 101002 -120.00");

  hoja.clic("cuenta", 2).teclear("401001").tecla(Key::Enter);
  EXPECT_EQ(oficina.mensaje(),
            "Para cambiar la cuenta de una línea ya salvada, elimínela e ingrésela de nuevo");
}

TEST_F(Salvar, una_linea_de_texto_se_queda) {
  // As text, 015 sorts between 01 and 02, and 03 after the last line, so there is one text line
  // amid the entries and one behind them.
  for (const char* id : {"PDA-15/015", "PDA-15/03"})
    en_la_otra(
        QString("INSERT INTO detalles_de_diario (id_detalle_de_diario, idf_documento_contable, descripcion) "
                "VALUES ('%1', 'PDA-15', 'Según acta 12')")
            .arg(id));
  Ventana hoja = abierto("15");
  hoja.clic("valor").linea("101002").debe("20");
  hoja.linea("401001").haber("20");
  hoja.tecla(Key::F11);
  // The new description goes to the lines of the entry, but a text line must keep its own.
  // documento() leaves out lines without an account, so these are queried separately below.
  hoja.escribir("descripcion", "Papel").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "");
  EXPECT_EQ(documento("15"), "1 1 100.00 101001 100.00, 401001 -100.00, 101002 20.00, 401001 -20.00");
  EXPECT_EQ(
      oficina.valor("SELECT LIST(descripcion) FROM detalles_de_diario WHERE idf_cuenta_contable IS NULL"),
      "Según acta 12,Según acta 12");
}

TEST_F(Salvar, dice_que_una_cuenta_ya_no_existe) {
  Ventana hoja = abierto("15");
  corregir(hoja, "120");
  // Put into the row directly instead of being typed, so the account is found missing only when
  // the sheet is saved.
  hoja->findChild<DataWindow*>("dw_2")->set(1, "cuenta_contable", "borrada");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(),
            "Lo que se eligió en \"cuenta contable\" ya no existe: alguien lo eliminó mientras tanto.");
  oficina.elegir("Si");
  hoja.cerrar();
}

TEST_F(Salvar, un_tipo_inactivo_no_recibe_documentos_nuevos) {
  write_entry(oficina.otra_estacion(), "FAC", "1", QDate(2024, 5, 3), {});
  en_la_otra("UPDATE documentos SET activo = 'N' WHERE id_documento = 'FAC'");
  auto hoja = oficina.abrir<w_documentos_contables>("FAC", "Mayo de 2024");
  hoja.tecla(Key::F4);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("\"Factura\" está inactivo"));
  EXPECT_EQ(hoja.filas(), 0);
  en_la_otra("UPDATE documentos SET activo = 'S' WHERE id_documento = 'FAC'");
  // The same sheet accepts a new document now, so the type's state is checked at each F4 and not
  // just when the sheet opens.
  EXPECT_EQ(hoja.tecla(Key::F4).filas(), 1);
}

TEST_F(Salvar, sin_mes_o_sin_tipo_el_editor_lo_dice_y_se_cierra) {
  // The chosen row is deleted while its list is still open.
  const auto abrir_sin = [&](const char* eleccion, const char* sql) {
    // The SQL runs while the list is on screen and before the choice, so the user picks a row that
    // has just gone or changed.
    oficina.en_el_dialogo([=, this](Ventana& dialogo) {
      en_la_otra(sql);
      dialogo.elegir(eleccion);
    });
    EXPECT_FALSE(oficina.abrir<w_documentos_contables>().abierta());
    return oficina.mensaje();
  };
  const auto abrir_sin_nada_que_elegir = [this](const char* sql) {
    en_la_otra(sql);
    EXPECT_FALSE(oficina.abrir<w_documentos_contables>().abierta());
    // Compares only the first sentence, up to the first period.
    return oficina.mensaje().texto.section(u'.', 0, 0);
  };
  // Answers the list of months, which comes first. The deletion then happens in the list of
  // document types. In the two cases after it the month itself fails, so no type is asked for.
  oficina.elegir("Junio de 2024");
  EXPECT_EQ(abrir_sin("FAC", "DELETE FROM documentos WHERE id_documento = 'FAC'"),
            "El tipo de documento ya no existe.");
  EXPECT_EQ(abrir_sin("Junio de 2024", "DELETE FROM periodos_mensuales WHERE id_periodo_mensual = '2024-06'"),
            "El mes ya no existe.");
  EXPECT_EQ(abrir_sin("Mayo de 2024", "UPDATE periodos_mensuales SET mes = NULL"),
            "Falta la fecha en que inicia \"Mayo de 2024\". Se escribe en Configuración > Períodos contables "
            "anuales y mensuales.");
  // Without a date, the next attempt would stop at the month and never get to the document types.
  en_la_otra("UPDATE periodos_mensuales SET mes = '2024-05-01'");
  oficina.elegir("Julio de 2024");
  EXPECT_EQ(abrir_sin_nada_que_elegir("UPDATE documentos SET activo = 'N'"),
            "Ningún tipo de documento está en uso");
  // No answer is prepared, since no list appears. The types are still inactive here, yet the
  // message is about months, because these are checked first.
  EXPECT_EQ(abrir_sin_nada_que_elegir("UPDATE periodos_mensuales SET periodo_abierto = 'N'"),
            "No hay meses que se puedan elegir");
}
