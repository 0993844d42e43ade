// Typing the lines of an entry.
#include "journal/lineas.h"

#include "app/conexiones.h"
#include "common/asientos.h"
#include "tests/journal/editor.h"
#include "tests/support/failing_statement.h"

namespace {

// Drives document windows as a user would, with keys, clicks and buttons, and checks the journal
// lines, the messages and the stored rows that result. nueva() gives a new document with the
// cursor in its first line, and grabado() reopens an entry that the second connection has written
// and committed. Answers to lists and questions are queued with oficina.elegir() before the key or
// button that opens them, so that order matters. Results are compared as an account and a signed
// amount, where debits are positive and credits negative.
class Lineas : public Editor {
 protected:
  // A document whose header is typed, with the cursor in its first line.
  Ventana nueva(const char* valor = "") {
    Ventana hoja = abrir("PDA");
    hoja.tecla(Key::F4);
    // The seventh text is the document's total. The tests that need the program to know a total
    // pass it through `valor`, the others leave it empty.
    hasta_las_lineas(hoja, {"03/05/2024", "", "", "1", "", "Ajuste", valor, ""});
    return hoja;
  }
  Ventana grabado() {
    // The debits of 100 and 50 balance the credit of 150, so a test that changes one amount must
    // change others before it can save. The long description is there to show later whether a
    // stray key has reached the header.
    write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3},
                {{"601002", 100}, {"601003", 50}, {"101001", -150}},
                {{"descripcion", "Renta"}, {"descripcion_larga", "Alquiler de mayo"}});
    // commit() returns true for a failure, hence the FALSE here and in the other tests. Without
    // the commit, the program's own connection wouldn't see the entry.
    EXPECT_FALSE(oficina.otra_estacion().commit());
    Ventana hoja = abrir("PDA");
    oficina.elegir("Renta");
    return hoja.pulsar("Recuperar");
  }
};

}  // namespace

TEST_F(Lineas, una_cuenta_se_teclea_o_se_busca_y_F5_completa_el_asiento) {
  Ventana hoja = nueva("500");
  hoja.teclear("999999").tecla(Key::Enter);
  // The message shows the digits in the company's account format, as far as they reach: 999999
  // becomes 9-99-999, and the shorter 999 becomes 9-99.
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("No encuentro la cuenta 9-99-999."));
  hoja.teclear("999").tecla(Key::Enter);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("No encuentro la cuenta 9-99."));
  hoja.teclear("6010021").tecla(Key::Enter);
  EXPECT_EQ(oficina.mensaje(), "El texto tiene 7 caracteres y en este campo caben 6.");
  hoja.teclear("601002").tecla(Key::Enter);  // replaces the refused text
  EXPECT_EQ(hoja.celda("compute_1"), "Alquileres");
  // From the account, one Enter goes to the description and this one goes on to the debit. The
  // Enter after 500 leaves the cursor in the account of the second line, where F2 is pressed next.
  hoja.tecla(Key::Enter).teclear("500").tecla(Key::Enter);

  oficina.elegir("Caja general");
  hoja.tecla(Key::F2);
  EXPECT_EQ(hoja.celda("compute_1", 2), "Caja general");
  // F5 writes what the entry still lacks: the first line debits 500, so the second gets a credit
  // of 500, although the cursor stands in its debit.
  hoja.tecla(Key::Enter).tecla(Key::Enter).tecla(Key::F5);
  EXPECT_EQ(lineas(hoja), QStringList({"601002 500.00", "101001 -500.00"}));
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("detalles_de_diario"), 2);
}

// The program has booked a purchase, and the empty line already waits below the expense line.
TEST_F(Lineas, la_que_espera_toma_la_descripcion_que_se_escribe_en_la_anterior) {
  Ventana hoja = abrir("COM").tecla(Key::F4);
  responder(Key::Enter);  // puts the total into the column for goods
  hasta_las_lineas(hoja, {"", "CF", "A", "15", "", "Papel", "1120", ""});
  // The cases run in this order in one window, and each begins with the texts that the one before
  // has left. A header text reaches both lines until the expense line gets its own. The waiting
  // line then follows the expense line (Renta), until it has a text too (Luz). After that, Agua
  // changes row 3 alone.
  const struct {
    int fila;  // 0 for the header
    const char *descripcion, *del_gasto, *de_la_que_espera;
  } casos[] = {{0, "Tinta", "[CF] (A15) Tinta", "[CF] (A15) Tinta"},
               {3, "Renta", "Renta", "Renta"},
               {0, "Papel", "Renta", "Renta"},
               {4, "Luz", "Renta", "Luz"},
               {3, "Agua", "Agua", "Luz"}};
  for (const auto& caso : casos) {
    SCOPED_TRACE(caso.descripcion);
    if (caso.fila == 0)
      hoja.escribir("descripcion", caso.descripcion).tecla(Key::Enter);
    else
      hoja.clic("cuenta", caso.fila).tecla(Key::Enter).teclear(caso.descripcion).tecla(Key::Enter);
    // The booked purchase fills rows 1 to 3, with the expense last, and row 4 is the empty one
    // that waits.
    const auto* lineas = hoja->findChild<DataWindow*>("dw_2");
    EXPECT_EQ(lineas->get(3, "descripcion"), caso.del_gasto);
    EXPECT_EQ(lineas->get(4, "descripcion"), caso.de_la_que_espera);
  }
}

TEST_F(Lineas, la_cuenta_que_se_elige_con_F2_es_esa_aunque_otra_tenga_su_codigo) {
  // Now two accounts have the code 601002, but they keep different ids. A line that looked its
  // account up again by the code couldn't tell them apart.
  oficina.otra_estacion().execute("UPDATE cuentas_contables SET cuenta = '601002' WHERE cuenta = '601003'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  // The name is read by id, because it is the one thing on the screen that tells the two accounts
  // apart.
  const Text segunda =
      oficina.valor("SELECT nombre FROM cuentas_contables WHERE id_cuenta_contable = '601003'");
  Ventana hoja = nueva("500");
  oficina.elegir(segunda.text());
  hoja.tecla(Key::F2);
  EXPECT_EQ(hoja.celda("compute_1"), segunda.text());
  hoja.tecla(Key::Enter).tecla(Key::Enter).teclear("500").tecla(Key::Enter);
  oficina.elegir("Caja general");
  hoja.tecla(Key::F2).tecla(Key::Enter).tecla(Key::Enter).tecla(Key::F5).tecla(Key::F11);
  // The stored id proves which account was booked. The code would be 601002 for both.
  EXPECT_EQ(oficina.filas("detalles_de_diario WHERE idf_cuenta_contable = '601003'"), 1);
}

TEST_F(Lineas, las_cuentas_siguen_al_formato_que_la_empresa_recibe_con_otro_catalogo) {
  Ventana hoja = nueva();
  hoja.teclear("601002").tecla(Key::Enter);
  hoja.tecla(Key::Enter).teclear("60").tecla(Key::Enter);  // adds a line before the account format changes
  // The new format has eight digits instead of six, and the next statement lengthens the codes to
  // match: 101001 becomes 10100100, which is shown as 10-10-0100.
  oficina.otra_estacion().execute("UPDATE empresas SET mascara_de_cuenta = '##-##-####'");
  oficina.otra_estacion().execute("UPDATE cuentas_contables SET cuenta = cuenta || '00'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  // The window stays open while the company is chosen again. After this its account field must
  // accept eight characters, in a line that was added under the old format.
  oficina.elegir_empresa("0000000001");
  hoja.teclear("10100100").tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("cuenta", 2), "10-10-0100");
  EXPECT_EQ(hoja.celda("compute_1", 2), "Caja general");
}

// Users type without looking: wherever the cursor was before, the next text is an account.
TEST_F(Lineas, el_que_viene_del_encabezado_o_de_un_rechazo_teclea_una_cuenta) {
  Ventana hoja = nueva();
  // Leaves the cursor in the account of the next line, so calls can follow one another without a
  // click.
  const auto linea = [&](const char* cuenta, const char* debe) {
    hoja.teclear(cuenta).tecla(Key::Enter).tecla(Key::Enter).teclear(debe).tecla(Key::Enter);
  };
  linea("601002", "60");
  hoja.tecla(Key::F11);
  EXPECT_TRUE(
      oficina.mensaje().texto.startsWith("El asiento contable no cuadra. No se han salvado los cambios."));
  // The second refusal starts from the header. The next call types an account without clicking
  // anywhere, so the refused save itself must have put the cursor into the lines.
  hoja.clic("valor").tecla(Key::F11);
  EXPECT_TRUE(
      oficina.mensaje().texto.startsWith("El asiento contable no cuadra. No se han salvado los cambios."));
  linea("601003", "40");
  // The third Enter passes the empty debit, so 100 is a credit. It balances 60 + 40, and F11 must
  // accept it while it is still being typed.
  hoja.teclear("101001").tecla(Key::Enter).tecla(Key::Enter).tecla(Key::Enter).teclear("100").tecla(Key::F11);
  EXPECT_EQ(lineas(hoja), QStringList({"601002 60.00", "601003 40.00", "101001 -100.00"}));
  EXPECT_EQ(oficina.filas("detalles_de_diario"), 3);

  hoja.tecla(Key::F4);
  hasta_las_lineas(hoja, {"", "", "", "2", "", "Otro", "", ""});
  linea("601002", "60");
  EXPECT_EQ(lineas(hoja).value(0), "601002 60.00");
}

// The stored lines have keys from the future, because another computer's clock was ahead, and the last one
// has no amount. Lines are sorted by key, but a new line must still come last.
TEST_F(Lineas, un_asiento_guardado_se_continua) {
  write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3},
              {{"601002", 100}, {"101001", -100}, {"101002", 0}}, {{"descripcion", "Renta"}});
  // Only the last character of the old key is kept. It keeps the keys distinct and the lines in
  // their order.
  oficina.otra_estacion().execute(
      "UPDATE detalles_de_diario SET id_detalle_de_diario = 'EFFFFFFFFFFF700' || RIGHT(id_detalle_de_diario, "
      "1)");
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA");
  oficina.elegir("Renta");
  hoja.pulsar("Recuperar").clic("debe", 1).teclear("150").tecla(Key::Tab).clic("valor");
  hoja.linea("601003").haber("50");
  hoja.tecla(Key::F11);
  oficina.elegir("Renta");
  hoja.pulsar("Recuperar");
  // 150 - 100 - 50 is 0, so the save succeeds, and the line of 101002 without an amount is gone.
  // The new line is still last after reading the entry again, so it was given a key behind those
  // from the future.
  EXPECT_EQ(lineas(hoja), QStringList({"601002 150.00", "101001 -100.00", "601003 -50.00"}));
}

// After a debit, Enter and Tab skip the credit, which stays empty.
TEST_F(Lineas, de_una_cantidad_corregida_se_pasa_a_la_cuenta_que_sigue) {
  for (const auto tecla : {Key::Enter, Key::Tab}) {
    Ventana hoja = nueva();
    for (const char* cuenta : {"601002", "601003"})
      hoja.teclear(cuenta).tecla(tecla).tecla(tecla).teclear("50").tecla(tecla);
    hoja.clic("debe", 1).teclear("60").tecla(tecla).teclear("601001").tecla(tecla).tecla(tecla);
    hoja.teclear("40").tecla(tecla).teclear("101001").tecla(tecla).tecla(tecla).tecla(tecla);
    hoja.teclear("100").tecla(Key::F11);
    EXPECT_EQ(lineas(hoja), QStringList({"601002 60.00", "601001 40.00", "101001 -100.00"}));
  }
}

TEST_F(Lineas, quien_corrige_un_documento_grabado_no_sale_de_ellas) {
  for (const auto tecla : {Key::Enter, Key::Tab}) {
    Ventana hoja = grabado();
    hoja.clic("debe", 1).teclear("110").tecla(tecla);
    // Typing the account that a stored line already has is accepted and just moves on. Two keys
    // are enough to reach the credit of 101001, because a line with a credit skips its debit.
    for (const auto& [cuenta, cantidad] : {std::pair("601003", "70"), {"101001", "180"}})
      hoja.teclear(cuenta).tecla(tecla).tecla(tecla).teclear(cantidad).tecla(tecla);
    // In the empty account of the waiting line these keys must not move the cursor out of the
    // lines, or 101002 would land in the header.
    for (int veces = 0; veces < 4; ++veces) hoja.tecla(tecla);
    hoja.teclear("101002").tecla(tecla).tecla(tecla).teclear("0").tecla(tecla);
    EXPECT_EQ(lineas(hoja).mid(0, 4),
              QStringList({"601002 110.00", "601003 70.00", "101001 -180.00", "101002 0.00"}));
    EXPECT_EQ(hoja.celda("fecha") + hoja.celda("comentario"), "03/05/2024Alquiler de mayo");
    EXPECT_EQ(hoja.celda("descripcion", 2), "");
    // Both passes look for an entry called Renta, so the first one must be gone before the second
    // is written.
    oficina.otra_estacion().execute("DELETE FROM documentos_contables");
    EXPECT_FALSE(oficina.otra_estacion().commit());
  }
}

TEST_F(Lineas, la_cuenta_de_una_grabada_no_cambia_ni_cae_en_una_cantidad) {
  Ventana hoja = grabado();
  for (const char* donde : {"cuenta", "compute_1"}) {
    hoja.clic("haber", 3).clic(donde, 2).teclear("601001").tecla(Key::Enter);
    EXPECT_EQ(oficina.mensaje(),
              "Para cambiar la cuenta de una línea ya salvada, elimínela e ingrésela de nuevo");
    EXPECT_EQ(lineas(hoja), QStringList({"601002 100.00", "601003 50.00", "101001 -150.00"})) << donde;
  }
  hoja.clic("cuenta", 2).tecla(Key::F2);  // opens no list of accounts: the line is stored
  EXPECT_EQ(oficina.mensaje(),
            "Para cambiar la cuenta de una línea ya salvada, elimínela e ingrésela de nuevo");
}

TEST_F(Lineas, la_que_se_borra_se_ingresa_de_nuevo_en_la_que_espera) {
  Ventana hoja = grabado();
  // Enter behind the last credit adds an empty line that waits. The click then goes back to the
  // stored line that is to be deleted.
  hoja.clic("haber", 3).tecla(Key::Enter).clic("debe", 2);
  oficina.elegir("Si");
  hoja.pulsar("Eliminar detalle contable").teclear("601001").tecla(Key::Enter).tecla(Key::Enter);
  hoja.teclear("50").tecla(Key::F11);
  EXPECT_EQ(lineas(hoja), QStringList({"601002 100.00", "101001 -150.00", "601001 50.00"}));
}

TEST_F(Lineas, de_la_que_se_agrega_y_se_borra_no_queda_ningun_cambio) {
  Ventana hoja = grabado();
  hoja.clic("haber", 3).tecla(Key::Enter).teclear("601001").tecla(Key::Enter).tecla(Key::Enter);
  hoja.teclear("5").tecla(Key::Enter).clic("cuenta", 4).tecla(Key::Enter).teclear("Luz").tecla(Key::Enter);
  oficina.elegir("Si");
  // No answer is queued for the closing, because the added line was never stored and its deletion
  // must leave the document unchanged.
  hoja.pulsar("Eliminar detalle contable").cerrar();
  EXPECT_FALSE(hoja.abierta()) << "nothing was typed that could be lost";
}

TEST_F(Lineas, una_cuenta_que_no_se_puede_leer_no_es_una_que_falta) {
  Ventana hoja = nueva().teclear("601002");
  {
    // Makes the first statement on the program's connection fail. The block ends the failure
    // before the second Enter, which finds the account with the text that is still in the field.
    const FailingStatement falla(conexionbd.of_bd(), 1);
    hoja.tecla(Key::Enter);
  }
  EXPECT_EQ(oficina.mensaje(), "El disco está lleno.");
  EXPECT_EQ(hoja.tecla(Key::Enter).celda("compute_1"), "Alquileres");
}

TEST_F(Lineas, una_cantidad_que_no_cabe_se_dice) {
  Ventana hoja = nueva();
  hoja.teclear("601002")
      .tecla(Key::Enter)
      .tecla(Key::Enter)
      .teclear("99999999999999999999")
      .tecla(Key::Enter);
  EXPECT_EQ(oficina.mensaje(), "La cantidad es demasiado grande para este campo.");
  hoja.teclear("5").tecla(Key::Enter);
  EXPECT_EQ(lineas(hoja).value(0), "601002 5.00");
}

TEST_F(Lineas, sin_cuenta_no_se_guardan_y_el_cursor_muestra_cual_es) {
  Ventana hoja = nueva();
  hoja.tecla(Key::Enter).tecla(Key::Enter).teclear("100").tecla(Key::Enter);
  hoja.teclear("101001")
      .tecla(Key::Enter)
      .tecla(Key::Enter)
      .tecla(Key::Enter)
      .teclear("40")
      .tecla(Key::Enter);
  // The cursor is moved to the header so that the refused save has to bring it back. 601002 is
  // then typed without a click and must land in the first line, the one without an account.
  hoja.clic("fecha").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta la cuenta contable de una línea");
  hoja.teclear("601002").tecla(Key::Tab);
  EXPECT_EQ(lineas(hoja).mid(0, 2), QStringList({"601002 100.00", "101001 -40.00"}));
}

TEST_F(Lineas, las_de_un_documento_revertido_no_cambian) {
  write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 5, 3}, {{"601002", 100}, {"101001", -100}},
              {{"descripcion", "Revertida"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  DataStore reversion("dw_documentos_contables");
  ASSERT_EQ(revertir_documento(reversion, "PDA-7", "2024-06", QDate(2024, 6, 1)), 1);

  // The window has an unfinished line under the cursor when the reversed document replaces it, so
  // that typing into the retrieved lines isn't helped by a fresh window.
  Ventana hoja = nueva();  // the cursor is in the first journal line
  oficina.elegir("Revertida");
  hoja.pulsar("Recuperar").clic("debe", 1).teclear("5").tecla(Key::Tab);
  EXPECT_EQ(oficina.mensaje(), "Este documento ya no se puede cambiar. F4 comienza uno nuevo.");
  EXPECT_EQ(lineas(hoja), QStringList({"601002 100.00", "101001 -100.00"}));
  hoja.pulsar("Eliminar detalle contable");
  EXPECT_EQ(oficina.mensaje(), "Este documento ya no se puede cambiar. F4 comienza uno nuevo.");
  hoja.pulsar("Eliminar el documento");
  EXPECT_EQ(oficina.mensaje(),
            "No puedo borrar documentos que tengan documento de reversión. Elimine antes la reversión.");
}

TEST_F(Lineas, una_cuenta_se_llama_como_en_el_catalogo_tambien_si_cambia_mientras_tanto) {
  Ventana hoja = abrir("PDA").tecla(Key::F4).escribir("descripcion", "Ajuste");
  hoja.linea("101001").debe("5");
  hoja.linea("401001").haber("5");
  hoja.tecla(Key::F11);
  EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE cuentas_contables SET nombre = 'Caja chica' WHERE cuenta = '101001'"));
  // Tells the open window that the catalogues have changed. It must read the names again without
  // marking the document as changed, because the closing below has no answer queued.
  trigger(*hoja.operator->(), "ue_catalogos_cambiados");
  const auto* lineas = hoja->findChild<DataWindow*>("dw_2");
  EXPECT_EQ(lineas->get(1, "nombre_de_cuenta"), "Caja chica");
  EXPECT_EQ(hoja.celda("cuenta", 3), "") << "it waits for one";
  hoja.cerrar();
  EXPECT_FALSE(hoja.abierta()) << "nothing was typed that could be lost";
}
