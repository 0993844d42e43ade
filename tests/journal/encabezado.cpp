// The header of a document: what it accepts, proposes and refuses.
#include <thread>

#include "app/conexiones.h"
#include "catalogs/parties/w_clientes_y_proveedores.h"
#include "tests/journal/editor.h"
#include "tests/support/failing_statement.h"

namespace {

// Drives the journal editor through simulated keys and checks the header's numbering, duplicate
// questions, dates, NIT lookup and field protection. A test stores documents over a second
// connection, which acts as another workstation, and then works in a sheet opened on the editor's
// own connection. Changes made over the second connection must be committed before the sheet is
// expected to see them. Answers to questions are queued before the key that raises them, while
// messages and question texts are read back afterwards. Unless a test passes another month, sheets
// open in May 2024, and the stored documents are dated in April.
class Encabezado : public Editor {
 protected:
  // Writes a balanced document of 100 on each side and commits it. The commit also makes permanent
  // any insert or UPDATE still pending on `otra`, and several tests rely on that. It must return
  // false, which means no error.
  void registrar(const char* tipo, const char* numero, const std::vector<Field>& campos = {}) {
    write_entry(otra, tipo, numero, QDate(2024, 4, 2), {{"101001", 100}, {"401001", -100}}, campos);
    EXPECT_FALSE(otra.commit());
  }
  // Can be bound here because `oficina` belongs to the base class, which is constructed before the
  // members of this class.
  Connection& otra = oficina.otra_estacion();
};

}  // namespace

TEST_F(Encabezado, el_asterisco_da_el_numero_que_sigue) {
  registrar("FAC", "41");
  Ventana hoja = abrir("FAC").tecla(Key::F4);
  // Reads the cell back right after the key, so it returns what * has proposed, before anything is
  // saved.
  const auto siguiente = [&] { return hoja.clic("numero").tecla(Key::Multiply).celda("numero"); };
  EXPECT_EQ(siguiente(), "42");
  oficina.elegir("Si");  // agrees to save without journal lines
  hoja.tecla(Key::F11);
  // On a stored document * must be refused with a message and leave the 42 in place.
  hoja.tecla(Key::Multiply);
  EXPECT_EQ(oficina.mensaje().titulo, "Lo que tecleó no se ingresó") << "it is stored";
  EXPECT_EQ(hoja.celda("numero"), "42");

  // Stored behind the sheet's back. After saving 42, the sheet counts on from its own number and
  // gives 43, not 901.
  registrar("FAC", "900");
  hoja.tecla(Key::F4);
  EXPECT_EQ(siguiente(), "43") << "the books are asked only once";
  oficina.elegir("Si");
  // A typed number becomes the new starting point. It is read as a number, so 000123 is followed
  // by 124, without the leading zeros.
  hoja.escribir("numero", "000123").tecla(Key::Enter).tecla(Key::F11).tecla(Key::F4);
  EXPECT_EQ(siguiente(), "124");
  EXPECT_EQ(hoja.escribir("numero", "*").celda("numero"), "124") << "with the main keyboard's key";

  // No PDA has been stored, so there is no number to follow, and the message asks the user to type
  // the first one.
  Ventana otra_hoja = abrir("PDA").tecla(Key::F4);
  otra_hoja.clic("numero").tecla(Key::Multiply);
  EXPECT_EQ(oficina.mensaje(),
            "Este tipo de documento todavía no tiene ningún número de solo dígitos. Escriba uno: desde el "
            "documento "
            "siguiente, * pone el que sigue.");
}

// A number from * is only a proposal until it is saved. If another document takes it meanwhile,
// the save moves on to the next free one and says so, whereas a number typed by hand raises a
// question.
TEST_F(Encabezado, el_numero_de_un_documento_eliminado_o_tomado_por_otro_se_da_de_nuevo) {
  registrar("VEN", "41");
  Ventana hoja = abrir("VEN").tecla(Key::F4).escribir("nit", "CF");
  const auto siguiente = [&] { return hoja.clic("numero").tecla(Key::Multiply).celda("numero"); };
  EXPECT_EQ(siguiente(), "42");
  // Takes the 42 that the sheet is already showing, so the save below has to find the conflict.
  registrar("VEN", "42");
  oficina.elegir("Si");  // agrees to save without journal lines
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Mientras tanto, otro documento tomó el número 42. Este lleva el 43.");
  EXPECT_EQ(oficina.filas("documentos_contables WHERE numero = '43'"), 1);

  // Confirms the deletion. Number 43 is then free again, and * must give it rather than 44.
  oficina.elegir("Si");
  hoja.pulsar("Eliminar el documento").tecla(Key::F4);
  EXPECT_EQ(siguiente(), "43");

  // Two questions are expected: the duplicate at Enter, and the missing lines at F11. The accepted
  // duplicate must not be asked about again at F11. The three rows are 41, the other workstation's
  // 42 and this second 42.
  responder(Key::Subtract);  // chooses "Ingresarlo"
  oficina.elegir("Si");
  hoja.escribir("nit", "CF").escribir("numero", "42").tecla(Key::Enter).tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables"), 3) << "nobody is asked twice";
}

// Fails the save at its first database statement, then at its second, and so on, until one save
// runs through. Whichever step failed, the sheet must still know that its number came from *, so
// that it renumbers without a question.
TEST_F(Encabezado, por_un_numero_del_asterisco_tampoco_se_pregunta_tras_un_salvado_que_fallo) {
  registrar("PDA", "41");
  Ventana hoja = abrir("PDA").tecla(Key::F4).escribir("nit", "CF").clic("numero").tecla(Key::Multiply);
  hoja.linea("101001").debe("50");
  hoja.linea("401001").haber("50");
  // Has the same number and NIT as the sheet, so it is a true conflict for the save.
  registrar("PDA", "42", {{"idf_nit", "CF"}});
  int avisos = 0;
  // `paso` picks the statement that fails. Once it exceeds the number of statements in a save,
  // nothing fails, `fallo` becomes 0 and the loop ends with the document stored.
  for (int paso = 1, fallo = 1; fallo; ++paso) {
    const FailingStatement falla(conexionbd.of_bd(), paso);
    hoja.tecla(Key::F11);
    fallo = falla.has_failed();
    // Empties the message queue after each attempt, since an empty title means that no message is
    // left. The "-" only lets the loop start. Notices titled "Número" are counted over all
    // attempts, and there must be exactly one.
    for (QString dicho = "-"; dicho != "";) avisos += (dicho = oficina.mensaje().titulo) == "Número";
  }
  EXPECT_EQ(hoja.celda("numero") + " " + hoja.celda("secuencia"), "43 1");
  EXPECT_EQ(avisos, 1);
}

// Users correct a document by deleting it and entering it again, also at another workstation.
TEST_F(Encabezado, el_asterisco_da_de_nuevo_el_numero_de_un_documento_eliminado) {
  // A high number that is already in the books. The user types 41, and * must follow that instead
  // of going on to 2501.
  registrar("PDA", "2500");
  Ventana hoja = abrir("PDA").tecla(Key::F4).escribir("numero", "41");
  // Each call first saves the number that the sheet shows and then asks for the next one in a new
  // document. The first call stores 41 and returns 42, and the second stores 42 and returns 43.
  const auto siguiente_a_lo_salvado = [&] {
    oficina.elegir("Si");  // agrees to save without journal lines
    return hoja.tecla(Key::F11).tecla(Key::F4).clic("numero").tecla(Key::Multiply).celda("numero");
  };
  EXPECT_EQ(siguiente_a_lo_salvado(), "42");
  EXPECT_EQ(siguiente_a_lo_salvado(), "43");
  EXPECT_EQ(otra.execute("DELETE FROM documentos_contables WHERE numero = '42'"), 1);
  EXPECT_FALSE(otra.commit());
  // The 43 on the sheet isn't saved yet, so pressing * again works the number out anew and finds
  // the gap that the deletion left at 42.
  EXPECT_EQ(hoja.tecla(Key::Multiply).celda("numero"), "42");
  // Replaces the unsaved 42 with a number that can't be counted on from. After A-1 is stored, *
  // goes back to the digits-only numbers and still finds 42 free.
  hoja.escribir("numero", "A-1").tecla(Key::Enter);
  EXPECT_EQ(siguiente_a_lo_salvado(), "42") << "nothing follows a number with letters";
}

// Sales are numbered by the firm, so their number counts whoever the customer is. A purchase
// carries its supplier's number, so it can clash only with another purchase from the same NIT.
TEST_F(Encabezado, por_un_numero_del_asterisco_solo_se_pregunta_donde_se_numera_con_el) {
  registrar("VEN", "41");
  registrar("COM", "6", {{"idf_nit", "CF"}});
  Ventana venta = abrir("VEN").tecla(Key::F4).escribir("nit", "CF").clic("numero").tecla(Key::Multiply);
  Ventana compra = abrir("COM").tecla(Key::F4).clic("numero").tecla(Key::Multiply);
  // Both numbers that the sheets now show, 42 and 7, are stored as purchases from CF. The sale
  // must keep its 42 without a notice.
  for (const char* numero : {"7", "42"}) registrar("COM", numero, {{"idf_nit", "CF"}});
  oficina.elegir("Si");  // agrees to save without journal lines
  EXPECT_EQ(venta.tecla(Key::F11).celda("secuencia"), "1") << "a supplier's invoice has its number";

  // The earlier 7 came from *, but that document was cleared. Here 7 is typed for another
  // supplier, so it must stay as typed and raise no question.
  compra.pulsar("Limpiar").tecla(Key::F4).escribir("nit", "576937-K").escribir("numero", "7");
  EXPECT_EQ(compra.tecla(Key::Enter).celda("numero"), "7") << "* gave it to another document";
}

TEST_F(Encabezado, el_asterisco_sigue_en_cada_tipo_y_serie_a_lo_suyo) {
  registrar("VEN", "1500", {{"serie", "A"}});
  registrar("VEN", "20", {{"serie", "B"}});
  registrar("PDA", "2500");
  Ventana hoja = abrir("PDA").tecla(Key::F4).escribir("numero", "41");
  // Each round saves the document of the round before and then numbers a new one. B follows 20
  // with 21, A follows 1500 with 1501, and PDA follows the typed 41 with 42. Series b continues
  // B's saved 21 with 22, so case doesn't matter. C has no numbers, so the field stays empty.
  for (const auto& [tipo, serie, numero] : {std::tuple("VEN", "B", "21"),
                                            {"VEN", "A", "1501"},
                                            {"PDA", "", "42"},
                                            {"VEN", "b", "22"},
                                            {"VEN", "C", ""}}) {
    // The order matters: "Si" answers the question that F11 raises, and the type is chosen in the
    // dialog that F9 opens.
    oficina.elegir("Si").elegir(tipo);  // agrees to save without journal lines
    hoja.tecla(Key::F11).tecla(Key::F9).tecla(Key::F4).escribir("nit", "CF").escribir("serie", serie);
    EXPECT_EQ(hoja.clic("numero").tecla(Key::Multiply).celda("numero"), numero);
  }
  EXPECT_EQ(
      oficina.mensaje(),
      "Este tipo de documento todavía no tiene ningún número de solo dígitos en la serie C. Escriba uno: "
      "desde el documento siguiente, * pone el que sigue.");
}

// While the types FAC and VEN are both for sales invoices, the key * skips the numbers of the other type.
// Once VEN is for credit notes, it may have the number of an invoice.
TEST_F(Encabezado, el_asterisco_no_da_un_numero_por_el_que_se_pregunte) {
  registrar("VEN", "41");
  // The 50 shows that * looks for the first free number after 41 and not for the highest one. With
  // shared numbers it skips 42 and 43 and gives 44.
  for (const char* factura : {"42", "43", "50"}) registrar("FAC", factura);
  otra.execute("UPDATE documentos SET forma_que_afecta_iva = '1' WHERE id_documento = 'FAC'");
  for (const auto& [forma, numero] : {std::pair("1", "44"), {"2", "42"}}) {
    otra.execute("UPDATE documentos SET forma_que_afecta_iva = :forma WHERE id_documento = 'VEN'", forma);
    EXPECT_FALSE(otra.commit());
    // The second press must repeat the number, because nothing was stored in between.
    Ventana hoja = abrir("VEN").tecla(Key::F4).clic("numero").tecla(Key::Multiply).tecla(Key::Multiply);
    EXPECT_EQ(hoja.celda("numero"), numero);
    oficina.elegir("Si");  // agrees to save without journal lines
    hoja.escribir("nit", "CF").tecla(Key::F11);
    const QString secuencia = hoja.celda("secuencia");
    EXPECT_NE(secuencia, "");
    // Removes the document just saved, so that its number is free for the second half of the
    // round.
    otra.execute("DELETE FROM documentos_contables WHERE secuencia_mes_fiscal = :secuencia", secuencia);
    EXPECT_FALSE(otra.commit());

    // The number is read from the cell because it differs by round. Another document then takes
    // it, and the save must move to the next one: from 44 to 45 while the types share numbers,
    // from 42 to 43 when they don't, although an invoice 43 exists.
    hoja.tecla(Key::F4).escribir("nit", "CF").clic("numero").tecla(Key::Multiply);
    const int tomado = hoja.celda("numero").toInt();
    registrar("VEN", qPrintable(hoja.celda("numero")));
    oficina.elegir("Si");
    EXPECT_EQ(hoja.tecla(Key::F11).celda("numero").toInt(), tomado + 1);
    EXPECT_EQ(oficina.mensaje().titulo, "Número");
    hoja.cerrar();
    // Leaves only the VEN document 41, so that the next round starts from the same books.
    otra.execute("DELETE FROM documentos_contables WHERE idf_documento = 'VEN' AND numero <> '41'");
    EXPECT_FALSE(otra.commit());
  }
}

// While the user saves a document of the type FAC or VEN, another workstation stores one of the type FAC with
// the same number, in another month. The two types share their numbers, because both are for invoices or, in
// the last two cases, for cheques from one chequebook.
TEST_F(Encabezado, dos_estaciones_que_salvan_a_la_vez_no_ponen_el_mismo_numero) {
  // The cheque cases below refer to this account. It is committed together with the first UPDATE
  // of the types.
  insert(otra, "cuentasbancarias", {{"id_cuentabancaria", "BI"}, {"idf_empresa", "0000000001"}});
  const QString facturas = "forma_que_afecta_iva = '1'";
  const QString cheques =
      "forma_que_afecta_iva = '0', idf_cuentabancaria = 'BI', signo_contable = -1, usa_librado = '1'";
  // Both types are configured alike in each case. The sheet is opened once as FAC and once as VEN,
  // so the conflict is tested within one type and across the two.
  for (const auto& [tipo, son] :
       {std::pair("FAC", facturas), {"VEN", facturas}, {"FAC", cheques}, {"VEN", cheques}}) {
    SCOPED_TRACE(tipo + son.toStdString());
    EXPECT_FALSE(
        otra.execute_and_commit("UPDATE documentos SET " + son + " WHERE id_documento IN ('FAC', 'VEN')"));
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "CF").escribir("numero", "7");
    // Locks the FAC row until `otra` commits. The editor's save has to wait for this lock, also
    // when its own type is VEN; otherwise it could store its 7 before the other one becomes
    // visible.
    ASSERT_EQ(otra.select("SELECT 1 FROM documentos WHERE id_documento = 'FAC' WITH LOCK").value_or(0), 1);
    // The pause lets the main thread get into its save first. `registrar` then stores the rival 7,
    // and its commit releases the lock.
    std::thread despues([&] {
      std::this_thread::sleep_for(std::chrono::milliseconds(200));
      registrar("FAC", "7");
    });
    oficina.elegir("Si");   // agrees to save without journal lines
    responder(Key::Enter);  // chooses "Cancelar"
    hoja.tecla(Key::F11);
    // From here on the main thread uses `otra` again, so the other thread must have finished with
    // it.
    despues.join();
    EXPECT_EQ(oficina.filas("documentos_contables"), 1);
    // The sequence is empty, so the two cells together read just "7": the refused save stored
    // nothing and didn't change the number.
    EXPECT_EQ(hoja.celda("numero") + hoja.celda("secuencia"), "7") << "as it was typed, to be corrected";
    oficina.elegir("Si");
    hoja.escribir("numero", "8").tecla(Key::F11);
    EXPECT_NE(hoja.celda("secuencia"), "");

    // The key * continues from what the other workstation has just stored.
    registrar(tipo, "9");
    // The sheet itself saved 8 and the other workstation 9, so the next free number is 10.
    hoja.tecla(Key::F4).clic("numero").tecla(Key::Multiply);
    EXPECT_EQ(hoja.celda("numero"), "10");
    EXPECT_FALSE(otra.execute_and_commit("DELETE FROM documentos_contables"));
  }
}

// The key * continues the numbers of each document type separately.
TEST_F(Encabezado, por_un_cheque_de_otro_tipo_se_pregunta_dos_veces_aunque_lo_diera_el_asterisco) {
  insert(otra, "cuentasbancarias", {{"id_cuentabancaria", "BI"}, {"idf_empresa", "0000000001"}});
  // This and the account above are committed by the first `registrar` below, before the sheet
  // opens.
  otra.execute(
      "UPDATE documentos SET forma_que_afecta_iva = '0', idf_cuentabancaria = 'BI', signo_contable = -1, "
      "usa_librado = '1' WHERE id_documento IN ('FAC', 'VEN')");
  registrar("VEN", "41");
  // These cheques come from the same chequebook but have another type. So * still gives VEN the 42
  // after its own 41, and the clash shows up at the save.
  for (const char* numero : {"42", "43", "44"}) registrar("FAC", numero);
  Ventana hoja = abrir("VEN").tecla(Key::F4).escribir("nit", "CF").clic("numero").tecla(Key::Multiply);
  // After "Cancelar" the cell shows 42 and no sequence, so nothing was stored. The same save is
  // then repeated and accepted, which gives sequence 1.
  for (const int tecla : {Key::Enter, Key::Subtract}) {  // chooses "Cancelar", then "Ingresarlo"
    oficina.elegir("Si");                                // agrees to save without journal lines
    responder(tecla);
    hoja.tecla(Key::F11);
    EXPECT_EQ(hoja.celda("numero") + " " + hoja.celda("secuencia"), tecla == Key::Enter ? "42 " : "42 1");
  }
  for (const char* numero : {"43 2", "44 3"}) {
    hoja.tecla(Key::F4).escribir("nit", "CF").clic("numero").tecla(Key::Multiply);
    oficina.elegir("Si");
    // Only 43 gets an answer queued. After 42 and 43 were accepted, number 44 must be stored
    // without a question, although a FAC has it too.
    if (QString(numero) == "43 2") responder(Key::Subtract);
    hoja.tecla(Key::F11);
    EXPECT_EQ(hoja.celda("numero") + " " + hoja.celda("secuencia"), numero) << "they are numbered apart";
  }
}

// Two parties may have documents with the same number. But if the key * gives both the number 42, the one
// saved last gets 43.
TEST_F(Encabezado, el_asterisco_sigue_a_lo_que_se_guardo_en_cualquier_hoja) {
  registrar("PDA", "41");
  const auto numero = [](Ventana& hoja) { return hoja.clic("numero").tecla(Key::Multiply).celda("numero"); };
  const auto salvar = [this](Ventana& hoja) {
    oficina.elegir("Si");  // agrees to save without journal lines
    hoja.tecla(Key::F11);
  };
  Ventana una = abrir("PDA").tecla(Key::F4).escribir("nit", "CF");
  // Hides the fixture's connection of the same name: in this test `otra` is a second sheet.
  Ventana otra = abrir("PDA").tecla(Key::F4).escribir("nit", "576937-K");
  // Typed but not saved, so it doesn't count: the next * replaces it with 42.
  una.escribir("numero", "2500").tecla(Key::Enter);
  EXPECT_EQ(numero(una), "42") << "it was mistyped";
  // Neither sheet has saved, so both are offered 42. The clash is settled at the second save.
  EXPECT_EQ(numero(otra), "42");
  salvar(una);
  salvar(otra);
  EXPECT_EQ(oficina.mensaje(), "Mientras tanto, otro documento tomó el número 42. Este lleva el 43.");
  // The first sheet saved 42 and the second 43. The first must take the other's number into
  // account and give 44.
  EXPECT_EQ(numero(una.tecla(Key::F4)), "44");
  EXPECT_EQ(oficina.filas("documentos_contables"), 3);
}

// Line descriptions composed from the header are rewritten whenever the header changes. A text
// that the user gave a line is left alone.
TEST_F(Encabezado, sus_lineas_siguen_sus_textos) {
  registrar("COM", "15", {{"serie", "A"}});
  Ventana hoja = abrir("COM").tecla(Key::F4);
  responder(Key::Enter);
  // The fields in order of the cursor: date, NIT, series, number, reference, description and
  // total. An empty text passes on without typing, so the date keeps its proposal.
  teclear(hoja, {"", "CF", "A", "15", "", "Renta", "1120"});
  auto* lineas = hoja->findChild<DataWindow*>("dw_2");
  lineas->set(2, "descripcion", "Crédito fiscal");  // typed for this line, so it stays
  lineas->set(3, "descripcion", "Renta");           // the header's description, so it changes with the header
  const auto textos = [&] {
    QStringList textos;
    for (int fila = 1; fila <= 3; ++fila) textos << lineas->get(fila, "descripcion").text();
    return textos.join(" | ");
  };
  hoja.escribir("descripcion", "Alquiler").tecla(Key::Enter);
  EXPECT_EQ(textos(), "[CF] (A15) Alquiler | Crédito fiscal | Alquiler");
  oficina.elegir("Distribuidora La Ceiba, S. A.");
  hoja.clic("nit").tecla(Key::F2);
  hoja.clic("numero").tecla(Key::Multiply);
  EXPECT_EQ(textos(), "[576937-K] (A16) Alquiler | Crédito fiscal | Alquiler");
}

TEST_F(Encabezado, un_documento_ya_ingresado_se_advierte) {
  registrar("VEN", "7", {{"serie", "A"}});
  registrar("COM", "7", {{"idf_nit", "CF"}});  // this document has no series
  // A sale clashes by series and number, whatever its NIT. A purchase must match in NIT as well,
  // and an empty series differs from series A. Blanks around the typed values are ignored, so " A"
  // and " 7" still find A 7.
  const struct {
    const char *tipo, *nit, *serie, *numero;
    bool existe;
  } casos[] = {{"VEN", "576937-K", "A", "7", true}, {"VEN", "CF", "B", "7", false},
               {"VEN", "CF", "A", "8", false},      {"VEN", " CF", " A", " 7", true},
               {"COM", "CF", "", "7", true},        {"COM", "576937-K", "", "7", false},
               {"COM", "CF", "A", "7", false}};
  for (const auto& caso : casos) {
    SCOPED_TRACE(std::string(caso.tipo) + ' ' + caso.nit + ' ' + caso.serie + caso.numero);
    Ventana hoja = abrir(caso.tipo).tecla(Key::F4);
    hoja.escribir("nit", caso.nit).escribir("serie", caso.serie).escribir("numero", caso.numero);
    if (caso.existe) responder(Key::Enter);  // chooses "Cancelar"
    hoja.tecla(Key::Enter);
    // After "Cancelar" the cursor stays in the number to let the user correct it. Without a clash
    // it moves on to the reference.
    EXPECT_EQ(hoja->findChild<DataWindow*>("dw_1")->column_name(), caso.existe ? "numero" : "referencia");
    if (!caso.existe) continue;
    responder(Key::Subtract);  // chooses "Ingresarlo"
    hoja.tecla(Key::Enter);
    EXPECT_EQ(hoja.celda("numero"), QString(caso.numero).trimmed());
  }
}

// An invoice may come twice. The user sees it by its number, and goes on with the next document.
TEST_F(Encabezado, un_numero_rechazado_no_retiene_a_quien_deja_el_documento) {
  registrar("COM", "7", {{"idf_nit", "CF"}});
  // Dated in May, the month of the sheet, so that F6 can bring it up as the document to go on
  // with.
  write_entry(otra, "COM", "8", {2024, 5, 3}, {{"601002", 1}, {"101001", -1}}, {{"descripcion", "Renta"}});
  ASSERT_FALSE(otra.commit());
  const struct {
    std::vector<int> teclas;
    QStringList respuestas;
    const char* descripcion;  // of the document that is shown then
  } casos[] = {
      {{Key::F4}, {"No"}, ""}, {{Key::F9}, {"PDA", "No"}, ""}, {{Key::F6, Key::Enter}, {"Renta"}, "Renta"}};
  for (const auto& caso : casos) {
    SCOPED_TRACE(caso.respuestas.join(' ').toStdString());
    Ventana hoja = abrir("COM").tecla(Key::F4).escribir("nit", "CF").escribir("numero", "7");
    // Tries to get past the rejected number in three ways, by leaving the field, by saving, and by
    // starting a new document with a save. "Cancelar" keeps the document on the sheet each time.
    for (const int tecla : {Key::Enter, Key::F11, Key::F4}) {
      if (tecla == Key::F4) oficina.elegir("Si");  // wants to save the document, so he is asked again
      responder(Key::Enter);                       // chooses "Cancelar"
      hoja.tecla(tecla);
    }
    // Now the user gives the document up. The sheet must let him go without asking about the
    // number again, whether to a new document, another type or a stored one.
    for (const QString& respuesta : caso.respuestas) oficina.elegir(respuesta);
    for (const int tecla : caso.teclas) hoja.tecla(tecla);
    EXPECT_EQ(hoja.celda("nit"), "");
    EXPECT_EQ(hoja.celda("descripcion"), caso.descripcion);
  }
  EXPECT_EQ(oficina.filas("documentos_contables"), 2);
}

// Series and number are compared without regard to case or leading zeros, so "face" 45 matches
// FACE 000045. The question shows the other document as it is stored, to let the user recognise
// it.
TEST_F(Encabezado, la_pregunta_muestra_el_otro_documento) {
  registrar("COM", "000045", {{"idf_nit", "576937-K"}, {"serie", "FACE"}, {"valor", 1120}});
  Ventana hoja = abrir("COM").tecla(Key::F4);
  hoja.escribir("nit", "576937-K").escribir("serie", "face").escribir("numero", "45");
  oficina.en_el_dialogo([](Ventana& pregunta) {
    EXPECT_EQ(
        pregunta.celda("nota"),
        "Factura de compra con IVA FACE 000045 del 02/04/2024, Distribuidora La Ceiba, S. A., 1,120.00");
    pregunta.tecla(Key::Enter);
  });
  hoja.tecla(Key::Enter);
}

TEST_F(Encabezado, uno_salvado_no_se_corrige_al_numero_de_otro_sin_preguntar) {
  // The value '2' keeps the series open in stored documents, which this test has to change. The
  // result is the number of rows updated, one for each of the six document types.
  EXPECT_EQ(otra.execute("UPDATE documentos SET usa_serie = '2'"), 6);
  registrar("COM", "7", {{"idf_nit", "CF"}, {"serie", "A"}});
  Ventana hoja = abrir("COM").tecla(Key::F4);
  hoja.escribir("nit", "CF").escribir("serie", "B").escribir("numero", "7");
  oficina.elegir("Si");  // agrees to save without journal lines
  // B 7 is stored without a clash. Changing its series to A makes it equal to the other document,
  // so the next save must ask.
  hoja.tecla(Key::F11).escribir("serie", "A");
  const auto de_la_serie = [&] { return oficina.filas("documentos_contables WHERE serie = 'A'"); };
  responder(Key::Enter);  // chooses "Cancelar"
  hoja.tecla(Key::F11);
  EXPECT_EQ(de_la_serie(), 1);
  // Only one answer is queued for two saves. Once accepted, the duplicate isn't asked about again
  // when only the description changes.
  responder(Key::Subtract);  // chooses "Ingresarlo"
  hoja.tecla(Key::F11).escribir("descripcion", "Papel").tecla(Key::F11);
  EXPECT_EQ(de_la_serie(), 2);
}

// The VAT books need the NIT and the total. Other required fields may stay empty if the user agrees.
TEST_F(Encabezado, lo_que_el_tipo_requiere_se_pide_una_vez_al_grabar) {
  const auto requerir = [&](const char* si_o_no) {
    QStringList campos;
    for (const char* campo : {"nit", "valor", "serie", "referencia", "comentario"})
      campos << QString("requiere_") + campo + " = '" + si_o_no + "'";
    // `librado` is made required but also closed to typing. It must not appear among the missing
    // fields, since the user couldn't fill it in.
    EXPECT_FALSE(otra.execute_and_commit("UPDATE documentos SET usa_librado = '0', requiere_librado = 'S', " +
                                         campos.join(", ")));
  };
  requerir("S");
  Ventana hoja = abrir("COM").tecla(Key::F4).tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables"), 0) << "nothing was typed";
  // A number is enough to count as typed, so this save no longer ends silently but names the first
  // field it can't do without.
  hoja.escribir("numero", "7").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"NIT\". Este tipo de documento lo requiere.");
  hoja.teclear("CF").tecla(Key::F11);  // the cursor is in the empty NIT field
  EXPECT_EQ(oficina.mensaje(), "Falta \"Valor\". Este tipo de documento lo requiere.");
  // Entering the total raises a question with options, and Enter takes the proposed one. The "No"
  // is for the later question about the missing fields.
  responder(Key::Enter);
  oficina.elegir("No");
  hoja.teclear("112").tecla(Key::F11);
  EXPECT_EQ(
      oficina.pregunta(),
      "Este tipo de documento requiere lo que aquí falta: Serie, Referencia, Comentario. ¿Desea "
      "salvarlo así?\r\n\r\nLo que requiere cada tipo se elige en Configuración > Tipos de documentos.");
  // After "No" the cursor stands in the first missing field, the series. Three times Enter leads
  // through series, number and reference to the description, skipping the closed `librado`.
  hoja.teclear("A").tecla(Key::Enter).tecla(Key::Enter).tecla(Key::Enter);  // leaves the reference empty
  EXPECT_EQ(hoja.texto("st_campo"), "docto.descripcion");
  oficina.elegir("Si");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables WHERE serie = 'A'"), 1);
  hoja.escribir("comentario", "Papel").tecla(Key::F11);  // no question: the reference was stored empty
  EXPECT_EQ(oficina.filas("documentos_contables WHERE descripcion_larga = 'Papel'"), 1);

  // Opened while the type still requires the fields, and saved after it no longer does. The save
  // must go by the current setting, so only the question about journal lines comes.
  Ventana asiento = abrir("PDA").tecla(Key::F4).escribir("descripcion", "Ajuste");
  requerir("N");
  oficina.elegir("Si");  // agrees to save without journal lines
  asiento.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables"), 2) << "as the type is by now";
}

TEST_F(Encabezado, la_descripcion_de_las_lineas_deja_fuera_lo_que_esta_vacio) {
  const struct {
    QStringList campos;  // the texts for referencia, serie, numero, librado and descripcion
    const char *nit, *descripcion;
    // The default covers the cases where both wordings agree. The others differ in the empty
    // brackets for a missing NIT, the blanks between the parts, or the full stop after the name.
    const char* antigua = descripcion;  // as older programs composed it
  } casos[] = {
      {{"", "A", "15", "", "Compra de papel"}, "CF", "[CF] (A15) Compra de papel"},
      {{"502", "", "502", "", "Ajuste"}, "", "(502 502) Ajuste", "[] (502502) Ajuste"},
      {{"R1", "5A3", "77", "", ""}, "", "(R1 5A3 77)", "[] (R15A377)"},
      {{"", "", "", "", "Ajuste"}, "CF", "[CF] (Sin docto) Ajuste"},
      {{"", "", "9", "María Pérez", "Alquiler"}, "CF", "María Pérez. Alquiler"},
      {{"", "", "9", "María Pérez", ""}, "CF", "María Pérez", "María Pérez."},
      {{"", "", "9", "Papelera, S. A.", "Papel"}, "CF", "Papelera, S. A. Papel", "Papelera, S. A.. Papel"},
  };
  EXPECT_EQ(otra.execute("UPDATE documentos SET usa_referencia = '1', usa_librado = '1'"), 6);
  EXPECT_FALSE(otra.commit());
  for (const auto& [campos, nit, descripcion, antigua] : casos) {
    Ventana hoja = abrir("COM").tecla(Key::F4);
    auto *documento = hoja->findChild<DataWindow*>("dw_1"), *lineas = hoja->findChild<DataWindow*>("dw_2");
    int i = 0;
    for (const char* campo : {"referencia", "serie", "numero", "librado", "descripcion"})
      documento->set(1, campo, campos[i++]);
    documento->set(1, "nit", *nit ? Value(nit) : null);
    // Typing the total raises a question, and its proposed option fills in the lines whose
    // descriptions are checked here.
    responder(Key::Enter);
    hoja.escribir("valor", "112").tecla(Key::Enter);
    EXPECT_EQ(lineas->get(1, "descripcion"), descripcion);

    lineas->set(1, "descripcion", antigua);
    lineas->set(2, "descripcion", "Del usuario");
    hoja.escribir("descripcion", "Otra").tecla(Key::Enter);
    EXPECT_EQ(lineas->get(1, "descripcion"), lineas->get(3, "descripcion")) << antigua;
    EXPECT_EQ(lineas->get(2, "descripcion"), "Del usuario");
  }
}

TEST_F(Encabezado, una_factura_atrasada_no_necesita_su_ano) {
  // The year is chosen so that the document is late rather than early. In January 2024, 31/12
  // means the December before, in 2023; in October 2024, 15/3 means March of that same year.
  for (const auto& [mes, escrita, fecha] :
       {std::tuple("Enero de 2024", "31/12", "31/12/2023"), {"Octubre de 2024", "15/3", "15/03/2024"}}) {
    Ventana hoja = oficina.abrir<w_documentos_contables>(mes, "FAC").tecla(Key::F4);
    oficina.elegir("Si");
    hoja.escribir("fecha", escrita).tecla(Key::Enter);
    EXPECT_TRUE(oficina.pregunta().texto.contains(QString("queda en %1 con fecha %2.").arg(mes, fecha)));
    EXPECT_EQ(hoja.celda("fecha"), fecha);
  }
}

TEST_F(Encabezado, la_fecha_es_del_mes_o_se_pregunta) {
  Ventana hoja = abrir("FAC").tecla(Key::F4);
  EXPECT_EQ(hoja.celda("fecha"), "01/05/2024");
  // A day alone is completed with the month and year of the sheet.
  hoja.teclear("17").tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("fecha"), "17/05/2024");

  oficina.elegir("No");
  hoja.escribir("fecha", "17/06/2024").tecla(Key::Enter);
  EXPECT_EQ(oficina.pregunta(),
            "La fecha proporcionada no corresponde al período contable. ¿Desea continuar de todas "
            "formas?\r\n\r\nSi: queda en Mayo de 2024 con fecha 17/06/2024.\r\nNo: se escribe otra fecha.");
  // The "No" left the date in the field, so Enter is enough to raise the question again.
  oficina.elegir("Si");
  hoja.tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("fecha"), "17/06/2024");

  for (const char* fecha : {"30/04/2024", "17/05/2023", "17/05/2042"}) {
    oficina.en_el_dialogo([](Ventana& pregunta) {
      // The focus is on "No", so pressing Enter without reading doesn't accept a date outside the
      // month.
      EXPECT_EQ(pregunta->focusWidget()->objectName(), "cb_no");
      pregunta.pulsar("Si");
    });
    hoja.escribir("fecha", fecha).tecla(Key::Enter);
    EXPECT_EQ(hoja.celda("fecha"), fecha);
  }

  hoja.clic("fecha").tecla(Key::Delete).tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta la fecha del documento.");
  EXPECT_EQ(oficina.filas("documentos_contables"), 0);
  oficina.elegir("Si");  // agrees to save without journal lines
  // Esc brings back the deleted date, so the save goes through. That date was 17/05/2042, yet the
  // new document proposes 17/05/2024, the last one typed that lies in the month of the sheet.
  hoja.tecla(Key::Esc).tecla(Key::F11).tecla(Key::F4);
  EXPECT_EQ(hoja.celda("fecha"), "17/05/2024") << "the last one of the month";
}

TEST_F(Encabezado, por_las_facturas_que_llegan_tarde_se_pregunta_una_vez_de_cada_mes) {
  // One "Si" covers the whole earlier month: after 31/12/2023, the 4th and 5th of December pass
  // unasked, even with November in between. December 2022 is a different month and asks again. A
  // later date, 01/02/2024, asks every time.
  const struct {
    const char* fecha;
    bool se_pregunta;
  } casos[] = {{"31/12/2023", true},  {"04/12/2023", false}, {"30/11/2023", true},
               {"05/12/2023", false}, {"06/11/2023", false}, {"31/12/2022", true},
               {"31/10/2023", true},  {"01/02/2024", true},  {"01/02/2024", true}};
  // Old books store the last day of each month instead of the first.
  for (const auto& [tipo, dia] : {std::pair("COM", 1), {"FAC", 31}}) {
    otra.execute("UPDATE periodos_mensuales SET mes = :dia WHERE id_periodo_mensual = '2024-01'",
                 QDate(2024, 1, dia));
    ASSERT_FALSE(otra.commit());
    Ventana hoja = oficina.abrir<w_documentos_contables>("Enero de 2024", tipo).tecla(Key::F4);
    for (const auto& [fecha, se_pregunta] : casos) {
      SCOPED_TRACE(fecha);
      if (se_pregunta) oficina.elegir("Si");
      // Goes back to a date within the month first, so that each case is a real change. Otherwise
      // the second 01/02/2024 would only repeat what the field already holds.
      hoja.escribir("fecha", "02/01/2024").tecla(Key::Enter).escribir("fecha", fecha).tecla(Key::Enter);
      EXPECT_EQ(hoja.celda("fecha"), fecha);
    }
    oficina.elegir("VEN").elegir("No");  // doesn't save
    hoja.tecla(Key::F9).tecla(Key::F4);
    // The answers are remembered per document type: December was accepted for the first type, but
    // VEN has to ask for itself. Back in the first type, its earlier answer still holds.
    oficina.elegir("Si");
    hoja.escribir("fecha", "04/12/2023").tecla(Key::Enter);
    EXPECT_EQ(hoja.celda("fecha"), "04/12/2023") << "another type asks again";
    oficina.elegir(tipo).elegir("No");
    hoja.tecla(Key::F9).tecla(Key::F4).escribir("fecha", "05/12/2023").tecla(Key::Enter);
    EXPECT_EQ(hoja.celda("fecha"), "05/12/2023") << "the first type doesn't";
  }
}

TEST_F(Encabezado, al_mes_de_cierre_no_llegan_facturas_tarde) {
  write_closing_month(otra);
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("PDA", "Cierre de 2024").tecla(Key::F4);
  // Both dates are in November, yet each needs its own "Si". In the closing month one answer
  // doesn't cover the rest of an earlier month.
  for (const char* fecha : {"30/11/2024", "29/11/2024"}) {
    oficina.elegir("Si");
    hoja.escribir("fecha", fecha).tecla(Key::Enter);
    EXPECT_EQ(hoja.celda("fecha"), fecha);
  }
}

// The NIT is looked up without regard to case and then shown as the register spells it: "cf"
// becomes CF, and "9-K" becomes 9-k. A NIT that isn't found can be added from the question.
TEST_F(Encabezado, el_nit_queda_como_esta_registrado) {
  insert(otra, "clientes_y_proveedores", {{"nit", "9-k"}, {"razon_social", "Sanabria"}});
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("VEN").tecla(Key::F4);
  const auto escribir = [&](const char* nit) {
    return hoja.escribir("nit", nit).tecla(Key::Enter).celda("nit");
  };
  EXPECT_EQ(escribir("cf"), "CF");
  EXPECT_EQ(hoja->findChild<DataWindow*>("dw_1")->get(1, "nombre"), "Consumidor final");
  EXPECT_EQ(escribir("9-K"), "9-k");

  oficina.elegir("No");
  hoja.escribir("nit", "6-k").tecla(Key::Enter);
  EXPECT_EQ(oficina.pregunta(), "NIT 6-k no encontrado en la base de datos. ¿Desea agregarlo?");
  // The first answer agrees to add the NIT, and the second fills in the register that opens then
  // and saves it with F8.
  oficina.elegir("Si").en_el_dialogo([](Ventana& registro) { registro.teclear("Nuevo").tecla(Key::F8); });
  hoja.tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("nit"), "6-k");
  // For a NIT that looks invalid the proposed answer is "No", whereas for the identity cards below
  // Enter means "Si".
  oficina.en_el_dialogo([](Ventana& pregunta) { pregunta.tecla(Key::Enter); });  // answers "No"
  hoja.escribir("nit", "6-7").tecla(Key::Enter);
  EXPECT_EQ(oficina.pregunta(),
            "NIT 6-7 no encontrado en la base de datos, y parece no ser válido. ¿Desea agregarlo?");
  for (const char* dpi : {"2345678901101", "2345 67890 1102"}) {  // identity cards, in place of a NIT
    oficina.en_el_dialogo([](Ventana& pregunta) { pregunta.tecla(Key::Enter); });  // answers "Si"
    oficina.en_el_dialogo([](Ventana& registro) { registro.teclear("Ana").tecla(Key::F8); });
    hoja.escribir("nit", dpi).tecla(Key::Enter);
    EXPECT_EQ(oficina.pregunta(),
              qPrintable("NIT " + QString(dpi) + " no encontrado en la base de datos. ¿Desea agregarlo?"));
  }

  // Typed before the failure is set up, so that the failing statement is the lookup at Enter.
  hoja.escribir("nit", "CF");
  {
    // Lives only to the end of this block. The Enter after it runs the lookup normally and must
    // succeed, with the NIT still in the field.
    const FailingStatement falla(conexionbd.of_bd(), 1);
    hoja.tecla(Key::Enter);
  }
  EXPECT_EQ(oficina.mensaje(), "El disco está lleno.");
  EXPECT_EQ(hoja.tecla(Key::Enter).celda("nit"), "CF");
}

TEST_F(Encabezado, quien_esta_registrado_sin_nombre_conserva_el_que_se_le_escribe) {
  otra.execute("UPDATE documentos SET usa_nombre = '2'");
  insert(otra, "clientes_y_proveedores", {{"nit", "6-K"}});
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("VEN").tecla(Key::F4).escribir("nit", "6-K").tecla(Key::Enter);
  // "6K" finds the party registered as 6-K. Its register entry has no name, and that must not wipe
  // out the one typed in the document.
  hoja.escribir("nombre", "Sanabria").escribir("nit", "6K").tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("nombre"), "Sanabria");
  Ventana registro = oficina.abrir<w_clientes_y_proveedores>().tecla(Key::F4);
  oficina.elegir("No");
  // The register also compares NITs without regard to hyphen and case. The empty parentheses in
  // the question stand where the party's name would be.
  registro.escribir("nit", "6k").tecla(Key::Enter);
  EXPECT_EQ(oficina.pregunta(), "Ya está registrado el NIT 6-K (). ¿Desea registrar también el NIT 6K?");
}

// A name that the user has typed himself stays.
TEST_F(Encabezado, el_cliente_que_se_corrige_mientras_tanto_queda_corregido) {
  const struct {
    const char *escrito, *guardado;
  } casos[] = {{"", "Distribuidora La Ceiba"}, {"Tienda La Ceiba", "Tienda La Ceiba"}};
  otra.execute("UPDATE documentos SET usa_nombre = '2'");
  for (const auto& [escrito, guardado] : casos) {
    // Puts the misspelt name back, because the round before corrected it.
    otra.execute(
        "UPDATE clientes_y_proveedores SET razon_social = 'Distribuidora La Ceba' WHERE nit = '576937-K'");
    EXPECT_FALSE(otra.commit());
    Ventana hoja = abrir("VEN").tecla(Key::F4).escribir("nit", "576937-K").tecla(Key::Enter);
    // Written without leaving the field, so the text is still being typed when the correction
    // arrives from the register.
    if (*escrito) hoja.escribir("nombre", escrito);
    Ventana registro = oficina.abrir<w_clientes_y_proveedores>();
    registro.clic("razon_social", 2).escribir("razon_social", "Distribuidora La Ceiba").tecla(Key::F11);
    EXPECT_EQ(hoja.celda("compute_nit"), "Distribuidora La Ceiba");
    // The cell still holds the old name while the typed one is pending. Only leaving the field
    // stores it, and from then on it takes precedence over the register's name.
    EXPECT_EQ(hoja.celda("nombre"), *escrito ? "Distribuidora La Ceba" : guardado) << "he is still typing";
    EXPECT_EQ(hoja.escribir("nit", "576937-K").tecla(Key::Enter).celda("nombre"), guardado);
    oficina.elegir("Si");  // agrees to save without journal lines
    hoja.tecla(Key::F11);
    // The second round finds two documents, so the one with the highest sequence is the one just
    // saved.
    EXPECT_EQ(oficina.valor("SELECT FIRST 1 nombre_comercial FROM documentos_contables ORDER BY "
                            "secuencia_mes_fiscal DESC"),
              guardado);
  }
}

TEST_F(Encabezado, tambien_mientras_se_contesta_una_pregunta_de_la_grabacion) {
  Ventana hoja = abrir("VEN").tecla(Key::F4).escribir("nit", "576937-K");
  // Changes the name while the save waits for an answer. The document must get "La Ceiba", so the
  // save has to use the name as it is after the question, not as it was when F11 was pressed.
  oficina.en_el_dialogo([&](Ventana& pregunta) {  // asks whether to save without lines
    EXPECT_FALSE(otra.execute_and_commit(
        "UPDATE clientes_y_proveedores SET razon_social = 'La Ceiba' WHERE nit = '576937-K'"));
    pregunta.elegir("Si");
  });
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT nombre_comercial FROM documentos_contables"), "La Ceiba");
}

TEST_F(Encabezado, el_nombre_corregido_llega_a_un_documento_salvado_que_se_esta_cambiando) {
  otra.execute("UPDATE documentos SET usa_nombre = '2', usa_descripcion = '2'");
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("VEN").tecla(Key::F4).escribir("nit", "576937-K");
  oficina.elegir("Si");  // agrees to save without journal lines
  // Leaves a change unsaved in a stored document. The refresh from the register must bring in the
  // new name without losing "Papel".
  hoja.tecla(Key::F11).escribir("descripcion", "Papel").tecla(Key::Enter);
  // The other workstation's change sends no signal to the sheet. It shows up because saving in the
  // register makes the sheet read the party again, not just the corrected name.
  otra.execute("UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'S' WHERE nit = '576937-K'");
  EXPECT_FALSE(otra.commit());
  Ventana registro = oficina.abrir<w_clientes_y_proveedores>();
  registro.clic("razon_social", 2).escribir("razon_social", "La Ceiba").tecla(Key::F11);
  EXPECT_EQ(hoja.celda("nombre") + ", " + hoja.celda("descripcion"), "La Ceiba, Papel");
  EXPECT_EQ(hoja.celda("compute_pequeno"), "Pequeño contribuyente");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT nombre_comercial || descripcion FROM documentos_contables"),
            "La CeibaPapel");
}

// A sale that is in no VAT book still shows the customer's name on paper, so the name must change with the
// NIT.
TEST_F(Encabezado, una_venta_sin_libro_de_iva_no_se_queda_con_el_nombre_del_cliente_de_antes) {
  otra.execute("UPDATE documentos SET usa_nit = '2', usa_nombre = '2', forma_que_afecta_iva = '4'");
  // Its commit also makes the UPDATE above permanent. The document falls in April, so the sheet is
  // opened for that month.
  registrar("VEN", "7", {{"idf_nit", "CF"}, {"nombre_comercial", "Consumidor final"}});
  Ventana hoja = abrir("VEN", "Abril de 2024");
  oficina.elegir("7");
  hoja.pulsar("Recuperar").escribir("nit", "576937-K").tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("nombre"), hoja.celda("compute_nit"));
}

// The user has corrected the customer's name himself, in the register of customers. So the save must not
// report a change by another workstation.
TEST_F(Encabezado, lo_que_el_registro_corrige_no_parece_de_otra_estacion) {
  otra.execute("UPDATE documentos SET usa_nit = '2', usa_nombre = '2'");
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("VEN").tecla(Key::F4).escribir("nit", "576937-K");
  oficina.elegir("Si");  // agrees to save without journal lines
  // The stored document still has the old NIT, while the sheet already shows CF. The correction
  // below is for the party of the stored version, and the save must keep CF and its name.
  hoja.tecla(Key::F11).escribir("nit", "CF").tecla(Key::Enter);
  Ventana registro = oficina.abrir<w_clientes_y_proveedores>();
  registro.clic("razon_social", 2).escribir("razon_social", "La Ceiba").tecla(Key::F11);
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "");
  EXPECT_EQ(oficina.valor("SELECT idf_nit || nombre_comercial FROM documentos_contables"),
            "CFConsumidor final");
}

TEST_F(Encabezado, quien_corrige_el_registro_sigue_en_la_misma_linea) {
  Ventana hoja = abrir("VEN").tecla(Key::F4).escribir("nit", "576937-K");
  hoja.linea("101001").debe("100");
  hoja.linea("401001").haber("100");
  oficina.elegir("Si");  // agrees to save without a total
  hoja.tecla(Key::F11).clic("haber", 2);
  Ventana registro = oficina.abrir<w_clientes_y_proveedores>();
  registro.clic("razon_social", 2).escribir("razon_social", "La Ceiba").tecla(Key::F11);
  hoja.teclear("5").tecla(Key::Tab);
  EXPECT_EQ(lineas(hoja), QStringList({"101001 100.00", "401001 -5.00"}));
}

TEST_F(Encabezado, f2_busca_el_nit_mientras_se_pueda_cambiar) {
  Ventana hoja = abrir("COM").tecla(Key::F4);
  oficina.elegir("Distribuidora La Ceiba, S. A.");
  hoja.clic("nit").tecla(Key::F2);
  EXPECT_EQ(hoja.celda("nit"), "576937-K");
  oficina.elegir("Si");  // agrees to save without journal lines
  hoja.tecla(Key::F11);
  // The NIT of a stored document is closed, and the total has nothing to look up. No answer is
  // queued, as F2 must do nothing in either.
  for (const char* bloqueado : {"nit", "valor"}) hoja.clic(bloqueado).tecla(Key::F2);  // no dialog opens
}

TEST_F(Encabezado, la_sucursal_es_una_de_las_activas) {
  // Creates one active and one inactive branch, each with its flag as code and name.
  for (const char* activa : {"S", "N"})
    insert(
        otra, "sucursales",
        {{"id_sucursal", activa}, {"idf_empresa", "0000000001"}, {"sucursal", activa}, {"activa", activa}});
  EXPECT_EQ(otra.execute("UPDATE documentos SET usa_sucursal = '2'"), 6);
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("FAC").tecla(Key::F4);
  // Reads the stored key, which is separate from the text in the visible field `sucursal`.
  const auto llave = [&] { return hoja->findChild<DataWindow*>("dw_1")->get(1, "idf_sucursal"); };
  hoja.escribir("sucursal", "S").tecla(Key::Enter);
  EXPECT_EQ(llave(), "S");
  hoja.escribir("sucursal", "N").tecla(Key::Enter);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("No encuentro la sucursal 'N'."));
  // Emptying the field must set the key to null, not to an empty code.
  hoja.escribir("sucursal", "").tecla(Key::Delete).tecla(Key::Enter);
  EXPECT_TRUE(llave().is_null());

  // Codes of older books may have letters, and may differ only in their case.
  for (const char* codigo : {"Z1", "z1", "Norte"})
    insert(otra, "sucursales",
           {{"id_sucursal", codigo}, {"idf_empresa", "0000000001"}, {"sucursal", codigo}, {"activa", "S"}});
  EXPECT_FALSE(otra.commit());
  // An exact match comes first, which keeps z1 and Z1 apart. Failing that, case is ignored, so
  // "norte" finds Norte. Blanks at the ends don't count, and the field then shows the code as
  // registered.
  for (const auto& [escrito, codigo] :
       {std::pair("z1", "z1"), {"Z1", "Z1"}, {" Z1 ", "Z1"}, {"norte", "Norte"}, {" NORTE", "Norte"}}) {
    hoja.escribir("sucursal", escrito).tecla(Key::Enter);
    EXPECT_EQ(llave(), codigo) << escrito;
    EXPECT_EQ(hoja.celda("sucursal"), codigo) << escrito;
  }
}

TEST_F(Encabezado, el_nombre_se_ve_en_cuanto_lo_hay) {
  Ventana hoja = abrir("VEN").tecla(Key::F4).escribir("nit", "576937-K").tecla(Key::Enter);
  auto* dw = hoja->findChild<DataWindow*>("dw_1");
  // It isn't enough for the name to be filled in: its place must lie within the visible part of
  // the header, without scrolling.
  EXPECT_TRUE(dw->viewport()->rect().contains(dw->place_of(1, "nombre")));
}

// `usa_...` opens a field never ("0"), in new documents ("1") or always ("2").
TEST_F(Encabezado, cada_tipo_dice_que_campos_se_escriben) {
  // One field for each setting. While the document is new, `serie` and `librado` are open; once it
  // is stored, only `librado` is, and `referencia` is closed in both.
  EXPECT_EQ(otra.execute("UPDATE documentos SET usa_referencia = '0', usa_serie = '1', usa_librado = '2'"),
            6);
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("FAC").tecla(Key::F4);
  const auto abiertos = [&] {
    auto* dw = hoja->findChild<DataWindow*>("dw_1");
    QStringList campos;
    for (const char* campo : {"fecha", "numero", "serie", "referencia", "librado"})
      if (!dw->is_protected(1, campo)) campos << campo;
    return campos.join(' ');
  };
  EXPECT_EQ(abiertos(), "fecha numero serie librado");
  oficina.elegir("Si");  // agrees to save without journal lines
  hoja.escribir("numero", "1").tecla(Key::F11);
  EXPECT_EQ(abiertos(), "librado");
}

TEST_F(Encabezado, un_campo_se_bloquea_siempre_o_en_lo_salvado) {
  Ventana hoja = abrir("FAC").tecla(Key::F4);
  // The cast to a reference throws if the window is of another class, so the test would stop here
  // instead of using a null pointer.
  const auto& editor = dynamic_cast<w_documentos_contables&>(*hoja.operator->());
  auto* dw = hoja->findChild<DataWindow*>("dw_1");
  EXPECT_EQ(editor.wf_documento(), dw->get(1, "idf_documento"));
  // Applies both rules afresh at each call, because the second one depends on whether the document
  // is stored by then. `librado` is therefore open in the first result and closed in the second.
  const auto bloqueados = [&] {
    editor.wf_proteger_campo(*dw, "serie");
    editor.wf_desproteger_solo_en_nuevos(*dw, "librado");
    QStringList campos;
    for (const char* campo : {"serie", "librado"}) {
      if (dw->is_protected(1, campo)) campos << campo;
      // A protected field takes on the colour of the window and an open one doesn't, so the user
      // can see where typing is possible.
      EXPECT_EQ(dw->column(campo)->background.of(dw->context(1)) == dw->colour(), dw->is_protected(1, campo));
    }
    return campos.join(' ');
  };
  EXPECT_EQ(bloqueados(), "serie");
  oficina.elegir("Si");  // agrees to save without journal lines
  hoja.escribir("numero", "1").tecla(Key::F11);
  EXPECT_EQ(bloqueados(), "serie librado");
}
