// Questions before saving a document that would make reports wrong, and documents that cause none.
#include "app/conexiones.h"
#include "tests/journal/con_impuestos.h"
#include "tests/support/failing_statement.h"

namespace {

// Adds two things to the inherited fixture: a way to store earlier entries from another station,
// and a snapshot that shows whether a refused save changed anything on the sheet.
class Revision : public ConImpuestos {
 protected:
  // Writes through the other station's connection and doesn't commit, so callers commit before
  // they use the window. Amounts are signed: a debit is positive and a credit negative, so
  // {"101001", 700} is what the tests type as `debe` 700.
  void asentar(const char* tipo, const char* numero, const QDate& fecha, const std::vector<Line>& lineas,
               const std::vector<Field>& mas = {}) {
    write_entry(oficina.otra_estacion(), tipo, numero, fecha, lineas, mas);
  }
  // Returns all values of the sheet, also hidden ones, and which of them the save would write.
  static std::string todo(const Ventana& hoja) {
    QStringList todo;
    for (const char* nombre : {"dw_1", "dw_2"}) {
      const auto& dw = *hoja->findChild<DataWindow*>(nombre);
      for (int fila = 1; fila <= dw.row_count(); ++fila) {
        // The status is part of the text, so two snapshots differ even if no value changed but a
        // row went from unmodified to modified. Rows count from 1.
        todo << QString("%1 %2 %3:").arg(nombre).arg(fila).arg(int(dw.status(fila)));
        for (const Definition::Column& columna : dw.definition().columns)
          todo.back() += " " + dw.get(fila, columna.name).text();
      }
    }
    return todo.join('\n').toStdString();
  }
};

// Compared as a whole with the question, so the line breaks and the second paragraph must match
// exactly.
constexpr const char* ya_tienen_saldo =
    "Las cuentas de este asiento de apertura ya tienen saldo, al que se sumaría. ¿Desea salvarlo así?\r\n\r\n"
    "Los saldos pasan solos al mes y al año siguientes: la apertura se ingresa una sola vez, al empezar los "
    "libros.";
// Expected when the purchase has a NIT and therefore reaches the VAT book. Without a NIT the save
// asks with another text, which the same test checks first.
constexpr const char* sin_asiento =
    "Este documento no tiene asiento: estará en el libro de IVA, pero no en la contabilidad. ¿Desea salvarlo "
    "así?\r\n\r\nLas cuentas de cada tipo se eligen en Configuración > Tipos de documentos.";

}  // namespace

// Each case stores some earlier entries, then types an opening of 700 for May, debiting `cuenta`
// and crediting 301001. The question must depend on what those accounts already hold and on
// whether they were closed, not merely on an earlier opening.
TEST_F(Revision, una_apertura_que_duplica_los_saldos_se_pregunta) {
  // `cierre` mirrors `apertura` line by line, so both together leave each account at 0: 700 - 700
  // for 101001 and -700 + 700 for 301001.
  const std::vector<Line> apertura{{"101001", 700}, {"301001", -700}},
      cierre{{"101001", -700}, {"301001", 700}};
  // `abril` puts an entry in the month before the one being opened, and `mayo` on the first day of
  // that month. Several cases differ only in this.
  const QDate abril(2024, 4, 30), mayo(2024, 5, 1);
  const struct {
    const char* caso;
    std::function<void()> antes;
    const char* cuenta;
    bool se_pregunta;
  } casos[] = {
      {"the first one", [] {}, "101001", false},
      {"another one on the same day", [&] { asentar("APE", "1", mayo, apertura); }, "101001", false},
      {"typed again", [&] { asentar("APE", "1", abril, apertura); }, "101001", true},
      {"typed again after some was spent",
       [&] {
         asentar("APE", "1", abril, apertura);
         // The balance is now 700 - 400 = 300. The question must still come, so it can't rely on
         // finding the same amount that is being typed.
         asentar("PDA", "1", abril, {{"101001", -400}, {"601002", 400}});
       },
       "101001", true},
      {"an account that was forgotten", [&] { asentar("APE", "1", abril, apertura); }, "102001", false},
      {"all accounts were closed before",
       [&] {
         asentar("APE", "1", abril, apertura);
         asentar("CIE", "1", abril, cierre);
       },
       "101001", false},
      {"all accounts were closed before an invoice of that month came",
       [&] {
         asentar("APE", "1", abril, apertura);
         asentar("CIE", "1", abril, cierre);
         // After the closing, this leaves 600 in 101001. A balance other than zero is therefore no
         // sufficient reason to ask once the accounts were closed.
         asentar("PDA", "1", abril, {{"101001", 600}, {"301001", -600}});
       },
       "101001", false},
      {"cash was withdrawn with the type for closings",
       [&] {
         asentar("APE", "1", abril, {{"102001", 700}, {"301001", -700}});
         // This entry has the closing type but doesn't touch 102001, which keeps its 700. The mere
         // presence of a closing entry must not silence the question.
         asentar("CIE", "1", abril, {{"101001", -50}, {"301002", 50}});
       },
       "102001", true},
      {"closed on the same day",
       [&] {
         asentar("APE", "1", abril, apertura);
         // At the end of April 101001 still has 700, and only the closing of 1 May brings it to 0.
         // A check that looked at April alone would ask here.
         asentar("CIE", "1", mayo, cierre);
       },
       "101001", false},
      {"closed on the same day, in a month that has other entries",
       [&] {
         asentar("APE", "1", abril, apertura);
         asentar("PDA", "1", mayo, {{"101001", 50}, {"301001", -50}});
         // With the other entry of that day, 700 + 50 - 700 leaves 50 in 101001, and still nothing
         // is asked.
         asentar("CIE", "1", mayo, cierre);
       },
       "101001", false},
      {"the wrong one was reversed",
       [&] {
         asentar("APE", "1", abril, apertura);
         // A reversal is recognized by its state, not by its type: it is another APE, but its
         // lines take away the 700 of the first one.
         asentar("APE", "2", mayo, cierre, {{"estado_del_documento", "3"}});
       },
       "101001", false},
      {"something else was entered and reversed on the same day",
       [&] {
         asentar("PDA", "1", mayo, cierre);
         // The two entries cancel out, -700 + 700, and the second names the first as PDA-1, its
         // type and number.
         asentar("PDA", "2", mayo, apertura,
                 {{"estado_del_documento", "3"}, {"idf_documento_anulacion", "PDA-1"}});
       },
       "101001", false},
  };
  Connection& bd = oficina.otra_estacion();
  for (const auto& [caso, antes, cuenta, se_pregunta] : casos) {
    SCOPED_TRACE(caso);
    // The cases share one database. Without this, the balances left by one case would decide
    // whether the next one is asked.
    for (const char* tabla : {"detalles_de_diario", "documentos_contables"})
      bd.execute(QString("DELETE FROM %1").arg(tabla));
    antes();
    // Makes the deletions and the new entries visible to the window, which uses another
    // connection. A commit that succeeds returns a false value, hence ASSERT_FALSE here and in the
    // other tests.
    ASSERT_FALSE(bd.commit());
    // Counted after the earlier entries are stored, so that any difference comes from the save
    // alone.
    const int habia = oficina.filas("documentos_contables");
    Ventana hoja = abrir("APE").tecla(Key::F4).escribir("descripcion", "Apertura");
    hoja.escribir("valor", "700").tecla(Key::Enter);
    hoja.linea(cuenta).debe("700");
    hoja.linea("301001").haber("700");
    // The answer must be waiting before F11, because the question appears while the key is being
    // handled.
    if (se_pregunta) oficina.elegir("No");
    hoja.tecla(Key::F11);
    if (se_pregunta) {
      EXPECT_EQ(oficina.pregunta(), ya_tienen_saldo);
    }
    // A refused save adds nothing, habia + 0, and a save without a question adds one document,
    // habia + 1.
    EXPECT_EQ(oficina.filas("documentos_contables"), habia + !se_pregunta);
    if (!se_pregunta) continue;
    oficina.elegir("Si");
    hoja.tecla(Key::F11);
    hoja.escribir("descripcion", "Corregida").tecla(Key::F11);  // no question: the entry is already stored
    // In the cases that ask, all earlier entries are from April, so the only document of 2024-05
    // is the one typed here.
    EXPECT_EQ(
        oficina.valor("SELECT descripcion FROM documentos_contables WHERE idf_periodo_mensual = '2024-05'"),
        "Corregida");
  }
}

// The document type of the opening entry belongs to the bank account, as its reconciliation requires. The
// type of the entry that closes all accounts usually doesn't.
TEST_F(Revision, una_apertura_que_duplica_el_saldo_del_banco_se_pregunta) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "cuentasbancarias",
         {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}, {"idf_cuenta_contable", "101002"}});
  // `signo` goes into the document type, `valor` is the total typed for April and `despues` the
  // one typed for May.
  const struct {
    const char* caso;
    int signo;
    const char *valor, *despues;
  } casos[] = {{"money in the bank", 1, "700", "700"},
               {"an overdraft", -1, "700", "700"},
               {"the same as a negative value", 1, "-700", "-700"},
               {"the balance of the bank's statement, which lacks a cheque", 1, "700", "900"}};
  for (const auto& [caso, signo, valor, despues] : casos) {
    SCOPED_TRACE(caso);
    bd.execute("DELETE FROM documentos_contables");
    bd.execute(
        "UPDATE documentos SET idf_cuentabancaria = 'B', signo_contable = :signo, "
        "idf_cuenta_contable_docto = '101002' WHERE id_documento = 'APE'",
        signo);
    ASSERT_FALSE(bd.commit());
    // The sign of the type and that of the typed value are combined: 1 * 700 = 700 is money in the
    // bank, while -1 * 700 and 1 * -700 both give an overdraft of -700.
    const int saldo = signo * QString(valor).toInt();
    // Types only the total and the line of 301001. The line of the bank's account isn't typed,
    // because it follows from the type and the total.
    const auto abrir_cuentas = [&](const char* mes, const QString& importe) {
      Ventana hoja = abrir("APE", mes).tecla(Key::F4).escribir("valor", importe).tecla(Key::Enter);
      // The other side of the entry depends on the balance: 700 is credited to 301001, and -700 is
      // debited to it. The minus sign is removed because the column already tells the side.
      hoja.linea("301001").escribir(saldo > 0 ? "haber" : "debe", QString(importe).remove(u'-'));
      hoja.tecla(Key::F11);
    };
    abrir_cuentas("Abril de 2024", valor);
    EXPECT_EQ(oficina.filas("documentos_contables"), 1);  // nothing was asked
    // Brings 101002 back to 0, for example 700 - 700. The question is expected all the same, and
    // with a text of its own about the bank account.
    asentar("CIE", "1", {2024, 4, 30}, {{"101002", -saldo}, {"301001", saldo}});
    ASSERT_FALSE(bd.commit());
    oficina.elegir("Si");
    // In the last case 900 is typed where 700 was before, so the question doesn't need equal
    // amounts.
    abrir_cuentas("Mayo de 2024", despues);
    EXPECT_TRUE(oficina.pregunta().texto.startsWith("La cuenta bancaria ya tiene un saldo"));
  }
}

// The income statement leaves out closing entries, so an adjustment would be missing there.
TEST_F(Revision, un_ajuste_con_un_tipo_de_cierre_se_pregunta) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("UPDATE cuentas_contables SET idf_tipo_de_cuenta = '0003' WHERE cuenta = '201003'");
  // Gives 101001 a balance of 400, which is exactly what the case with all accounts later credits
  // to it. A cash account that is emptied this way is no reason for the question about cash
  // either.
  write_entry(bd, "PDA", "1", {2024, 1, 1}, {{"101001", 400}, {"301001", -400}});
  ASSERT_FALSE(bd.commit());
  // `tambien` is an optional third line. A null pointer means that the entry has just two.
  const struct {
    const char* caso;
    const char *tipo, *debe, *haber, *tambien;
    bool se_pregunta;
  } casos[] = {{"final inventory", "CIE", "101005", "501001", nullptr, true},
               {"depreciation", "CIE", "601003", "201003", nullptr, true},
               {"the year's profit", "CIE", "401001", "301002", nullptr, false},
               {"all accounts, against one of results", "CIE", "601003", "101005", "101001", false},
               {"with another type", "PDA", "101005", "501001", nullptr, false}};
  for (const auto& [caso, tipo, debe, haber, tambien, se_pregunta] : casos) {
    SCOPED_TRACE(caso);
    const int habia = oficina.filas("documentos_contables");
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("descripcion", "Al 31 de diciembre");
    hoja.linea(debe).debe("700");
    // The credits must add up to the debit of 700 in both forms: 700 alone, or 300 here and 400 in
    // the third line.
    hoja.linea(haber).haber(tambien ? "300" : "700");
    if (tambien) hoja.linea(tambien).haber("400");
    if (se_pregunta) oficina.elegir("No");
    hoja.tecla(Key::F11);
    // Compares both ways: the question must come where it is expected, and must not come in the
    // other cases.
    EXPECT_EQ(oficina.pregunta().texto.startsWith("Este asiento de cierre lleva activos"), se_pregunta);
    EXPECT_EQ(oficina.filas("documentos_contables"), habia + !se_pregunta);
    // The refused entry is still unsaved in the window, so closing it needs an answer too.
    if (se_pregunta) oficina.elegir("Si");
    hoja.cerrar();
  }
}

// A closing entry that leaves cash may be a payment with the wrong type. The balance sheet would mistake it
// for the closing of all accounts.
TEST_F(Revision, un_asiento_de_cierre_que_deja_efectivo_se_pregunta) {
  // No account has a balance yet, as when the books begin.
  Ventana apertura = abrir("CIE").tecla(Key::F4).escribir("descripcion", "Saldos de apertura");
  apertura.linea("101001").debe("1000");
  apertura.linea("301001").haber("1000");
  oficina.elegir("No");
  apertura.tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("Este asiento de cierre lleva efectivo"));
  oficina.elegir("Si");
  apertura.cerrar();

  Connection& bd = oficina.otra_estacion();
  // Leaves 1000 in 101001 and 500 in 101002. The cases below withdraw all or part of these two
  // balances.
  write_entry(bd, "PDA", "1", {2024, 1, 1}, {{"101001", 1000}, {"101002", 500}, {"301001", -1500}});
  ASSERT_FALSE(bd.commit());
  // With 700 and 500, 300 stay in 101001. With 1000 alone, 500 stay in 101002. With 1000, 300 and
  // 200 both reach 0, so the lines of one account must be added up before comparing. This case is
  // last because it is saved and empties the accounts the others need.
  const struct {
    const char *caja, *banco, *otra_vez;
    bool se_pregunta;
  } casos[] = {{"700", "500", "", true}, {"1000", "", "", true}, {"1000", "300", "200", false}};
  for (const auto& [caja, banco, otra_vez, se_pregunta] : casos) {
    SCOPED_TRACE(caja);
    const int habia = oficina.filas("documentos_contables");
    Ventana hoja = abrir("CIE").tecla(Key::F4).escribir("descripcion", "Al 31 de diciembre");
    // An empty text converts to 0, so the debit equals the credits in each case, such as 1000 +
    // 300 + 200 = 1500.
    hoja.linea("301001").debe(
        QString::number(QString(caja).toInt() + QString(banco).toInt() + QString(otra_vez).toInt()));
    hoja.linea("101001").haber(caja);
    // An empty amount means no line at all. A line without an amount would bring up a different
    // question.
    for (const char* cantidad : {banco, otra_vez})
      if (*cantidad) hoja.linea("101002").haber(cantidad);
    if (se_pregunta) oficina.elegir("No");
    hoja.tecla(Key::F11);
    EXPECT_EQ(oficina.pregunta().texto.startsWith("Este asiento de cierre lleva efectivo"), se_pregunta);
    EXPECT_EQ(oficina.filas("documentos_contables"), habia + !se_pregunta);
    if (se_pregunta) oficina.elegir("Si");
    hoja.cerrar();
  }
}

// When the user types the total, the program adds the missing lines, so the save asks for the total first.
TEST_F(Revision, un_total_que_falta_se_pide_antes_que_el_cuadre) {
  oficina.otra_estacion().execute("UPDATE documentos SET requiere_valor = 'S' WHERE id_documento = 'CRE'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("numero", "7").escribir("nit", "0-0");
  hoja.linea("601002").debe("500");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"Valor\". Este tipo de documento lo requiere.");
  responder(Key::Subtract);
  // Only 500 was debited by hand. The rest of the entry for 560 is left to the program, and the
  // save succeeds only if it balances.
  hoja.teclear("560").tecla(Key::Enter).tecla(Key::F11);  // the cursor is in the total
  // The argument may carry a WHERE clause after the table, so this counts only the documents with
  // the new total.
  EXPECT_EQ(oficina.filas("documentos_contables WHERE valor = 560"), 1);
}

// Imported companies may bring types of sales that are in no VAT book.
TEST_F(Revision, una_venta_que_no_va_a_los_libros_de_iva_no_pide_lo_que_ellos_muestran) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("UPDATE documentos SET forma_que_afecta_iva = '4', usa_nombre = '2' WHERE id_documento = 'VEN'");
  ASSERT_FALSE(bd.commit());
  const int habia = oficina.filas("documentos_contables");
  Ventana hoja = abrir("VEN").tecla(Key::F4);
  responder(Key::Subtract);
  hoja.escribir("valor", "112").tecla(Key::Enter).tecla(Key::F11);
  // The sale has no NIT. A document meant for the VAT books would be asked about that, but this
  // one isn't.
  EXPECT_EQ(oficina.pregunta(), "");
  EXPECT_EQ(oficina.filas("documentos_contables"), habia + 1);
  EXPECT_EQ(hoja.tecla(Key::F4).escribir("nit", "CF").tecla(Key::Enter).celda("nombre"), "");

  // A sale that is in no VAT book can only be in the ledger, so the save asks if it has no entry.
  bd.execute(
      "UPDATE documentos SET idf_cuenta_contable_docto = NULL, idf_cuenta_contable_iva = NULL, "
      "idf_cuenta_contable_complemento = NULL WHERE id_documento = 'VEN'");
  ASSERT_FALSE(bd.commit());
  // The question must be the same with and without a NIT, because the NIT matters only for the
  // books this sale isn't in.
  for (const char* nit : {"", "CF"}) {
    SCOPED_TRACE(nit);
    Ventana otra = abrir("VEN").tecla(Key::F4);
    responder(Key::Subtract);
    otra.escribir("nit", nit).escribir("valor", "112").tecla(Key::Enter);
    oficina.elegir("No");
    otra.tecla(Key::F11);
    EXPECT_EQ(oficina.pregunta(), "El documento no tiene asiento. ¿Desea salvarlo así?");
    // Still only the sale saved at the start of the test.
    EXPECT_EQ(oficina.filas("documentos_contables"), habia + 1);
    oficina.elegir("No");
    otra.cerrar();
  }
}

// The missing NIT and the missing entry are reported one after the other: while both are missing,
// one question covers both, and once the NIT is typed, a second one is about the entry alone.
TEST_F(Revision, una_compra_sin_cuentas_no_queda_fuera_de_la_contabilidad_sin_una_pregunta) {
  Connection& bd = oficina.otra_estacion();
  bd.execute(
      "UPDATE documentos SET idf_cuenta_contable_docto = NULL, idf_cuenta_contable_iva = NULL, "
      "idf_cuenta_contable_complemento = NULL WHERE id_documento = 'CRE'");
  ASSERT_FALSE(bd.commit());
  const int habia = oficina.filas("documentos_contables");
  Ventana hoja = abrir("CRE").tecla(Key::F4);
  responder(Key::Subtract);
  hoja.escribir("numero", "7").escribir("valor", "1120").tecla(Key::Enter);
  oficina.elegir("No");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.pregunta(),
            "Sin NIT, el documento no estará en los libros de IVA, y sin asiento tampoco en la contabilidad. "
            "¿Desea salvarlo así?\r\n\r\nAl consumidor final se le vende con el NIT CF.");
  oficina.elegir("No");
  // Answering No left the cursor in the field that caused the question, so the test types without
  // a click. The second No, given just before, is for the question this save raises.
  hoja.teclear("0-0").tecla(Key::F11);  // the cursor is in the NIT
  EXPECT_EQ(oficina.pregunta(), sin_asiento);
  EXPECT_EQ(oficina.filas("documentos_contables"), habia);
  // This time the cursor goes to the lines of the entry, since those are what is missing now.
  EXPECT_TRUE(hoja.texto("st_campo").startsWith("det.")) << hoja.texto("st_campo").toStdString();

  // Once the user has saved a purchase without an entry, he isn't asked about the next ones, even in June.
  oficina.elegir("Si");
  hoja.tecla(Key::F11).tecla(Key::F4);
  total(hoja, "560");
  hoja.tecla(Key::F11);
  Ventana junio = abrir("CRE", "Junio de 2024").tecla(Key::F4);
  total(junio, "560");
  junio.tecla(Key::F11);
  // Three documents: the one for 1120, and one for 560 in each month. No answer was prepared for
  // the last two.
  EXPECT_EQ(oficina.filas("documentos_contables"), habia + 3);
}

// Once December is closed, the closing month may be the only open one.
TEST_F(Revision, una_factura_en_el_mes_de_cierre_se_pregunta) {
  write_closing_month(oficina.otra_estacion());
  ASSERT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CRE", "Cierre de 2024").tecla(Key::F4).escribir("nit", "0-0").escribir("numero", "7");
  total(hoja, "1120");
  oficina.elegir("No");
  hoja.tecla(Key::F11);
  EXPECT_EQ(
      oficina.pregunta(),
      "En Cierre de 2024, el documento no estará en el libro de IVA de diciembre. ¿Desea salvarlo "
      "así?\r\n\r\nSi debe estar ahí, se ingresa en diciembre. Un mes cerrado se abre de nuevo en Procesos > "
      "Cierre mensual.");
  oficina.elegir("Si");
  // The comment changes a document that is already stored. No second answer is waiting, so the
  // save must go through without asking.
  hoja.tecla(Key::F11).escribir("comentario", "Tarde").tecla(Key::F11);  // is asked only once
  EXPECT_EQ(oficina.filas("documentos_contables WHERE descripcion_larga = 'Tarde'"), 1);

  // An adjustment of this type has nothing to do with the VAT book of December, so the closing
  // month alone is no reason to ask.
  Ventana ajuste = abrir("PDA", "Cierre de 2024").tecla(Key::F4).escribir("valor", "10");
  ajuste.linea("601001").debe("10");
  ajuste.linea("101001").haber("10");
  ajuste.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables"), 2);
}

// With one Enter too many, the number is skipped, and the VAT book would show none.
TEST_F(Revision, una_factura_sin_numero_se_pregunta) {
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  responder(Key::Subtract);
  hoja.escribir("valor", "1120").tecla(Key::Enter);
  oficina.elegir("No");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.pregunta(),
            "Este tipo de documento requiere lo que aquí falta: Numero. ¿Desea salvarlo así?\r\n\r\n"
            "El libro de IVA lo mostraría sin número.");
  hoja.teclear("7").tecla(Key::F11);  // the cursor is in the number
  EXPECT_EQ(oficina.filas("documentos_contables WHERE numero = '7'"), 1);

  // The additional fields set the number to null although 8 is passed, which gives a stored
  // document without a number.
  asentar("CRE", "8", {2024, 5, 3}, {{"601002", 100}, {"201001", -100}},
          {{"numero", null}, {"idf_nit", "0-0"}, {"valor", 100}, {"descripcion", "Renta"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  // Chooses the document by its description in the list that the button opens, so it has to be
  // given before the button is pressed.
  oficina.elegir("Renta");
  // This document was stored without a number, so nothing is asked.
  hoja.pulsar("Recuperar").escribir("comentario", "Mayo").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables WHERE descripcion_larga = 'Mayo'"), 1);
}

// This type has neither a bank nor an account for the total, so its `signo_contable` is empty. The save must
// still compare the total with the entry.
TEST_F(Revision, una_planilla_que_conserva_el_total_de_otro_mes_se_pregunta) {
  EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE documentos SET signo_contable = NULL WHERE id_documento = 'PDA'"));
  // The entry itself balances, 12000 = 600 + 11400, so only the total of 10000 can cause the
  // question.
  Ventana hoja = abrir("PDA").tecla(Key::F4).escribir("valor", "10000");
  hoja.linea("601001").debe("12000");
  hoja.linea("201003").haber("600");
  hoja.linea("101001").haber("11400");
  oficina.elegir("No");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.pregunta(),
            "El asiento suma 12,000.00 y el valor del documento es 10,000.00. ¿Desea salvarlo así?");
  // 11400 isn't the sum of 12000 either, but it is the amount credited to 101001, and the save
  // accepts it without a question.
  hoja.escribir("valor", "11400").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables"), 1);
}

// What can't be saved is refused before any question. If the user himself answers No, that isn't reported as
// an error.
TEST_F(Revision, lo_que_se_rechaza_no_se_pregunta) {
  EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE documentos SET requiere_referencia = 'S' WHERE id_documento = 'PDA'"));
  Ventana hoja = abrir("PDA").tecla(Key::F4).escribir("descripcion", "Ajuste");
  hoja.linea("601002").debe("5");
  // The reference is missing as well, but the entry of 5 against nothing can't be saved, so the
  // message about it must come first and no answer is prepared.
  hoja.tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("El asiento contable no cuadra"));
  hoja.linea("101001");
  hoja.tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("El asiento contable no cuadra"));
  hoja.tecla(Key::F5);                // the cursor is where the amount is missing
  oficina.elegir("Si").elegir("No");  // agrees to save, but not without a reference
  // F4 starts a new document, which first offers to save this one. As that save is refused, the
  // window must keep the document, as the next two checks show, instead of clearing it.
  hoja.clic("fecha").tecla(Key::F4);
  EXPECT_EQ(hoja.texto("st_campo"), "docto.referencia");
  EXPECT_EQ(hoja.celda("descripcion"), "Ajuste");
  // The reference is still missing, but a type that no longer exists prevents the save altogether,
  // so an error is expected here and not the question.
  EXPECT_FALSE(
      oficina.otra_estacion().execute_and_commit("DELETE FROM documentos WHERE id_documento = 'PDA'"));
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "El tipo de documento ya no existe.");
  oficina.elegir("Si");
  hoja.cerrar();
}

// Before each of these saves, the program reads something to find out whether it must ask the user, such as
// earlier purchases or balances. If it can't read this, it must not save.
TEST_F(Revision, lo_que_no_se_pudo_leer_no_responde_a_ninguna_pregunta) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "cuentasbancarias", {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}});
  bd.execute("UPDATE documentos SET idf_cuentabancaria = 'B' WHERE id_documento = 'PAG'");
  bd.execute(
      "UPDATE documentos SET idf_cuenta_contable_docto = NULL, idf_cuenta_contable_iva = NULL, "
      "idf_cuenta_contable_complemento = NULL WHERE id_documento = 'CRE'");
  bd.execute("UPDATE documentos SET signo_cxp = -1 WHERE id_documento = 'CHQ'");
  bd.execute("UPDATE documentos SET requiere_referencia = 'S' WHERE id_documento = 'PDA'");
  bd.execute("UPDATE cuentas_contables SET idf_tipo_de_cuenta = '0001' WHERE cuenta = '201003'");
  // With an earlier purchase that has no entry, the next one is saved without a question. The save
  // learns this by reading, and that reading is what must not fail unnoticed.
  asentar("CRE", "8", {2024, 5, 3}, {}, {{"idf_nit", "0-0"}, {"valor", 100}});
  asentar("PAG", "9", {2024, 5, 3}, {{"201001", 100}, {"101002", -100}},
          {{"valor", 100}, {"descripcion", "Pagado"}});
  ASSERT_FALSE(bd.commit());
  const struct {
    const char* tipo;
    std::function<void(Ventana&)> ingresar;
  } casos[] = {{"CRE", [&](Ventana& hoja) { total(hoja.tecla(Key::F4), "560"); }},
               {"APE",
                [&](Ventana& hoja) {
                  hoja.tecla(Key::F4).escribir("valor", "560");
                  hoja.linea("101001").debe("560");
                  hoja.linea("301001").haber("560");
                }},
               {"CHQ",
                [&](Ventana& hoja) {
                  total(hoja.tecla(Key::F4).escribir("nit", "0-0"), "560");
                  // Divides the debit of 560 between two accounts, 500 here and 60 in 201003, so
                  // the entry still balances.
                  hoja.clic("debe", 2).teclear("500").tecla(Key::Enter);
                  hoja.linea("201003").debe("60");
                }},
               {"PDA",
                [&](Ventana& hoja) {
                  hoja.tecla(Key::F4).escribir("valor", "560");
                  hoja.linea("601002").debe("560");
                  hoja.linea("101001").haber("560");
                  // Changed after the window was opened and the entry typed. The final save asks
                  // nothing only if it reads the requirement again and finds that it was lifted.
                  EXPECT_FALSE(bd.execute_and_commit("UPDATE documentos SET requiere_referencia = 'N'"));
                }},
               {"PAG", [&](Ventana& hoja) {
                  // This case changes a stored document from 100 to 560, so a successful save also
                  // raises the count of documents with 560 by one.
                  oficina.elegir("Pagado");
                  total(hoja.pulsar("Recuperar"), "560");
                }}};
  for (const auto& [tipo, ingresar] : casos) {
    Ventana hoja = abrir(tipo);
    ingresar(hoja);
    hoja->findChild<DataWindow*>("dw_2")->take_focus();  // adds the empty line at the end
    const int guardados = oficina.filas("documentos_contables WHERE valor = 560");
    const std::string estaba = todo(hoja);
    // Makes the first statement of the save fail, then the second, and so on, until a save runs
    // with none failing. If a save needs five statements, steps 1 to 5 fail and step 6 stores the
    // document. `fallo` starts at 1 only to enter the loop.
    for (int paso = 1, fallo = 1; fallo; ++paso) {
      {
        // Acts on the program's own connection. The inner block ends it before the checks, whose
        // queries must not be the ones that fail.
        const FailingStatement falla(conexionbd.of_bd(), paso);
        hoja.tecla(Key::F11);
        fallo = falla.has_failed();
      }
      EXPECT_EQ(oficina.mensaje().texto, fallo ? "El disco está lleno." : "") << tipo << " " << paso;
      EXPECT_EQ(oficina.filas("documentos_contables WHERE valor = 560"), guardados + !fallo)
          << tipo << " " << paso;
      // A failed save must leave values and row states untouched, so that the next step starts
      // from the same sheet. The successful one must change them.
      EXPECT_EQ(todo(hoja) == estaba, bool(fallo)) << tipo << " " << paso;
    }
  }
}

// An invoice that is spoiled on paper can be annulled without a total, even if its type requires one.
TEST_F(Revision, una_factura_danada_se_anula_con_su_nit_y_su_numero) {
  EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE documentos SET requiere_valor = 'S', requiere_nit = 'S', requiere_referencia = 'S'"));
  const char* anular = "Anulación por reducción cero";
  Ventana hoja = abrir("VEN").tecla(Key::F4).pulsar(anular);
  EXPECT_EQ(
      oficina.mensaje(),
      "No puedo anular  un documento que no ha sido grabado. Escriba antes su número, o sálvelo con F11.");
  oficina.elegir("No");
  // With a number, the document can be saved by the annulment itself. Now the missing NIT is asked
  // about, and No leaves the cursor there.
  hoja.escribir("numero", "15").pulsar(anular);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("Sin NIT"));
  oficina.elegir("Si");
  hoja.teclear("CF").pulsar(anular).tecla(Key::F11);  // the cursor is in the NIT
  EXPECT_EQ(hoja.celda("compute_estado"), "ANULADO   Reducción a cero");

  // The second invoice is annulled after its total was typed.
  responder(Key::Enter);
  hoja.tecla(Key::F4).escribir("nit", "CF").escribir("numero", "16").escribir("valor", "112");
  oficina.elegir("Si");
  hoja.tecla(Key::Enter).pulsar(anular).tecla(Key::F11);
  // Both must end with a total of 0, although 112 was typed for number 16.
  EXPECT_EQ(oficina.filas("documentos_contables WHERE estado_del_documento = '2' AND valor = 0 "
                          "AND idf_nit = 'CF' AND numero IN ('15', '16')"),
            2);
  // The lines that came from the total of 112 must be gone too: an annulled invoice has no entry.
  EXPECT_EQ(oficina.filas("detalles_de_diario"), 0);
}

// Each entry has a line with 0.00, which a successful save would remove. A refused save must leave even this
// line.
TEST_F(Revision, lo_que_no_se_salva_queda_como_estaba) {
  // Sets all months at once from the other station, "N" to close and "S" to open, so the window
  // isn't told and the save has to find out.
  const auto cerrar_mes = [&](const char* abierto) {
    EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
        QString("UPDATE periodos_mensuales SET periodo_abierto = '%1'").arg(abierto)));
  };
  // Each case has one defect: credits of 90 against debits of 100, a total of 70 for an entry of
  // 100, a line without an amount, or a month closed meanwhile. `sigue_en` is the field where the
  // cursor must be afterwards.
  const struct {
    const char *caso, *valor, *haber;
    std::function<void(Ventana&)> antes;
    const char *dice, *sigue_en;
  } casos[] = {{"unbalanced", "100", "90", {}, "El asiento contable no cuadra.", "det.cuenta"},
               {"another total", "70", "100", {}, "El asiento suma 100.00", "det.cuenta"},
               {"an account without an amount", "100", "100", [](Ventana& hoja) { hoja.linea("601003"); },
                "La cuenta 6-01-003", "det.debe"},
               {"a closed month", "100", "100", [&](Ventana&) { cerrar_mes("N"); }, "El mes ya está cerrado.",
                "det.cuenta"}};
  for (const auto& [caso, valor, haber, antes, dice, sigue_en] : casos) {
    SCOPED_TRACE(caso);
    const int habia = oficina.filas("documentos_contables");
    Ventana hoja = abrir("PDA").tecla(Key::F4).escribir("valor", valor);
    hoja.linea("601002").debe("100");
    hoja.linea("601001").debe("0");
    hoja.linea("101001").haber(haber);
    // The first two cases have an empty function here, and calling that would throw.
    if (antes) antes(hoja);
    // Takes over the text still being edited. Otherwise F11 would do it after the snapshot, and
    // the comparison would show a change the save didn't make.
    hoja->findChild<DataWindow*>("dw_2")->accept();
    const std::string estaba = todo(hoja);
    // The second attempt must end like the first, which shows that a refused save leaves nothing
    // behind that alters the next one.
    for (int veces = 0; veces < 2; ++veces) {
      // The name of the case decides: "another total" and "an account without an amount" are
      // questions, while "unbalanced" and "a closed month" are plain messages. A new or renamed
      // case must respect this prefix.
      const bool se_pregunta = QString(caso).startsWith("an");
      if (se_pregunta) oficina.elegir("No");
      hoja.tecla(Key::F11);
      EXPECT_TRUE((se_pregunta ? oficina.pregunta() : oficina.mensaje()).texto.startsWith(dice));
      EXPECT_EQ(todo(hoja), estaba);
      EXPECT_EQ(hoja.texto("st_campo"), sigue_en);
    }
    // Opens the months again, or the cases after a closed one would be refused for the wrong
    // reason.
    cerrar_mes("S");
    EXPECT_EQ(oficina.filas("documentos_contables"), habia);
    oficina.elegir("Si");
    hoja.cerrar();
  }
}

// Once the user has divided the payment, the program no longer adjusts the lines to the total, not even by
// cents.
TEST_F(Revision, unos_centavos_que_el_asiento_no_lleva_se_preguntan) {
  Ventana hoja = abrir("CON").tecla(Key::F4).escribir("nit", "0-0");
  total(hoja, "1120");
  // Divides the credit by hand: 620 here and 500 in 101002 still make 1120.
  hoja.clic("haber", 1).escribir("haber", "620").tecla(Key::Enter);
  hoja.linea("101002").haber("500");
  // The lines stay at 1120 while the total becomes 1120.05. The difference of 0.05 must stop the
  // save until the user agrees, and with No nothing is stored.
  total(hoja, "1120.05");
  oficina.elegir("No");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables"), 0);
  oficina.elegir("Si");
  hoja.cerrar();
}
