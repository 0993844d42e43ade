// The register of customers and suppliers by tax number (NIT), and the documents of a deleted one.
#include <QWindow>
#include <thread>

#include "app/conexiones.h"
#include "app/globales.h"
#include "catalogs/companies/w_usuarios.h"
#include "catalogs/parties/w_clientes_y_proveedores_response.h"
#include "journal/w_documentos_contables.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

namespace {

// Drives the register's window with keys and buttons, then reads the database to see what was
// stored. The fixture writes documents through `otra`, a second connection that plays another
// workstation, and its uncommitted work holds locks until a test commits it, sometimes from a
// thread while the window is saving. Answers are queued with elegir before the action that opens
// the dialogs, and questions and messages are read afterwards. Edits and deletions stay pending
// until F11, also after a refused save, so a test can answer differently and save again.
class Clientes : public testing::Test {
 protected:
  // Writes two documents of "576937-K", and closes their month.
  Clientes() {
    // Both documents are dated 3 May 2024, so a test starts with documentos("576937-K") equal to 2
    // and has May as the month that matters.
    for (const char* numero : {"1", "2"}) contabilizar(numero, "576937-K");
    // Without a WHERE clause this closes every month. The tests that need an open one set it back
    // to 'S' themselves.
    otra.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N'");
    otra.commit();
  }
  void contabilizar(const char* numero, const char* nit) {
    write_entry(otra, "FAC", numero, QDate(2024, 5, 3), {{"101001", 100}, {"401001", -100}},
                {{"idf_nit", nit}});
    // The commit makes the document visible to the window's connection. It also commits whatever
    // else `otra` had pending.
    otra.commit();
  }
  int documentos(const char* nit) {
    return oficina.valor("SELECT COUNT(*) FROM documentos_contables WHERE idf_nit = :nit", nit);
  }
  // The comparison with 1 makes a NIT that is stored twice count as a failure too.
  bool existe(const char* nit) {
    return oficina.valor("SELECT COUNT(*) FROM clientes_y_proveedores WHERE nit = :nit", nit) == 1;
  }
  // Joins the names by document number, for example "-/-/La Ceiba". LIST skips nulls, so COALESCE
  // puts a dash in the place of a missing name, and the inner query sets the order in which LIST
  // gets the rows.
  Text nombres() {
    return oficina.valor(
        "SELECT LIST(COALESCE(nombre_comercial, '-'), '/') FROM "
        "(SELECT nombre_comercial FROM documentos_contables ORDER BY numero)");
  }
  // Moves forward from the current row and stops only at a match, so the NIT must be in the list,
  // at this row or later. Callers that may already be past it press "Primero" before.
  static void ir_a(Ventana& ventana, const char* nit) {
    while (ventana.celda("nit") != nit) ventana.pulsar("Siguiente");
  }
  // Deletes a NIT, and moves its documents to another NIT.
  void borrar(Ventana& ventana, const char* nit, const char* nombre_del_nuevo) {
    ir_a(ventana.pulsar("Primero"), nit);
    // The dialogs open while pulsar is still running, so their answers must be waiting: yes to the
    // deletion, the name of the NIT that gets the documents, and two more confirmations. The
    // receiver is chosen by its name, not by its number.
    oficina.elegir("Si").elegir(nombre_del_nuevo).elegir("Si").elegir("Si");
    ventana.pulsar("Eliminar");
  }

  // Members are initialized in the order of their declaration. `oficina` must stay above `otra`,
  // which is a reference obtained from it.
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
};

}  // namespace

TEST_F(Clientes, el_nit_se_revisa_al_escribirlo) {
  // The character after the hyphen is a check digit modulo 11, with weights that grow from 2 at
  // the right. "6" gives 12, remainder 1, and 11 - 1 = 10 is written K. "76" gives 33, remainder
  // 0. "1234567" gives 112, remainder 2, so its digit would be 9, and "1234567-8" is questioned.
  const struct {
    const char *escrito, *guardado;
    bool parece_malo;
  } casos[] = {{"6-k", "6-K", false},
               {"76-0", "76-0", false},
               {" c/f", "C/F", false},
               {"2541879630101", "2541879630101", false},  // the number of an identity card
               {"1234567-8", "1234567-8", true}};
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  for (const auto& caso : casos) {
    // The first Enter is answered No and the second one Si. The other NITs queue no answer,
    // because they must pass without a question.
    if (caso.parece_malo) oficina.elegir("No").elegir("Si");
    // The check runs when Enter leaves the field, not while the text is being typed.
    ventana.tecla(Key::F4).teclear(caso.escrito).tecla(Key::Enter);
    if (caso.parece_malo) {
      EXPECT_EQ(oficina.pregunta(), "El NIT parece no ser válido. ¿Desea registrar el NIT 1234567-8?");
      ventana.tecla(Key::Enter);  // the cursor is still in the NIT
    }
    ventana.teclear("Nombre").tecla(Key::F11);
    // Looks the row up by its expected spelling, so this also proves that blanks were trimmed and
    // letters capitalized: " c/f" must be stored as "C/F".
    EXPECT_EQ(
        oficina.valor("SELECT razon_social FROM clientes_y_proveedores WHERE nit = :nit", caso.guardado),
        "Nombre")
        << caso.escrito;
  }
}

TEST_F(Clientes, uno_registrado_con_guion_no_se_registra_sin_el_por_descuido) {
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  // Answering No keeps the cursor in the NIT, so the Enter further down repeats the question for
  // the same text.
  oficina.elegir("No");
  ventana.tecla(Key::F4).teclear("576937k").tecla(Key::Enter);
  // "576937k" matches "576937-K" because hyphens and case don't count in this comparison. The
  // question quotes the new NIT already in capitals.
  EXPECT_EQ(oficina.pregunta(),
            "Ya está registrado el NIT 576937-K (Distribuidora La Ceiba, S. A.). ¿Desea registrar también el "
            "NIT 576937K?");
  oficina.elegir("Si");
  ventana.tecla(Key::Enter).teclear("La Ceiba").tecla(Key::F11);
  EXPECT_TRUE(existe("576937K"));

  // Two similar NITs are stored by now, but a single Si is enough for the third.
  oficina.elegir("Si");
  ventana.tecla(Key::F4).teclear("576-937K").tecla(Key::Enter).teclear("La Ceiba").tecla(Key::F11);
  EXPECT_TRUE(existe("576-937K")) << "a third spelling";
}

TEST_F(Clientes, al_salir_se_ve_la_ventana_cuyo_nit_se_pregunta) {
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  // Without Enter the NIT is still being edited and hasn't been checked. Closing the window has to
  // accept the text first, and that raises the question.
  ventana.tecla(Key::F4).teclear("1234567-8");
  // This window opens later and would cover the one with the doubtful NIT.
  const auto usuarios = oficina.abrir<w_usuarios>();
  // The dialog blocks close_window, so the checks on it must run from inside the dialog. The
  // function is queued here and runs when the question opens.
  oficina.en_el_dialogo([&](Ventana& pregunta) {
    // The question must belong to the window that has the NIT. If it belonged to the users'
    // window, the user couldn't see which number is meant.
    EXPECT_EQ(pregunta->windowHandle()->transientParent(), ventana->windowHandle());
    pregunta.pulsar("No");
  });
  // After a No the window refuses to close, so that the NIT can be corrected.
  EXPECT_FALSE(ventana->close_window());
}

TEST_F(Clientes, uno_sin_nit_no_se_registra) {
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  // A blank alone counts as empty. Enter lets it pass, and only the save reports it.
  ventana.tecla(Key::F4).teclear(" ").tecla(Key::Enter).teclear("Nombre").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"NIT\". Este dato no puede quedar vacío.");
  // The message has put the cursor back into the NIT, so the text is typed there without choosing
  // the field again.
  ventana.teclear("CF2").tecla(Key::Esc);
  // The row was never stored, so closing the window asks a question.
  oficina.elegir("Si");
  ventana.cerrar();
}

TEST_F(Clientes, al_borrar_un_nit_sus_documentos_pasan_a_otro_o_nada_cambia) {
  // Descriptions of journal lines can quote the NIT in brackets. Moving the documents must rewrite
  // this text too, or the lines would still name the deleted NIT.
  otra.execute("UPDATE detalles_de_diario SET descripcion = '[576937-K] (1) Papel'");
  otra.commit();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  borrar(ventana, "576937-K", "Pérez Tzoc, María");
  EXPECT_EQ(documentos("576937-K"), 2) << "not before the save";
  // Makes statement 1 of the save fail, then statement 2, and so on, until `paso` is greater than
  // the number of statements and nothing fails. After a failure the window keeps the deletion
  // pending, so the next F11 tries the same save from the start.
  for (int paso = 1, fallo = 1; fallo; ++paso) {
    const FailingStatement falla(conexionbd.of_bd(), paso);
    ventana.tecla(Key::F11);
    fallo = falla.has_failed();
    EXPECT_EQ(oficina.mensaje().texto, fallo ? "El disco está lleno." : "") << paso;
    // With a failure the old state must be complete: the NIT exists, with 2 documents, and the
    // other NIT has 0. Without one it is the reverse. A mixture would mean that the save isn't one
    // transaction.
    EXPECT_EQ(existe("576937-K"), fallo) << paso;
    EXPECT_EQ(documentos("576937-K"), fallo ? 2 : 0) << paso;
    EXPECT_EQ(documentos("3482157-6"), fallo ? 0 : 2) << paso;
  }
  EXPECT_EQ(oficina.valor("SELECT MIN(descripcion) FROM detalles_de_diario"), "[3482157-6] (1) Papel");
}

// If these sales couldn't be counted, the user hasn't been asked about them.
TEST_F(Clientes, las_ventas_de_meses_cerrados_que_no_se_contaron_conservan_el_nombre) {
  // Unlike the two documents of the fixture, this sale holds a copy of the name, equal to the one
  // in the register. That makes it a candidate for the correction.
  write_entry(otra, "VEN", "3", QDate(2024, 5, 3), {},
              {{"idf_nit", "576937-K"}, {"nombre_comercial", "Distribuidora La Ceiba, S. A."}});
  otra.commit();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  ir_a(ventana, "576937-K");
  ventana.escribir("razon_social", "La Ceiba");
  // The first and the second statement fail in turn. A failed count must stop the save, because
  // taking it for zero would rename the sale without asking.
  for (const int consulta : {1, 2}) {
    const FailingStatement falla(conexionbd.of_bd(), consulta);
    ventana.tecla(Key::F11);
    EXPECT_EQ(oficina.mensaje(), "El disco está lleno.") << consulta;
  }
  EXPECT_EQ(nombres(), "-/-/Distribuidora La Ceiba, S. A.");
}

TEST_F(Clientes, el_nombre_que_se_copio_del_registro_se_corrige_en_los_documentos) {
  // Document 1 gets the name that the register has, and document 2 a name typed by hand. Only the
  // first may follow a change in the register.
  otra.execute(
      "UPDATE documentos_contables SET nombre_comercial = "
      "IIF(numero = '1', 'Distribuidora La Ceiba, S. A.', 'A mano')");
  otra.commit();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  ir_a(ventana, "576937-K");
  ventana.escribir("razon_social", "La Ceiba, S. A.").tecla(Key::F11);
  EXPECT_EQ(nombres(), "La Ceiba, S. A./A mano");

  // The documents of the deleted NIT go to another NIT, whose name is corrected in the same save.
  ir_a(ventana.pulsar("Primero"), "3482157-6");
  // The new name isn't saved yet, so the next line still chooses this NIT by its stored name,
  // "Pérez Tzoc, María".
  ventana.escribir("razon_social", "Pérez, María");
  borrar(ventana, "576937-K", "Pérez Tzoc, María");
  ventana.tecla(Key::F11);
  EXPECT_EQ(documentos("3482157-6"), 2);
  // Document 1 held a copy of the old holder's name, so it takes the name of its new holder, as
  // corrected in this save. The name typed by hand survives the move.
  EXPECT_EQ(nombres(), "Pérez, María/A mano");
}

// A reversal in another month changes the reversed document without locking its month.
TEST_F(Clientes, el_nombre_se_corrige_aunque_otra_estacion_revierta_un_documento) {
  otra.execute("UPDATE documentos_contables SET nombre_comercial = 'Distribuidora La Ceiba, S. A.'");
  otra.commit();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  ir_a(ventana, "576937-K");
  ventana.escribir("razon_social", "La Ceiba, S. A.");
  // The update isn't committed, so the row of document 2 stays locked by `otra`.
  otra.execute("UPDATE documentos_contables SET idf_documento_anulacion = 'otro' WHERE numero = '2'");
  // F11 blocks the main thread while it waits for that row, so the commit that frees it must come
  // from another thread. The delay lets the save reach the lock first.
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    otra.commit();
  });
  ventana.tecla(Key::F11);
  // Join before the next use of the database: until then the thread may still be working with
  // `otra`, and a thread that is destroyed without a join ends the program.
  despues.join();
  EXPECT_EQ(nombres(), "La Ceiba, S. A./La Ceiba, S. A.");
}

TEST_F(Clientes, quien_cambia_de_nombre_conserva_el_anterior_en_los_meses_cerrados) {
  // May stays closed and June opens, so that the next document falls in an open month and the
  // first two don't.
  otra.execute("UPDATE periodos_mensuales SET periodo_abierto = 'S' WHERE id_periodo_mensual = '2024-06'");
  write_entry(otra, "FAC", "3", QDate(2024, 6, 3), {}, {{"idf_nit", "576937-K"}});
  otra.execute("UPDATE documentos_contables SET idf_documento = 'VEN'");
  // For number 2 both arguments of NULLIF are equal, which gives null. For 1 and 3 the second
  // argument is '', so the name remains. Document 2 is thus a sale that takes its name from the
  // register.
  otra.execute(
      "UPDATE documentos_contables SET nombre_comercial = "
      "NULLIF('Distribuidora La Ceiba, S. A.', IIF(numero = '2', 'Distribuidora La Ceiba, S. A.', ''))");
  otra.commit();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  ir_a(ventana, "576937-K");
  ventana.escribir("razon_social", "Ceiba Nueva");
  // "Cancelar" abandons the save, and the change must still be pending afterwards.
  oficina.elegir("Cancelar");
  ventana.tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith(
      "Ventas a \"Distribuidora La Ceiba, S. A.\" en meses cerrados: 2."));
  EXPECT_EQ(ventana->findChild<DataWindow*>("dw_1")->modified_count(), 1);
  // "No" saves the new name but keeps the old one in closed months. Document 2 had no name of its
  // own, so the old one is written into it, and document 3, of June, takes the new one.
  oficina.elegir("No");
  ventana.tecla(Key::F11);
  EXPECT_EQ(nombres(), "Distribuidora La Ceiba, S. A./Distribuidora La Ceiba, S. A./Ceiba Nueva");

  // Purchase books take names only from the register, so a new name would change the books of closed months.
  otra.execute("UPDATE documentos_contables SET idf_documento = 'COM', valor = 10");
  otra.commit();
  // For purchases, No refuses the change itself, since these documents can't keep the old name:
  // the register still says "Ceiba Nueva" at the end.
  oficina.elegir("No");
  ventana.escribir("razon_social", "La Ceiba").tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("Compras a \"Ceiba Nueva\" en meses cerrados: 2."));
  EXPECT_EQ(oficina.valor("SELECT razon_social FROM clientes_y_proveedores WHERE nit = '576937-K'"),
            "Ceiba Nueva");
}

TEST_F(Clientes, los_documentos_que_el_otro_nit_ya_tiene_se_preguntan) {
  // This becomes "A-002" further down, while document 2 of "576937-K" gets the series "A". Series
  // "A" with number 2 and the number "A-002" must be recognized as the same document, although
  // hyphen and zeros differ.
  write_entry(otra, "FAC", "4", QDate(2024, 5, 3), {}, {{"idf_nit", "3482157-6"}});
  // A credit note and a receipt may have the number of an invoice, so they aren't reported as repeated.
  write_entry(otra, "COM", "1", QDate(2024, 5, 3), {}, {{"idf_nit", "3482157-6"}});
  write_entry(otra, "PDA", "1", QDate(2024, 5, 3), {}, {{"idf_nit", "3482157-6"}});
  // Both NITs get documents numbered "S/N", with and without a series. They match exactly but must
  // not be reported. The third argument has to differ for each document, so it is built from NIT
  // and series, and the field "numero" then sets the number.
  for (const char* nit : {"3482157-6", "576937-K"})
    for (const char* serie : {"", "A"})
      write_entry(otra, "FAC", QByteArray(nit) + serie, QDate(2024, 5, 3), {},
                  {{"idf_nit", nit}, {"serie", serie}, {"numero", "S/N"}});
  // Gives the document types different values, because the comparison must not treat "COM" 1 or
  // "PDA" 1 as a repetition of "FAC" 1.
  otra.execute(
      "UPDATE documentos SET forma_que_afecta_iva = DECODE(id_documento, 'FAC', '6', 'COM', '7', '0')");
  otra.execute("UPDATE documentos_contables SET numero = 'A-002' WHERE numero = '4'");
  otra.execute("UPDATE documentos_contables SET serie = 'A' WHERE idf_nit = '576937-K' AND numero = '2'");
  // The same pair the other way round: here the series is part of the number, "B2-03", and the
  // receiving NIT has it in its own field, as "B2" and "3".
  write_entry(otra, "FAC", "B2-03", QDate(2024, 5, 3), {}, {{"idf_nit", "576937-K"}});
  write_entry(otra, "FAC", "3", QDate(2024, 5, 3), {}, {{"idf_nit", "3482157-6"}, {"serie", "B2"}});
  otra.commit();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  ir_a(ventana, "576937-K");
  // The No answers the question about the repeated documents and ends the deletion, so the three
  // rows stay in the list.
  oficina.elegir("Si").elegir("Pérez Tzoc, María").elegir("No");
  ventana.pulsar("Eliminar");
  EXPECT_TRUE(oficina.pregunta().texto.startsWith(
      "El NIT [3482157-6] ya tiene estos documentos:\r\n\r\nFAC A-2, Comercial El Roble\r\n"
      "FAC B2-03, Comercial El Roble\r\n\r\n"));
  EXPECT_EQ(ventana.filas(), 3);
}

TEST_F(Clientes, otra_retencion_de_quien_ya_tiene_documentos_se_avisa_una_vez) {
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  // "CF" has no documents, and "576937-K" has two. Both rows change in the same way, but the
  // message may name only the second.
  for (const char* nit : {"CF", "576937-K"}) {
    ir_a(ventana.pulsar("Primero"), nit);
    ventana.escribir("porcentaje_retencion", "5").clic("pequeno_contribuyente");
  }
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(),
            "Ya hay documentos de 576937-K.\r\n\r\nConservan la retención con que se contabilizaron.");
  // This save doesn't touch the withholding, so the notice must not come back.
  ventana.escribir("razon_social", "La Ceiba").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "");
}

TEST_F(Clientes, quien_se_vuelve_pequeno_cambia_los_libros_de_sus_compras) {
  // The two documents of the fixture are of type "FAC". This is the only purchase, which is why
  // the question counts 1.
  write_entry(otra, "COM", "3", QDate(2024, 5, 3), {{"101001", 10}}, {{"idf_nit", "576937-K"}});
  otra.commit();
  const auto pequenos = [&] {
    return oficina.filas("clientes_y_proveedores WHERE pequeno_contribuyente = 'S'");
  };
  const int antes = pequenos();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  ir_a(ventana, "576937-K");
  // After the No the tick is still pending in the window. The second F11 saves it without another
  // click.
  oficina.elegir("No");
  ventana.clic("pequeno_contribuyente").tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.contains("Distribuidora La Ceiba, S. A.\": 1, también"));
  EXPECT_EQ(pequenos(), antes);
  oficina.elegir("Si");
  ventana.tecla(Key::F11);
  EXPECT_EQ(pequenos(), antes + 1);
  EXPECT_EQ(oficina.mensaje(), "");

  // Null means no, so ticking and unticking the field is no change that needs a question.
  otra.execute("UPDATE clientes_y_proveedores SET pequeno_contribuyente = NULL");
  otra.commit();
  ir_a(ventana.pulsar("Recuperar"), "576937-K");
  ventana.clic("pequeno_contribuyente").clic("pequeno_contribuyente").tecla(Key::F11);
  // Exactly one 'N' shows that the row that was clicked twice was saved, and that the nulls of the
  // other rows were left alone.
  EXPECT_EQ(oficina.filas("clientes_y_proveedores WHERE pequeno_contribuyente = 'N'"), 1);
}

// The question counts the purchases of "CF" and of "576937-K", whose documents "CF" gets in the same save.
TEST_F(Clientes, las_compras_que_pasan_a_un_pequeno_contribuyente_se_preguntan) {
  write_entry(otra, "COM", "3", QDate(2024, 5, 3), {{"101001", 10}}, {{"idf_nit", "576937-K"}});
  write_entry(otra, "COM", "4", QDate(2024, 5, 3), {{"101001", 10}}, {{"idf_nit", "CF"}});
  otra.commit();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  // This deletion stays pending: the document "COM" 3 still belongs to "576937-K" in the database
  // while the window already counts it for "CF".
  borrar(ventana, "576937-K", "Consumidor final");
  ir_a(ventana.pulsar("Primero"), "CF");
  // The No keeps "CF" in the list, so the save below carries out only the first deletion.
  oficina.elegir("Si").elegir("Pérez Tzoc, María").elegir("No");
  ventana.pulsar("Eliminar");
  EXPECT_TRUE(oficina.pregunta().texto.contains("con otro IVA: 2, también en meses cerrados"));
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "");
  // Documents 1, 2 and 3 come from "576937-K", and number 4 was already there.
  EXPECT_EQ(documentos("CF"), 4);
}

TEST_F(Clientes, los_documentos_siguen_a_su_nuevo_nit_cuando_tambien_se_borra) {
  // "VIEJA" has a row for both NITs, and the first company has one only for "576937-K". When the
  // documents end at "CF", the first company's row must move, but the one of "VIEJA" would collide
  // with the row that "CF" has.
  for (const auto& [empresa, nit] :
       {std::pair("0000000001", "576937-K"), {"VIEJA", "576937-K"}, {"VIEJA", "CF"}})
    insert(otra, "empresas_cyp",
           {{"idf_empresa", empresa}, {"idf_nit", nit}, {"idf_documento_contable", "de " + Text(nit)}});
  otra.commit();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  // The two deletions form a chain: "576937-K" goes to "3482157-6", which goes to "CF". The
  // documents must arrive at the end of it, since the middle NIT disappears too.
  borrar(ventana, "576937-K", "Pérez Tzoc, María");
  borrar(ventana, "3482157-6", "Consumidor final");
  EXPECT_TRUE(ventana.tecla(Key::F11).abierta());
  EXPECT_EQ(documentos("CF"), 2);
  // The row of "VIEJA" that "CF" already had wins over the one that arrives. The first company's
  // row keeps its document and changes only its NIT.
  EXPECT_EQ(oficina.valor("SELECT LIST(idf_empresa || ' ' || idf_documento_contable, '/') FROM "
                          "(SELECT * FROM empresas_cyp WHERE idf_nit = 'CF' ORDER BY idf_empresa)"),
            "0000000001 de 576937-K/VIEJA de CF");
  EXPECT_EQ(oficina.filas("clientes_y_proveedores"), 1);
}

TEST_F(Clientes, un_nit_con_documentos_nuevos_vuelve_a_la_lista) {
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  ir_a(ventana, "CF");
  // "CF" has no documents yet, so one confirmation is enough and no receiver is asked for.
  oficina.elegir("Si");
  ventana.pulsar("Eliminar");
  // The document appears after the deletion was confirmed and before it is saved. The save must
  // look again, or the document would be left without its NIT.
  contabilizar("3", "CF");
  ventana.tecla(Key::F11);
  EXPECT_NE(oficina.mensaje().texto, "");
  EXPECT_EQ(ventana.celda("nit"), "CF");
  EXPECT_TRUE(existe("CF"));

  // At the next deletion the user chooses again which NIT gets the documents, but in the end he answers No.
  oficina.elegir("Si").elegir("Pérez Tzoc, María").elegir("Si").elegir("No");
  ventana.pulsar("Eliminar").tecla(Key::F11);
  EXPECT_EQ(documentos("CF"), 1);
}

TEST_F(Clientes, un_nit_no_se_borra_mientras_se_contabiliza_con_el) {
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  // Deletes a NIT without documents while `otra` is posting a document of `el_del_documento`, and
  // returns how long the save took.
  const auto borrar_mientras_se_salva = [&](const char* nit, const char* numero,
                                            const char* el_del_documento) {
    ir_a(ventana.pulsar("Primero"), nit);
    oficina.elegir("Si");
    ventana.pulsar("Eliminar");
    // Locks the month and leaves the document uncommitted, which is the state of a workstation in
    // the middle of a posting.
    otra.select("SELECT 1 FROM periodos_mensuales WHERE id_periodo_mensual = '2024-05' WITH LOCK");
    write_entry(otra, "FAC", numero, QDate(2024, 5, 3), {}, {{"idf_nit", el_del_documento}});
    std::thread despues([&] {
      std::this_thread::sleep_for(std::chrono::milliseconds(1'200));
      otra.commit();
    });
    const auto antes = std::chrono::steady_clock::now();
    ventana.tecla(Key::F11);
    const auto espera = std::chrono::steady_clock::now() - antes;
    despues.join();
    return espera;
  };
  // The posting uses a different NIT, so the save must not wait for it. The limit of 1 second lies
  // below the 1.2 seconds after which `otra` commits.
  EXPECT_LT(borrar_mientras_se_salva("3482157-6", "3", "576937-K"), std::chrono::seconds(1));
  EXPECT_FALSE(existe("3482157-6"));

  // Here the posting uses the same NIT, so the deletion is refused. The time doesn't matter.
  borrar_mientras_se_salva("CF", "4", "CF");
  EXPECT_EQ(oficina.mensaje().texto.left(47), "El NIT [CF] tiene documentos que se contabiliza");
  EXPECT_TRUE(existe("CF"));
}

// Another workstation locks May, then June. If this window locked June first, both would wait for each other.
TEST_F(Clientes, los_meses_de_varios_nits_se_bloquean_por_su_fecha) {
  // With this document the NIT that is deleted first has its document in June, and the second one
  // has them in May. Locking in the order of the deletions would therefore take June first.
  write_entry(otra, "FAC", "3", QDate(2024, 6, 3), {}, {{"idf_nit", "3482157-6"}});
  otra.commit();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  for (const char* nit : {"3482157-6", "576937-K"}) borrar(ventana, nit, "Consumidor final");

  const QString bloquear = "SELECT 1 FROM periodos_mensuales WHERE id_periodo_mensual = :mes WITH LOCK";
  otra.select(bloquear, "2024-05");
  Fault fallo;
  // By then the window is waiting for May, which `otra` holds. If the window held June already,
  // this select would end in a deadlock.
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    otra.select(bloquear, "2024-06");
    // The fault is copied here and checked after the join, so that the main thread doesn't read it
    // while this thread writes it.
    fallo = otra.fault();
    otra.commit();
  });
  ventana.tecla(Key::F11);
  despues.join();
  EXPECT_EQ(fallo.text(), "");
  EXPECT_EQ(documentos("CF"), 3);
}

TEST_F(Clientes, los_documentos_no_pasan_a_un_nit_que_ya_no_existe) {
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  borrar(ventana, "576937-K", "Pérez Tzoc, María");
  ir_a(ventana.pulsar("Primero"), "CF");  // "CF" is deleted in the same save
  oficina.elegir("Si");
  ventana.pulsar("Eliminar");
  // The receiver disappears after it was chosen. The save must check that it still exists, because
  // the choice may be old by then.
  otra.execute("DELETE FROM clientes_y_proveedores WHERE nit = '3482157-6'");
  otra.commit();
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "El NIT [3482157-6] ya no está registrado.");
  // The refused deletion puts the row back and makes it the current one, so the user can choose
  // another receiver.
  EXPECT_EQ(ventana.celda("nit"), "576937-K");
  EXPECT_EQ(documentos("576937-K"), 2);
}

TEST_F(Clientes, lo_que_no_se_puede_trasladar) {
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  // A new row that repeats a NIT can be deleted, because the documents belong to the stored NIT.
  oficina.elegir("Si");
  // One Si is enough and no receiver is asked for, although the stored NIT with the same number
  // has documents.
  ventana.tecla(Key::F4).teclear("576937-K").tecla(Key::Enter).pulsar("Eliminar");
  EXPECT_EQ(oficina.pregunta().titulo.left(27), "Borrar el NIT [576937-K] de");

  // For this user a NIT with documents isn't offered a move to another NIT: after the confirmation
  // comes a refusal, and the row stays.
  gs_usuario = "maria";
  ir_a(ventana.pulsar("Primero"), "576937-K");
  oficina.elegir("Si");
  ventana.pulsar("Eliminar");
  EXPECT_EQ(oficina.mensaje().titulo, "Lo siento");
  EXPECT_TRUE(oficina.pregunta().texto.startsWith(
      "El NIT [576937-K] de Distribuidora La Ceiba, S. A. tiene 2 documentos ya contabilizados"));
  EXPECT_EQ(ventana.filas(), 3);
}

TEST_F(Clientes, la_plantilla_va_en_porcentajes_del_documento) {
  // Takes a document of another NIT as the model for "3482157-6", which has no documents of its
  // own.
  insert(otra, "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "3482157-6"}, {"idf_documento_contable", "FAC-1"}});
  // The model's first line is a debit of 100, and its value is 200, so the template must show
  // 50.00. The series shows up in the model's name, "A'1".
  otra.execute("UPDATE documentos_contables SET valor = 200, serie = 'A'");
  otra.commit();
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  ir_a(ventana, "3482157-6");
  ventana.elegir("Plantilla de jornalización");
  EXPECT_EQ(ventana.celda("cuenta", 1), "1-01-001");
  EXPECT_EQ(ventana.celda("debe", 1), "50.00");
  EXPECT_EQ(ventana.celda("modelo", 1), "Tomando como modelo A'1");
  EXPECT_EQ(ventana.celda("expresado", 1), "(Expresado como porcentaje del documento)");
  EXPECT_EQ(ventana.celda("operado", 1), "Operado en el mes 5 del año 2,024");
}

TEST_F(Clientes, el_nit_que_falta_en_un_documento_se_registra_con_f8) {
  // The NIT comes from the document, so the row is there already and the cursor starts in the
  // name. The NIT is stored as it came, "77-k", without the capitals that a typed one gets.
  auto ventana = oficina.abrir_con<w_clientes_y_proveedores_response>("77-k");
  EXPECT_EQ(ventana.titulo(), "Clientes y proveedores (F8 salva y vuelve al documento)");
  ventana.teclear("Tienda Xela").tecla(Key::Enter).tecla(Key::F8);
  EXPECT_FALSE(ventana.abierta());
  EXPECT_EQ(oficina.valor("SELECT razon_social FROM clientes_y_proveedores WHERE nit = '77-k'"),
            "Tienda Xela");

  // Opens with a NIT that exists by now. The repetition is noticed only at the save.
  auto repetido = oficina.abrir_con<w_clientes_y_proveedores_response>("77-k");
  repetido.teclear("Otra").tecla(Key::F8);
  EXPECT_EQ(oficina.mensaje(),
            "El NIT [77-k] ya está registrado: otra estación de trabajo lo agregó mientras tanto.\r\n\r\n"
            "Para seguir con el documento basta con cerrar esta ventana.");
  // No answer is queued, so this window must close without asking about the unsaved row.
  EXPECT_FALSE(repetido.cerrar().abierta());
}

// Until the import is committed, other workstations neither see the NIT nor can add it.
TEST_F(Clientes, un_nit_que_otra_estacion_importa_no_se_registra_dos_veces) {
  otra.execute("UPDATE periodos_mensuales SET periodo_abierto = 'S'");
  otra.commit();
  auto hoja = oficina.abrir<w_documentos_contables>("Mayo de 2024", "FAC");
  // Keeps the message up to its first full stop, since only this part is the same in both windows.
  const auto dice = [this] { return oficina.mensaje().texto.section(u'.', 0, 0); };
  const char* const lo_registra_otra =
      "Otra estación de trabajo está registrando el NIT [77-K], tal vez con una empresa que importa";
  // The Si agrees to register the unknown NIT. The function then works in the registration window,
  // which opens on top of the document.
  oficina.elegir("Si").en_el_dialogo([&](Ventana& registro) {
    // Not committed on purpose: the window can't see this row, yet its own insert of the same NIT
    // conflicts with it.
    insert(otra, "clientes_y_proveedores", {{"nit", "77-K"}, {"razon_social", "Tienda Xela"}});
    registro.teclear("Tienda").tecla(Key::F8);
    EXPECT_EQ(dice(), lo_registra_otra);
    oficina.elegir("Si");
    registro.cerrar();
  });
  hoja.tecla(Key::F4).escribir("nit", "77-K").tecla(Key::Enter);
  EXPECT_EQ(dice(), lo_registra_otra);

  // From now on the NIT is visible, so the same Enter accepts it without registering anything.
  otra.commit();
  EXPECT_EQ(hoja.tecla(Key::Enter).celda("nit"), "77-K");
}

TEST_F(Clientes, un_porcentaje_que_otra_estacion_corrigio_no_se_pierde_sin_aviso) {
  auto ventana = oficina.abrir<w_clientes_y_proveedores>();
  ir_a(ventana, "576937-K");
  ventana.escribir("porcentaje_retencion", "7");
  const auto guardado = [&] {
    return oficina.valor("SELECT porcentaje_retencion FROM clientes_y_proveedores WHERE nit = '576937-K'");
  };
  otra.execute("UPDATE clientes_y_proveedores SET porcentaje_retencion = 5 WHERE nit = '576937-K'");
  ASSERT_FALSE(otra.commit());
  // The first save notices that the stored value is no longer the one that was read. It shows the
  // 5 and stores nothing.
  ventana.tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.contains("mientras tanto. Ahora dice:\r\n\r\n5\r\n"));
  EXPECT_EQ(guardado(), 5);
  // Having seen the other value, the user may overwrite it by saving again.
  ventana.tecla(Key::F11);
  EXPECT_EQ(guardado(), 7);
  oficina.mensaje();  // the save also warns that the NIT has documents
}
