// Copying lines from a model: another document, or the template of a NIT.
#include <QApplication>

#include "app/conexiones.h"
#include "tests/journal/con_impuestos.h"
#include "tests/support/failing_statement.h"

namespace {

// Copies lines from a model into an open document, either with the button that lists documents of
// the same type or with F7, which applies the template recorded for the NIT in empresas_cyp, and
// checks what the program does with totals, taxes, accounts and lines that the user has typed. A
// test writes the model through the second connection and commits it, fills the header, queues the
// answers to lists and questions, and then starts the copy. The entry is compared as accounts with
// signed amounts, debits positive and credits negative. Plantillas starts with one small model,
// while Copias builds on ConImpuestos and deals with document types that book totals and taxes.
// Loops delete their models or give them names of their own, because a list entry is chosen by its
// description.
class Plantillas : public Editor {
 protected:
  Plantillas() {
    // One third and two thirds of 300 don't divide evenly for many totals, so copies of this model
    // also test the rounding. Each line has a text of its own that doesn't come from the header.
    write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 4, 3},
                {{"601002", 100, "Un tercio"}, {"601003", 200, "Dos tercios"}, {"101001", -300, "Pago"}},
                {{"descripcion", "Modelo"}, {"idf_nit", "CF"}, {"secuencia_mes_fiscal", 1}});
    EXPECT_FALSE(oficina.otra_estacion().commit());
  }
  // LIST joins the rows with commas. Comparing the result with a single pair therefore also proves
  // that the company has no second template.
  Value plantilla() {
    return oficina.valor(
        "SELECT LIST(idf_nit || ' ' || idf_documento_contable) FROM empresas_cyp "
        "WHERE idf_empresa = '0000000001'");
  }
};

using Copias = ConImpuestos;

}  // namespace

TEST_F(Plantillas, las_lineas_copiadas_siguen_el_valor_que_se_esta_tecleando) {
  Ventana hoja = abrir("PDA");
  hoja.tecla(Key::F4);
  // The total is still being typed when the button is pressed, since no Enter follows it. The copy
  // must accept it first, and otherwise the lines would keep the amounts of 300.
  teclear(hoja, {"03/05/2024", "CF", "", "8", "", "Copia"}).teclear("100");
  oficina.elegir("Modelo");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  // 100 of 300 gives 33.33 and 66.67, which together match the credit of 100 to the cent.
  EXPECT_EQ(lineas(hoja), QStringList({"601002 33.33", "601003 66.67", "101001 -100.00"}));
}

// January's payroll is copied for February.
TEST_F(Plantillas, las_lineas_copiadas_no_hablan_del_otro_mes) {
  // In a PDA the line's text is the header's description alone, in a FAC it also has the NIT and
  // the number. Both forms must be recognised as coming from the model's header.
  for (const auto& [tipo, texto] :
       {std::pair("PDA", "Planilla de enero"), {"FAC", "[CF] (9) Planilla de enero"}})
    write_entry(oficina.otra_estacion(), tipo, "9", {2024, 4, 30},
                {{"601001", 100, texto}, {"101001", -100, "Con cheque"}},
                {{"descripcion", "Planilla de enero"}, {"idf_nit", "CF"}, {"secuencia_mes_fiscal", 9}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  for (const auto& [tipo, texto] :
       {std::pair("PDA", "Planilla de febrero"), {"FAC", "[CF] (10) Planilla de febrero"}}) {
    // The new number is 10, so the copied text must change from (9) to (10) together with the
    // month.
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "CF").escribir("numero", "10");
    hoja.escribir("descripcion", "Planilla de febrero");
    oficina.elegir("Planilla de enero");
    hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
    const DataWindow& copiadas = *hoja->findChild<DataWindow*>("dw_2");
    EXPECT_EQ(copiadas.get(1, "descripcion"), texto);
    // This text isn't derived from the model's header, so it is copied as it is.
    EXPECT_EQ(copiadas.get(2, "descripcion"), "Con cheque");
  }
}

TEST_F(Plantillas, lo_que_falta_se_teclea_detras_de_lo_copiado) {
  Ventana hoja = abrir("PDA");
  hoja.tecla(Key::F4);
  // The total equals that of the model, so the copied amounts stay 100, 200 and -300 and what is
  // left for F5 is easy to follow.
  hasta_las_lineas(hoja, {"03/05/2024", "CF", "", "8", "", "Copia", "300", ""});
  hoja.teclear("601001").tecla(Key::Enter).tecla(Key::Enter).teclear("50").tecla(Key::Enter);
  // The first answer chooses the model in the list, the second one keeps the typed line, and the
  // copied lines go behind it.
  oficina.elegir("Modelo").elegir("No");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  // Only the first line of the question is compared. Behind the line break it names the document
  // from which the lines come.
  EXPECT_EQ(oficina.pregunta().texto.section("\r\n", 0, 0),
            "El asiento ya tiene líneas. ¿Desea que las copiadas tomen su lugar?");
  // The cursor must already wait in the empty line behind the copy. F5 then finds 50 + 100 + 200 -
  // 300 = 50 too much in debit, and credits 101002 with it.
  hoja.teclear("101002").tecla(Key::Enter).tecla(Key::Enter).tecla(Key::F5).tecla(Key::F11);
  EXPECT_EQ(lineas(hoja), QStringList({"601001 50.00", "601002 100.00", "601003 200.00", "101001 -300.00",
                                       "101002 -50.00"}));
}

TEST_F(Plantillas, la_plantilla_de_un_nit_agrega_las_cuentas_que_faltan) {
  // The same NIT has a template in another company. It must neither be applied here nor be changed
  // when this company gets its own.
  insert(oficina.otra_estacion(), "empresas_cyp",
         {{"idf_empresa", "otra"}, {"idf_nit", "CF"}, {"idf_documento_contable", "de otra empresa"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  // The window is opened in April because the model has a date of that month.
  Ventana hoja = abrir("PDA", "Abril de 2024");
  oficina.elegir("Modelo");
  hoja.pulsar("Recuperar").tecla(Key::F7, Key::Shift);
  EXPECT_EQ(oficina.mensaje(), "He creado una plantilla en base a este documento para el NIT [CF] ");
  EXPECT_EQ(plantilla(), "CF PDA-7");
  // Pressing it again for the same document must leave the row as it is and just say so.
  hoja.tecla(Key::F7, Key::Shift);
  EXPECT_EQ(oficina.mensaje(), "Este documento ya es la plantilla del NIT [CF].");

  hoja.tecla(Key::F4);
  hasta_las_lineas(hoja, {"03/04/2024", "CF", "", "8", "", "Otra", "150", ""});
  // The template's 601002 would get half of 100 for a total of 150, which is what the user has
  // typed. F7 sees that the account is there and adds the other two.
  hoja.teclear("601002").tecla(Key::Enter).tecla(Key::Enter).teclear("50").tecla(Key::Enter);
  hoja.tecla(Key::F7);
  // The filter keeps the texts with a decimal point, so lines without an amount drop out of the
  // comparison.
  EXPECT_EQ(lineas(hoja).filter(".").join(", "), "601002 50.00, 601003 100.00, 101001 -150.00");
}

// The document type books all purchases on merchandise, but the model names the right accounts. So the
// model's lines replace those that the program wrote for the total, and get the taxes of the new document.
// The user isn't asked, because he typed none of the replaced lines.
TEST_F(Plantillas, las_lineas_toman_el_lugar_de_las_del_total) {
  Connection& otra = oficina.otra_estacion();
  // Each case has the same new total of 1120, which contains 120 of VAT and leaves 1000 for the
  // expense. The model gives the proportions, not the amounts. In case 1, scaling 29.76 by 1120 /
  // 33.33 would give 1000.03, but the expense gets the exact rest. In case 2, three equal lines
  // share 1000 as 333.33, 333.33 and 333.34. In case 3, 150 and 50 become 750 and 250. Case 4 has
  // no account besides the total and the VAT, so there is nothing to take over.
  const struct {
    const char* numero;
    std::vector<Line> lineas;
    const char* asiento;  // the expected entry; "" if copying the model changes nothing
  } casos[] = {
      {"1",
       {{"201001", "-33.33"}, {"101004", "3.57"}, {"601002", "29.76"}},
       "201001 -1120.00, 101004 120.00, 601002 1000.00"},
      {"2",
       {{"201001", -336}, {"601002", 100}, {"601003", 100}, {"601001", 100}, {"101004", 36}},
       "201001 -1120.00, 601002 333.33, 601003 333.33, 601001 333.34, 101004 120.00"},
      {"3",
       {{"201001", -224}, {"101005", 150}, {"601002", 50}, {"101004", 24}},
       "201001 -1120.00, 101005 750.00, 601002 250.00, 101004 120.00"},
      {"4", {{"201001", -112}, {"101004", 112}}, ""},
      {"5",  // the model has no VAT and was paid in cash: the user is asked for the account of the total
       {{"101001", -500}, {"601002", 500}},
       "101001 -1120.00, 101004 120.00, 601002 1000.00"},
  };
  // Both ways of copying must give the same entry, so every case runs once with F7 and once with
  // the button.
  for (const auto& [numero, modelo, asiento] : casos)
    for (const bool con_f7 : {true, false}) {
      SCOPED_TRACE(std::string(numero) + (con_f7 ? " F7" : " copied"));
      write_entry(otra, "COM", numero, {2024, 4, 3}, modelo,
                  {{"idf_nit", "CF"}, {"serie", "Z"}, {"descripcion", "Modelo " + Text(numero)}});
      // Gives the model's lines the text that their own header would have produced. The copy must
      // replace it with the text of the new header, which is checked below in row 2.
      otra.execute(
          "UPDATE detalles_de_diario SET descripcion = :texto WHERE idf_documento_contable = :modelo",
          "[CF] (Z" + Text(numero) + ") Modelo " + numero, "COM-" + Text(numero));
      // UPDATE OR INSERT points the NIT's single template row to the current model, whether or not
      // an earlier pass has already created it.
      otra.execute(
          "UPDATE OR INSERT INTO empresas_cyp (idf_empresa, idf_nit, idf_documento_contable) "
          "VALUES ('0000000001', 'CF', :modelo)",
          "COM-" + Text(numero));
      EXPECT_FALSE(otra.commit());
      Ventana hoja = abrir("COM").tecla(Key::F4);
      responder(Key::Enter);
      teclear(hoja, {"03/05/2024", "CF", "A", "15", "", "Renta", "1120"});
      // The order of the queued answers is that of the dialogs: first the list of documents, which
      // F7 doesn't open, and then the question about the account of the total.
      if (!con_f7) oficina.elegir("Modelo " + QString(numero));
      if (Text(numero) == "5") oficina.elegir("Si");
      if (con_f7) {
        hoja.tecla(Key::F7);
        // F7 is silent when it has changed the lines. The message is expected just for case 4,
        // where the program's own lines stay.
        EXPECT_EQ(oficina.mensaje(),
                  *asiento ? "" : "El asiento ya tiene todas las cuentas de la plantilla.");
      } else {
        hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
      }
      EXPECT_EQ(lineas(hoja).join(", "),
                *asiento ? asiento : "201001 -1120.00, 101004 120.00, 101005 1000.00");
      EXPECT_EQ(hoja->findChild<DataWindow*>("dw_2")->get(2, "descripcion"), "[CF] (A15) Renta");
      oficina.elegir("Si");
      hoja.cerrar();
      // Removes the model by its number, so that the next pass can write the same key again and
      // its description stays unique in the list.
      EXPECT_EQ(otra.execute("DELETE FROM documentos_contables WHERE numero = :numero", numero), 1);
    }
}

TEST_F(Plantillas, una_que_no_se_puede_leer_no_se_reemplaza) {
  // The template names a document that doesn't exist. That is enough here, because the test only
  // checks that this row survives.
  insert(oficina.otra_estacion(), "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "CF"}, {"idf_documento_contable", "de antes"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA", "Abril de 2024");
  oficina.elegir("Modelo");
  hoja.pulsar("Recuperar");
  {
    // The first statement after Shift+F7 fails. A failed read mustn't be taken for "no template
    // yet", or the program would write over the old one.
    const FailingStatement falla(conexionbd.of_bd(), 1);
    hoja.tecla(Key::F7, Key::Shift);
  }
  EXPECT_EQ(oficina.mensaje(), "El disco está lleno.");
  EXPECT_EQ(plantilla(), "CF de antes");
}

TEST_F(Plantillas, nada_se_copia_cuando_no_se_pudo_preguntar) {
  Ventana hoja = abrir("PDA").tecla(Key::F4);
  hoja.linea("601001").debe("50");
  // The failure begins inside the dialog but must last beyond it, so it lives in an optional
  // outside the callback.
  std::optional<FailingStatement> falla;
  // The callback runs when the list is open. Counting statements from here leaves out those that
  // fill the list, so the number 4 depends on what the program reads after the choice.
  oficina.en_el_dialogo([&](Ventana& lista) {
    falla.emplace(conexionbd.of_bd(), 4);  // fails after the model was read, when the question is composed
    lista.elegir("Modelo");
  });
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  falla.reset();
  EXPECT_EQ(oficina.mensaje(), "El disco está lleno.");
  // If the question can't be asked, the answer isn't known, so the typed line stays and nothing is
  // added to it.
  EXPECT_EQ(lineas(hoja).join(", "), "601001 50.00");
  // The typed line has not been saved, so closing the window has to ask.
  oficina.elegir("Si");
  hoja.cerrar();
}

// The model was saved with accounts but without amounts, which the user types after copying it.
TEST_F(Plantillas, un_modelo_sin_importes_da_sus_cuentas) {
  // Zero amounts have no proportions, so the copy can't divide a total among them. It must still
  // bring the three accounts.
  write_entry(oficina.otra_estacion(), "PDA", "9", {2024, 4, 3},
              {{"601001", 0}, {"601002", 0}, {"101001", 0}},
              {{"descripcion", "Planilla"}, {"secuencia_mes_fiscal", 2}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA").tecla(Key::F4);
  oficina.elegir("Planilla");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  EXPECT_EQ(lineas(hoja), QStringList({"601001 0.00", "601002 0.00", "101001 0.00"}));
  // The total changes none of the zeros. The save then treats an entry whose lines have no amounts
  // as no entry, and the answer No keeps the document open.
  hoja.escribir("valor", "500").tecla(Key::Enter);
  oficina.elegir("No");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.pregunta(), "El documento no tiene asiento. ¿Desea salvarlo así?");

  // Row 1 gets the debit and row 3 the credit. Row 2 is left without an amount, and the save
  // removes it.
  hoja.clic("cuenta", 1).tecla(Key::Enter).tecla(Key::Enter).teclear("500").tecla(Key::Enter);
  hoja.clic("haber", 3).teclear("500").tecla(Key::F11);
  EXPECT_EQ(lineas(hoja), QStringList({"601001 500.00", "101001 -500.00"}));
}

TEST_F(Plantillas, un_documento_abierto_de_nuevo_tambien_pregunta) {
  // Two purchases with the same accounts and amounts, so the entry looks the same after the copy.
  // The test is about the question, not about the lines.
  for (const char* numero : {"1", "2"})
    write_entry(oficina.otra_estacion(), "COM", numero, {2024, 5, 3},
                {{"201001", -1120}, {"101004", 120}, {"101005", 1000}},
                {{"idf_nit", "CF"},
                 {"valor", 1120},
                 {"bienes", 1120},
                 {"serie", "Z"},
                 {"secuencia_mes_fiscal", numero},
                 {"descripcion", "Compra " + Text(numero)}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("COM");
  oficina.elegir("Compra 1");
  hoja.pulsar("Recuperar");
  // The lines of the retrieved document come from the database and not from this user's keys, but
  // replacing them still needs his consent.
  oficina.elegir("Compra 2").elegir("Si");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  EXPECT_EQ(lineas(hoja).join(", "), "201001 -1120.00, 101004 120.00, 101005 1000.00");
  // The question names the source by type, series, number, date, name and total, so that the user
  // can notice a wrong choice in the list.
  EXPECT_EQ(oficina.pregunta(),
            "El asiento ya tiene líneas. ¿Desea que las copiadas tomen su lugar?\r\n\r\nSe copian de: "
            "Factura de compra con IVA Z 2 del 03/05/2024, Consumidor final, 1,120.00");
}

// The copied lines are adapted to the new document's type, total and taxes, even if its total is typed after
// the copying.
TEST_F(Copias, lo_copiado_es_de_este_documento) {
  // In `credito` the supplier gets 1070 of 1120, because 50 are withheld, and 1000 + 120 balance
  // both. In `planilla` 1000 of wages are paid as 700, with 300 withheld. Several cases share
  // these models, with other types and totals.
  const std::vector<Line> credito{{"201001", -1070}, {"201003", -50}, {"101004", 120}, {"601002", 1000}},
      planilla{{"601001", 1000}, {"201003", -300}, {"101001", -700}};
  // `modelo` is the type of the model, `tipo` that of the new document. The first two cases show
  // the type's influence: a CON puts the total on 101001 and an NCC turns the signs round. The
  // rest is about proportions and cents. For the cheque, 10000 * 9300 / 8650 is 10751.445, which
  // would round to 10751.45, but the line gets 10751.44, because 9300.00 + 519.29 + 932.15 is
  // exactly that. For 250.01 paid in two halves, one line gets 125.00 and the other 125.01.
  const struct {
    const char* caso;
    const char* modelo;
    std::vector<Line> lineas;
    std::vector<Field> campos;
    const char *tipo, *total, *asiento;
  } casos[] = {
      {"bought on credit, and paid at once now",
       "CRE",
       credito,
       {{"valor", 1120}, {"retencion_isr", 50}},
       "CON",
       "2240",
       "101001 -2240.00, 101004 240.00, 601002 2000.00"},
      {"the credit note of the invoice",
       "CRE",
       credito,
       {{"valor", 1120}, {"retencion_isr", 50}},
       "NCC",
       "2240",
       "201001 2240.00, 101004 -240.00, 601002 -2000.00"},
      {"of a small taxpayer, for two departments",
       "CRE",
       {{"201001", -1000}, {"601002", 700}, {"601003", 300}},
       {{"valor", 1000}},
       "CRE",
       "1120",
       "201001 -1120.00, 101004 120.00, 601002 700.00, 601003 300.00"},
      {"half of it paid at once",
       "CRE",
       {{"201001", -620}, {"101001", -500}, {"101004", 120}, {"601002", 1000}},
       {{"valor", 1120}},
       "CRE",
       "2240",
       "201001 -1240.00, 101001 -1000.00, 101004 240.00, 601002 2000.00"},
      {"a cheque that stands behind what it leaves out",
       "CHQ",
       {{"601001", 10000}, {"201003", -483}, {"201002", -867}, {"101002", -8650}},
       {{"valor", 8650}},
       "CHQ",
       "9300",
       "601001 10751.44, 201003 -519.29, 201002 -932.15, 101002 -9300.00"},
      {"nothing was withheld in the end",
       "COI",
       {{"101001", -1120}, {"101004", 120}, {"601002", 1000}},
       {{"valor", 1120}, {"retencion_isr", 50}},
       "COI",
       "2240",
       "101001 -2240.00, 101004 240.00, 601002 2000.00"},
      {"the company paid the withheld tax for its supplier",
       "COI",
       {{"101001", -1120}, {"101004", 120}, {"201003", -50}, {"601003", 50}, {"601002", 1000}},
       {{"valor", 1120}, {"retencion_isr", 50}},
       "COI",
       "2240",
       "101001 -2240.00, 101004 240.00, 601002 2000.00"},
      {"the same, by cheque and in cash",
       "COI",
       {{"101001", -500},
        {"101002", -620},
        {"101004", 120},
        {"201003", -50},
        {"601003", 50},
        {"601002", 1000}},
       {{"valor", 1120}, {"retencion_isr", 50}},
       "COI",
       "2240",
       "101001 -1000.00, 101002 -1240.00, 101004 240.00, 601002 2000.00"},
      {"two halves of an odd total",
       "CON",
       {{"101001", -500}, {"101003", -500}, {"101004", "107.14"}, {"601002", "892.86"}},
       {{"valor", 1000}},
       "CON",
       "250.01",
       "101001 -125.00, 101003 -125.01, 101004 26.79, 601002 223.22"},
      {"a payroll whose total is its sum",
       "PDA",
       {{"601001", 5000}, {"601003", 5000}, {"601002", 1267}, {"201003", -1750}, {"101001", -9517}},
       {{"valor", 11267}},
       "PDA",
       "11118.04",
       "601001 4933.90, 601003 4933.89, 601002 1250.25, 201003 -1726.86, 101001 -9391.18"},
      {"two cheques",
       "PDA",
       {{"601001", 50}, {"601002", 50}, {"101001", -60}, {"101002", -40}},
       {{"valor", 100}},
       "PDA",
       "250.05",
       "601001 125.03, 601002 125.02, 101001 -150.03, 101002 -100.02"},
      {"a payroll",
       "PDA",
       planilla,
       {{"valor", 1000}},
       "PDA",
       "1200",
       "601001 1200.00, 201003 -360.00, 101001 -840.00"},
      {"its reversal",
       "PDA",
       {{"601001", -1000}, {"201003", 300}, {"101001", 700}},
       {{"valor", 0}, {"estado_del_documento", "3"}},
       "PDA",
       "1000",
       "601001 1000.00, 201003 -300.00, 101001 -700.00"},
      {"a payroll's cheque, with the employees' tax",
       "PAG",
       {{"101002", -700}, {"201003", -300}, {"601001", 1000}},
       {{"valor", 700}},
       "PAG",
       "1400",
       "101002 -1400.00, 201003 -600.00, 601001 2000.00"},
      {"accounts of a purchase on credit without amounts, for one paid at once",
       "CRE",
       {{"201001", 0}, {"101004", 0}, {"201003", 0}, {"601002", 0}},
       {{"valor", 2240}},
       "CON",
       "1120",
       "101001 -1120.00, 101004 120.00, 601002 1000.00"},
      {"accounts that were saved without amounts",
       "CRE",
       {{"201001", 0}, {"601002", 0}},
       {},
       "CRE",
       "1120",
       "201001 -1120.00, 101004 120.00, 601002 1000.00"},
  };
  Connection& otra = oficina.otra_estacion();
  // Up to four passes for a case: F7 or the button, with the total typed before or after the copy.
  // The expected entry is the same for all of them, so the copy has to remember its proportions
  // until a total arrives.
  for (const auto& [caso, tipo_del_modelo, lineas, campos, tipo, valor, asiento] : casos)
    for (const bool con_f7 : {true, false})
      for (const bool total_antes : {true, false}) {
        // The button offers documents of the same type, so a model of another type can be applied
        // by F7 alone.
        if (!con_f7 && Text(tipo) != tipo_del_modelo) continue;
        SCOPED_TRACE(QString("%1, %2, the total %3")
                         .arg(caso, con_f7 ? "F7" : "copied", total_antes ? "before" : "behind")
                         .toStdString());
        // These fields are common to the models of all cases, and the case adds its own total and
        // withheld tax. The description is what the list is searched for.
        std::vector<Field> todos{{"idf_nit", "0-0"}, {"descripcion", "Modelo"}};
        todos.insert(todos.end(), campos.begin(), campos.end());
        // write_entry returns the key of the document, which the template row refers to.
        const QString id = write_entry(otra, tipo_del_modelo, "1", {2024, 4, 3}, lineas, todos);
        otra.execute(
            "UPDATE OR INSERT INTO empresas_cyp (idf_empresa, idf_nit, idf_documento_contable) "
            "VALUES ('0000000001', '0-0', :modelo)",
            id);
        EXPECT_FALSE(otra.commit());
        Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "0-0");
        // Enter accepts the NIT, on which the taxes of the new document depend, before a total or
        // a copy needs it.
        hoja.tecla(Key::Enter);
        if (total_antes) total(hoja, valor);
        if (!con_f7) oficina.elegir("Modelo");
        if (con_f7)
          hoja.tecla(Key::F7);
        else
          hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
        if (!total_antes) total(hoja, valor);
        // `this->` is needed, because the loop's `asiento`, the expected text, hides the method of
        // the same name.
        EXPECT_STREQ(qPrintable(this->asiento(hoja)), asiento);
        if (con_f7) {
          // A repeated F7 must recognise its own lines, even where accounts or signs were changed
          // for the new type.
          hoja.tecla(Key::F7);
          EXPECT_EQ(oficina.mensaje(), "El asiento ya tiene todas las cuentas de la plantilla.");
        }
        oficina.elegir("Si");
        hoja.cerrar();
        // One deleted row means that the model was the only stored document, so closing the window
        // has saved nothing. It also clears the number 1 for the next pass.
        EXPECT_EQ(otra.execute("DELETE FROM documentos_contables"), 1);
        EXPECT_FALSE(otra.commit());
      }
}

// The save removes the template's account for which no amount was typed. F7 adds this account again, and the
// amount typed for the other one stays.
TEST_F(Copias, una_plantilla_sin_importes_no_borra_lo_que_se_ha_tecleado) {
  // The zeros make this a list of accounts. The template can say where the expense may go, but not
  // how it is divided.
  const QString modelo = write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3},
                                     {{"201001", 0}, {"601002", 0}, {"601003", 0}}, {{"idf_nit", "0-0"}});
  insert(oficina.otra_estacion(), "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "0-0"}, {"idf_documento_contable", modelo}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  total(hoja, "1120");
  // Row 3 is 601002, behind the total and the VAT. It gets the 1000 that are left of 1120, so the
  // entry balances and F11 can save it. The second F7 then finds 601003 missing.
  hoja.tecla(Key::F7).clic("debe", 3).teclear("1000").tecla(Key::F11).tecla(Key::F7);
  EXPECT_EQ(lineas(hoja).join(", "), "201001 -1120.00, 101004 120.00, 601002 1000.00, 601003 0.00");

  // An account that the user has deleted doesn't return with another total.
  hoja.tecla(Key::F11).tecla(Key::F4).escribir("nit", "0-0");
  // F7 comes before the total this time, so there is no VAT line yet and row 3 is 601003. That is
  // the account deleted below.
  hoja.tecla(Key::Enter).tecla(Key::F7).clic("cuenta", 3);
  oficina.elegir("Si");
  hoja.pulsar("Eliminar detalle contable");
  total(hoja, "2240");
  // The total brings its own line up to date and adds the VAT. 601002 stays at 0.00, since the
  // template has no proportion for it, and 601003 stays away.
  EXPECT_EQ(lineas(hoja).join(", "), "201001 -2240.00, 101004 240.00, 601002 0.00");
}

// The model's total is on another account than the type names. The user may have chosen this account, or the
// type may have changed since, so he is asked. If both accounts are cash or banks, the copy takes the account
// of the type without a question.
TEST_F(Copias, el_total_queda_en_la_cuenta_que_elige_el_usuario) {
  // An empty `respuesta` means that no question is expected. With Si the total stays on the
  // model's account, with No it moves to the one that the type names. In the fourth case both
  // accounts are cash or a bank, so 101001 becomes 101002 without asking. In the last one the
  // model's VAT on 101004 must go to the type's new VAT account 201002.
  const struct {
    const char *caso, *cambio;  // `cambio`: the type's change since the model was entered
    const char *cuenta, *respuesta, *asiento;
  } casos[] = {
      {"paid in cash by hand", "", "101001", "Si", "101001 -2240.00, 101004 240.00, 601002 2000.00"},
      {"the type's was the cash", "", "101001", "No", "201001 -2240.00, 101004 240.00, 601002 2000.00"},
      {"the type's was the supplier", "docto = '101001'", "201001", "No",
       "101001 -2240.00, 101004 240.00, 601002 2000.00"},
      {"from another bank", "docto = '101002'", "101001", "",
       "101002 -2240.00, 101004 240.00, 601002 2000.00"},
      {"the type's VAT was corrected", "iva = '201002'", "201001", "",
       "201001 -2240.00, 201002 240.00, 601002 2000.00"},
  };
  Connection& otra = oficina.otra_estacion();
  for (const auto& [caso, cambio, cuenta, respuesta, asiento] : casos)
    for (const bool con_f7 : {true, false})
      for (const bool total_antes : {true, false}) {
        SCOPED_TRACE(QString("%1, %2, the total %3")
                         .arg(caso, con_f7 ? "F7" : "copied", total_antes ? "before" : "behind")
                         .toStdString());
        // The cases change the type CRE, so each pass first restores its accounts for the total
        // and the VAT.
        otra.execute(
            "UPDATE documentos SET idf_cuenta_contable_docto = '201001', idf_cuenta_contable_iva = '101004' "
            "WHERE id_documento = 'CRE'");
        // `cambio` begins in the middle of a column name: "docto = '101002'" completes
        // idf_cuenta_contable_docto. An empty one leaves the type as restored.
        if (*cambio)
          otra.execute(
              QString("UPDATE documentos SET idf_cuenta_contable_%1 WHERE id_documento = 'CRE'").arg(cambio));
        // The model is balanced with its total on the account of the case, so this account is the
        // one difference to what the type would book.
        const QString modelo =
            write_entry(otra, "CRE", "1", {2024, 4, 3}, {{cuenta, -1120}, {"101004", 120}, {"601002", 1000}},
                        {{"idf_nit", "0-0"}, {"descripcion", "Modelo"}});
        otra.execute(
            "UPDATE OR INSERT INTO empresas_cyp (idf_empresa, idf_nit, idf_documento_contable) "
            "VALUES ('0000000001', '0-0', :modelo)",
            modelo);
        EXPECT_FALSE(otra.commit());
        Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
        hoja.tecla(Key::Enter);
        if (total_antes) total(hoja, "2240");
        if (!con_f7) oficina.elegir("Modelo");
        // Must be queued behind the choice of the model, because the question comes after the
        // list.
        if (*respuesta) oficina.elegir(respuesta);
        if (con_f7)
          hoja.tecla(Key::F7);
        else
          hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
        if (*respuesta) {
          // `otra` is the account of the model and `suya` that of the type. In the cases with a
          // question these are cash and suppliers, one way or the other, so the first decides the
          // second. The inner `otra` hides the connection within this block.
          const QString otra = Text(cuenta) == "101001" ? "Caja general" : "Proveedores",
                        suya = Text(cuenta) == "101001" ? "Proveedores" : "Caja general";
          EXPECT_EQ(oficina.pregunta().texto,
                    QString("%1 lleva su total en \"%2\", y este tipo de documento en \"%3\". ¿Desea que "
                            "quede en \"%2\"?")
                        .arg(con_f7 ? "La plantilla" : "El documento copiado", otra, suya));
        }
        // When the total comes last, the answer was given while the document had none. It must
        // still decide where the total goes.
        if (!total_antes) total(hoja, "2240");
        EXPECT_STREQ(qPrintable(this->asiento(hoja)), asiento);
        oficina.elegir("Si");
        hoja.cerrar();
        EXPECT_EQ(otra.execute("DELETE FROM documentos_contables"), 1);
        EXPECT_FALSE(otra.commit());
      }
}

// F7 applies the template. A second F7 adds nothing, not even taxes that only the template has.
TEST_F(Copias, la_plantilla_no_cambia_el_documento_que_se_hizo_con_ella) {
  // The model has a withheld tax of 50 and two expense accounts in the proportion 400 to 600. Both
  // documents below differ from it in their taxes.
  const QString modelo =
      write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3},
                  {{"201001", -1070}, {"201003", -50}, {"101004", 120}, {"601002", 400}, {"101005", 600}},
                  {{"idf_nit", "5-5"}, {"valor", 1120}, {"retencion_isr", 50}});
  // One template for two taxpayers. The expected entries show the difference: 5-P has no VAT but a
  // withheld tax, 0-0 has VAT and nothing withheld.
  for (const char* nit : {"0-0", "5-P"})
    insert(oficina.otra_estacion(), "empresas_cyp",
           {{"idf_empresa", "0000000001"}, {"idf_nit", nit}, {"idf_documento_contable", modelo}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  // For 5-P the whole 2240 is expense, divided into 896 and 1344, and 5% of it, 112, is withheld.
  // For 0-0 the VAT of 240 leaves 2000, which is divided into 800 and 1200.
  for (const auto& [tipo, nit, asiento] :
       {std::tuple("CRE", "5-P", "201001 -2128.00, 201003 -112.00, 601002 896.00, 101005 1344.00"),
        {"CON", "0-0", "101001 -2240.00, 101004 240.00, 601002 800.00, 101005 1200.00"}}) {
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", nit);
    hoja.tecla(Key::Enter);
    total(hoja, "2240");
    // The document is saved between the two F7, so the second one compares the template with
    // stored lines. The template's 201003 or 101004, missing from one document each, must not be
    // added then.
    hoja.tecla(Key::F7).tecla(Key::F11).tecla(Key::F7);
    EXPECT_EQ(oficina.mensaje(), "El asiento ya tiene todas las cuentas de la plantilla.");
    EXPECT_STREQ(qPrintable(this->asiento(hoja)), asiento);
  }
}

// The template adds its lines unchanged, even if the entry then doesn't balance: only the user knows which
// lines are wrong.
TEST_F(Copias, la_plantilla_deja_lo_que_el_usuario_ha_repartido) {
  // The template divides its expense between 601003 and 101001. The user has used neither account,
  // so F7 can't match his lines with these.
  const QString modelo = write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3},
                                     {{"201001", -1120}, {"101004", 120}, {"601003", 700}, {"101001", 300}},
                                     {{"idf_nit", "0-0"}});
  insert(oficina.otra_estacion(), "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "0-0"}, {"idf_documento_contable", modelo}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  // In the first case the user's 600 + 400 already cover the expense of 1000, in the second they
  // don't. F7 does the same in both.
  for (const auto& [lo_demas, asiento] :
       {std::pair(
            "400",
            "601001 600.00, 601002 400.00, 201001 -1120.00, 101004 120.00, 601003 700.00, 101001 300.00"),
        {"100",
         "601001 600.00, 601002 100.00, 201001 -1120.00, 101004 120.00, 601003 700.00, 101001 300.00"}}) {
    Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
    hoja.tecla(Key::Enter);
    total(hoja, "1120");
    // Row 3 is the expense line that the program wrote for the total. Selecting its text lets the
    // typed account replace it.
    hoja.clic("cuenta", 3)->findChild<DataWindow*>("dw_2")->select_text(1, 100);
    hoja.teclear("601001").tecla(Key::Enter).tecla(Key::Enter).teclear("600").tecla(Key::Enter);
    hoja.linea("601002").debe(lo_demas);
    hoja.tecla(Key::F7);
    EXPECT_STREQ(qPrintable(this->asiento(hoja)), asiento);
    hoja.tecla(Key::F11);
    // The template's 700 and 300 come on top of the user's lines, so the debits exceed the credit
    // of 1120 and the save is refused in both cases.
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("El asiento contable no cuadra"));
    oficina.elegir("No");
    hoja.cerrar();
  }
}

TEST_F(Copias, la_plantilla_deja_lo_que_el_usuario_ha_corregido_del_total) {
  const QString modelo =
      write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3},
                  {{"201001", -1120}, {"101004", 120}, {"601003", 1000}}, {{"idf_nit", "0-0"}});
  insert(oficina.otra_estacion(), "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "0-0"}, {"idf_documento_contable", modelo}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  // The user either moves the whole total to another account, or lowers its amount and books the
  // difference on a second line.
  for (const bool en_efectivo : {false, true}) {
    Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
    hoja.tecla(Key::Enter);
    total(hoja, "1120");
    // Row 1 is the line of the total. Its account or its credit is selected whole, so that the
    // next text replaces it.
    hoja.clic(en_efectivo ? "cuenta" : "haber", 1)->findChild<DataWindow*>("dw_2")->select_text(1, 100);
    hoja.teclear(en_efectivo ? "101001" : "1102").tecla(Key::Tab);
    // 1102 + 18 is the total of 1120 again, so the payment still balances the purchase.
    if (!en_efectivo) hoja.linea("201002").haber("18");
    hoja.tecla(Key::F7);
    // F7 exchanges the expense account 101005 for the template's 601003. The total's lines stay as
    // corrected, without an extra 201001 for the template's 1120.
    EXPECT_EQ(asiento(hoja), en_efectivo ? "101001 -1120.00, 101004 120.00, 601003 1000.00"
                                         : "201001 -1102.00, 201002 -18.00, 101004 120.00, 601003 1000.00");
    oficina.elegir("No");
    hoja.cerrar();
  }
}

// The user has already put the total on an account of his choice, where it stays.
TEST_F(Copias, la_plantilla_no_pregunta_por_un_total_que_ya_tiene_su_cuenta) {
  // The model's total is on cash, while the type CRE names 201001. This difference would raise the
  // question about the account if the user hadn't decided it already.
  const QString modelo =
      write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3},
                  {{"101001", -1120}, {"101004", 120}, {"601003", 1000}}, {{"idf_nit", "0-0"}});
  insert(oficina.otra_estacion(), "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "0-0"}, {"idf_documento_contable", modelo}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  hoja.tecla(Key::Enter);
  total(hoja, "1120");
  hoja.clic("cuenta", 1)->findChild<DataWindow*>("dw_2")->select_text(1, 100);
  // 101002 is neither the type's account nor the template's, so the result shows whose choice was
  // kept. No answer is queued for F7.
  hoja.teclear("101002").tecla(Key::Enter).tecla(Key::F7);
  EXPECT_EQ(asiento(hoja), "101002 -1120.00, 101004 120.00, 601003 1000.00");
  oficina.elegir("No");
  hoja.cerrar();
}

// Copied lines keep their amounts. If the last one were changed to balance the entry, it would hide a cent
// that the user has mistyped.
TEST_F(Plantillas, lo_copiado_no_toma_los_centavos_que_le_faltan_al_usuario) {
  Ventana hoja = abrir("PDA").tecla(Key::F4).escribir("descripcion", "Dos pagos");
  // The debit exceeds the credit below by 0.01. The model is balanced in itself, so this cent
  // remains in the whole entry.
  hoja.linea("601001").debe("50.00");
  hoja.linea("101002").haber("49.99");
  // No keeps the two typed lines and adds the copied ones behind them, where the last one could be
  // misused to balance the entry.
  oficina.elegir("Modelo").elegir("No");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  // A copy that balanced the entry would show -300.01 here.
  EXPECT_EQ(lineas(hoja).last(), "101001 -300.00");
  oficina.elegir("Si");
  hoja.cerrar();
}

TEST_F(Copias, la_plantilla_reune_lo_que_lleva_en_una_cuenta) {
  // The account 601002 occurs twice with different texts. F7 goes by accounts, so both lines
  // become one.
  const QString modelo = write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3},
                                     {{"201001", -1120},
                                      {"101004", 120},
                                      {"601001", 200},
                                      {"601002", 300, "Internet"},
                                      {"601002", 500, "Teléfono"}},
                                     {{"idf_nit", "0-0"}});
  insert(oficina.otra_estacion(), "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "0-0"}, {"idf_documento_contable", modelo}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  hoja.tecla(Key::Enter);
  total(hoja, "2240");
  hoja.tecla(Key::F7);
  // The model's expense of 1000 doubles with the total: 200 becomes 400, and 300 + 500 become one
  // line of 1600.
  EXPECT_EQ(asiento(hoja), "201001 -2240.00, 101004 240.00, 601001 400.00, 601002 1600.00");
}

// The amount that the user has corrected stays, even if the entry doesn't balance with the template's
// amounts: only the user knows which one is wrong.
TEST_F(Copias, la_plantilla_no_cambia_lo_que_el_usuario_ha_escrito) {
  // The amounts are 5.36 and 44.64, together 50. The VAT is 50 - 50 / 1.12, so the rest for 2240
  // is 2000 without a difference in cents.
  const QString modelo = write_entry(
      oficina.otra_estacion(), "CRE", "1", {2024, 4, 3},
      {{"201001", -50}, {"101004", Decimal::scaled(536, 2)}, {"101001", Decimal::scaled(4464, 2)}},
      {{"idf_nit", "0-0"}, {"valor", 50}});
  insert(oficina.otra_estacion(), "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "0-0"}, {"idf_documento_contable", modelo}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  hoja.tecla(Key::Enter);
  total(hoja, "2240");
  // The save makes the lines stored ones before the user corrects the expense in row 3. F7 must
  // still see which amount he has typed.
  hoja.tecla(Key::F11).clic("debe", 3)->findChild<DataWindow*>("dw_2")->select_text(1, 100);
  oficina.elegir("Si");  // agrees to replace stored lines
  hoja.teclear("1000").tecla(Key::Tab).tecla(Key::F7);
  // The corrected 101005 keeps its 1000, and the template's 101001 gets the full 2000 in addition.
  // The debits are 1000 more than the credit, and the program leaves it at that.
  EXPECT_STREQ(qPrintable(asiento(hoja)), "101005 1000.00, 201001 -2240.00, 101004 240.00, 101001 2000.00");
  oficina.elegir("No");
  hoja.cerrar();
}

// The template adds no line on an account on which the user has booked an amount, even a smaller one.
TEST_F(Copias, la_plantilla_deja_la_cuenta_con_la_que_se_ha_pagado) {
  const QString modelo = write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3},
                                     {{"101001", -1120}, {"601003", 1120}}, {{"idf_nit", "0-0"}});
  insert(oficina.otra_estacion(), "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "0-0"}, {"idf_documento_contable", modelo}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  // An empty `valor` means that no total is typed. Then the template keeps its own amounts,
  // without VAT. With 1120 the VAT takes 120, and 601003 gets 1000. A payment of 100 stays 100
  // even where the template or the type would book 1120 on that account, and the program's own
  // line for the total gives way to it.
  const struct {
    const char *tipo, *valor, *cuenta, *pagado, *asiento;
  } casos[] = {
      {"CRE", "", "101001", "1120", "101001 -1120.00, 601003 1120.00"},
      {"CRE", "1120", "101001", "1120", "101001 -1120.00, 101004 120.00, 601003 1000.00"},
      {"CRE", "1120", "101001", "100", "101001 -100.00, 101004 120.00, 601003 1000.00"},
      {"CRE", "1120", "201001", "100", "201001 -100.00, 101004 120.00, 601003 1000.00"},
      {"CON", "1120", "101001", "1120", "101001 -1120.00, 101004 120.00, 601003 1000.00"},
      {"CON", "1120", "101001", "100", "101001 -100.00, 101004 120.00, 601003 1000.00"},
  };
  for (const auto& [tipo, valor, cuenta, pagado, asiento] : casos) {
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "0-0");
    hoja.tecla(Key::Enter);
    if (*valor) total(hoja, valor);
    // The payment is a line of its own behind those that the program has already written for the
    // total.
    hoja.linea(cuenta).haber(pagado);
    hoja.tecla(Key::F7);
    EXPECT_STREQ(qPrintable(this->asiento(hoja)), asiento);
    oficina.elegir("No");
    hoja.cerrar();
  }
}

// The user copies an entry while the total is still 0, and then corrects the NIT. The copied amounts stay.
// The save asks about the missing total only if a VAT book or a bank depends on it.
TEST_F(Copias, bajo_un_total_de_cero_lo_copiado_conserva_sus_cantidades) {
  // Connects the account 101002 with a bank. The type CHQ is given this bank below, while PAG uses
  // the same account without one.
  insert(oficina.otra_estacion(), "cuentasbancarias",
         {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}, {"idf_cuenta_contable", "101002"}});
  oficina.otra_estacion().execute(
      "UPDATE documentos SET idf_cuentabancaria = 'B' WHERE id_documento = 'CHQ'");
  // An entry with 560 under a total of 0.00 matters to the VAT book for CRE and to the bank for
  // CHQ. For PAG neither depends on it, so its save must not ask.
  for (const auto& [tipo, cuenta, pregunta] :
       {std::tuple("CRE", "201001", "El asiento lleva 60.00 de IVA y su total 0.00"),
        {"CHQ", "101002", "El asiento lleva 560.00 en el banco y su total 0.00"},
        {"PAG", "101002", ""}}) {
    write_entry(oficina.otra_estacion(), tipo, "1", {2024, 4, 3},
                {{cuenta, -560}, {"101004", 60}, {"601003", 500}}, {{"descripcion", "Modelo"}});
    EXPECT_FALSE(oficina.otra_estacion().commit());
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "5-5");
    // A typed 0 is no total to divide: scaling by it would wipe out the copied amounts.
    total(hoja, "0");
    oficina.elegir("Modelo");
    hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
    // The new NIT makes the program work out the taxes again. With a total of 0 that mustn't touch
    // the copied lines.
    hoja.escribir("nit", "0-0").tecla(Key::Enter);
    EXPECT_EQ(asiento(hoja), QString(cuenta) + " -560.00, 101004 60.00, 601003 500.00");
    if (*pregunta) oficina.elegir("No");
    hoja.tecla(Key::F11);
    if (*pregunta) {
      // The part behind ", al " is cut off, and the test compares just the two amounts that
      // disagree.
      EXPECT_EQ(oficina.pregunta().texto.section(", al ", 0, 0), pregunta);
      oficina.elegir("No");
    }
    hoja.cerrar();
  }
}

TEST_F(Copias, la_plantilla_del_nit_correcto_toma_el_lugar_de_la_otra) {
  // Two NITs, each with its own template in the type CRE. Neither model has VAT, so the VAT in the
  // results comes from the new document.
  for (const auto& [nit, numero, lineas] :
       {std::tuple<const char*, const char*, std::vector<Line>>{
            "0-0", "1", {{"201001", -1000}, {"601003", 700}, {"601002", 300}}},
        {"CF", "2", {{"201001", -1000}, {"601001", 1000}}}})
    insert(oficina.otra_estacion(), "empresas_cyp",
           {{"idf_empresa", "0000000001"},
            {"idf_nit", nit},
            {"idf_documento_contable",
             write_entry(oficina.otra_estacion(), "CRE", numero, {2024, 4, 3}, lineas, {{"idf_nit", nit}})}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  hoja.tecla(Key::Enter);
  total(hoja, "1120");
  hoja.clic("cuenta", 3)->findChild<DataWindow*>("dw_2")->select_text(1, 100);
  // 101001 is in neither template. The lines are now partly the user's, which is why the first F7
  // has to ask.
  hoja.teclear("101001").tecla(Key::Enter);  // puts the expense on another account
  oficina.elegir("Si").elegir("Si");         // both F7 below ask before they replace the lines
  hoja.tecla(Key::F7);
  // The expense of 1120 - 120 = 1000 is divided like the template's 700 and 300.
  EXPECT_EQ(asiento(hoja), "201001 -1120.00, 101004 120.00, 601003 700.00, 601002 300.00");
  // With the corrected NIT, the lines of the wrong template must go completely. Otherwise 601003
  // and 601002 would remain beside 601001.
  hoja.escribir("nit", "CF").tecla(Key::Enter).tecla(Key::F7);
  EXPECT_EQ(asiento(hoja), "201001 -1120.00, 101004 120.00, 601001 1000.00");
  oficina.elegir("No");
  hoja.cerrar();
}

// A line counts as the user's even if he has typed only its text.
TEST_F(Copias, lo_copiado_no_toma_el_lugar_de_una_descripcion_propia_sin_preguntar) {
  write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3}, {{"201001", -1120}, {"601003", 1120}},
              {{"idf_nit", "0-0"}, {"descripcion", "Modelo"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  hoja.tecla(Key::Enter);
  total(hoja, "1120");
  // Enter goes from the account to the description. Account and amount of the line stay as the
  // program wrote them.
  hoja.clic("cuenta", 3).tecla(Key::Enter).teclear("Tres sillas").tecla(Key::Enter);
  // Cancelar is the third answer to the question: it neither replaces the lines nor adds the
  // copied ones.
  oficina.elegir("Modelo").elegir("Cancelar");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  EXPECT_EQ(asiento(hoja), "201001 -1120.00, 101004 120.00, 101005 1000.00");
  oficina.elegir("No");
  hoja.cerrar();
}

TEST_F(Plantillas, una_planilla_toma_el_lugar_de_la_que_se_copio_antes) {
  Ventana hoja = abrir("PDA").tecla(Key::F4).escribir("descripcion", "Planilla");
  // For the copies after the first one: the document has lines by then, so a second answer is
  // needed, which lets the new ones take their place.
  const auto copiar = [&] {
    oficina.elegir("Modelo").elegir("Si");
    hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  };
  oficina.elegir("Modelo");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  copiar();
  // The same three lines, not six, although the model was copied twice.
  EXPECT_EQ(lineas(hoja).join(", "), "601002 100.00, 601003 200.00, 101001 -300.00");

  // A new total changes the copied lines until the user has changed one.
  for (const char* valor : {"0", "100", "600"}) hoja.escribir("valor", valor).tecla(Key::Enter);
  EXPECT_EQ(lineas(hoja).join(", "), "601002 200.00, 601003 400.00, 101001 -600.00");
  hoja.clic("debe", 1);
  hoja->findChild<DataWindow*>("dw_2")->select_text(1, 100);
  hoja.teclear("250").tecla(Key::Tab);
  hoja.escribir("valor", "650").tecla(Key::Enter);
  EXPECT_EQ(lineas(hoja).join(", "), "601002 250.00, 601003 400.00, 101001 -600.00");
}

// A type without accounts books nothing for the total, so the copy must include VAT and withheld tax.
TEST_F(Copias, en_un_tipo_sin_cuentas_la_plantilla_queda_entera) {
  Connection& bd = oficina.otra_estacion();
  // One model has VAT, the other a withheld tax. In a type with accounts, the program would write
  // these lines itself and the copy could leave them out.
  const QString factura =
                    write_entry(bd, "CRE", "1", {2024, 4, 3},
                                {{"201001", -1120}, {"101004", 120}, {"601003", 1000}}, {{"idf_nit", "0-0"}}),
                pago = write_entry(bd, "PAG", "1", {2024, 4, 3},
                                   {{"101002", -950}, {"201003", -50}, {"201001", 1000}},
                                   {{"idf_nit", "0-0"}, {"retencion_isr", 50}});
  // CON takes the invoice as it is, NCC turns its signs round, and PDA takes over the payment. The
  // accounts stay those of the model, since the type has none to put in their place.
  for (const auto& [tipo, modelo, asiento] :
       {std::tuple("CON", factura, "201001 -1120.00, 101004 120.00, 601003 1000.00"),
        {"NCC", factura, "201001 1120.00, 101004 -120.00, 601003 -1000.00"},
        {"PDA", pago, "101002 -950.00, 201003 -50.00, 201001 1000.00"}}) {
    // Clears the accounts for the total, the VAT, the withheld tax and the rest, so nothing is
    // booked before the template is applied.
    bd.execute(
        "UPDATE documentos SET idf_cuenta_contable_docto = NULL, idf_cuenta_contable_iva = NULL, "
        "idf_cuenta_contable_isr = NULL, idf_cuenta_contable_complemento = NULL "
        "WHERE id_documento = :tipo",
        Text(tipo));
    bd.execute(
        "UPDATE OR INSERT INTO empresas_cyp (idf_empresa, idf_nit, idf_documento_contable) "
        "VALUES ('0000000001', '0-0', :modelo)",
        Text(modelo));
    EXPECT_FALSE(bd.commit());
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "0-0");
    // No total is typed, so the template's amounts are taken over unscaled.
    hoja.tecla(Key::Enter).tecla(Key::F7);
    EXPECT_EQ(this->asiento(hoja), asiento);
    oficina.elegir("No");
    hoja.cerrar();
  }
}

// The VAT that a small taxpayer doesn't charge goes to the expense, not to the bank.
TEST_F(Copias, lo_que_se_pago_en_dos_partes_se_copia_como_se_pago) {
  // The payment is split between 101003 and 101002 as 500 and 620, and the VAT line comes first,
  // so neither the order nor the type's account tells which lines are the payment.
  write_entry(oficina.otra_estacion(), "CON", "1", {2024, 4, 3},
              {{"101004", 120}, {"601003", 1000}, {"101003", -500}, {"101002", -620}},
              {{"idf_nit", "0-0"}, {"descripcion", "En dos partes"}});
  // Without a rate nothing is withheld from 5-P, and the two payments can be compared with the
  // total directly.
  oficina.otra_estacion().execute("UPDATE clientes_y_proveedores SET porcentaje_retencion = NULL");
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CON").tecla(Key::F4).escribir("nit", "5-P");
  hoja.tecla(Key::Enter);
  total(hoja, "2240");
  oficina.elegir("En dos partes");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  // Twice the model's total gives payments of 1000 and 1240. The expense is the full 2240: twice
  // 1000, and the 240 that would have been VAT.
  EXPECT_EQ(asiento(hoja), "601003 2240.00, 101003 -1000.00, 101002 -1240.00");
  oficina.elegir("No");
  hoja.cerrar();
}

TEST_F(Copias, el_iva_que_se_le_pone_al_tipo_no_toma_la_linea_de_otro_impuesto) {
  Connection& bd = oficina.otra_estacion();
  write_entry(bd, "CRE", "1", {2024, 4, 3}, {{"201001", -1120}, {"601003", 1120}},
              {{"idf_nit", "0-0"}, {"descripcion", "Sin IVA"}});
  // At the time of the copy the type has no VAT account, so the copied entry has a withheld tax
  // but no VAT line.
  bd.execute("UPDATE documentos SET idf_cuenta_contable_iva = NULL WHERE id_documento = 'CRE'");
  EXPECT_FALSE(bd.commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "5-5");
  hoja.tecla(Key::Enter);
  total(hoja, "1120");
  oficina.elegir("Sin IVA");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  // The type gets its VAT account while the document is open. The save takes up this change and
  // must insert a line for it, instead of writing the VAT into the line of the withheld tax.
  bd.execute("UPDATE documentos SET idf_cuenta_contable_iva = '101004' WHERE id_documento = 'CRE'");
  EXPECT_FALSE(bd.commit());
  hoja.tecla(Key::F11);
  // The supplier gets 1120 - 50 = 1070, and the expense is 1120 - 120 = 1000. The withheld 50 are
  // 5% of that.
  EXPECT_EQ(asiento(hoja), "201001 -1070.00, 101004 120.00, 201003 -50.00, 601003 1000.00");
}

// The type has no account for the total: the user types the one from which he paid.
TEST_F(Copias, sin_cuenta_del_total_el_iva_sigue_al_total) {
  oficina.otra_estacion().execute(
      "UPDATE documentos SET idf_cuenta_contable_docto = NULL WHERE id_documento = 'CON'");
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CON").tecla(Key::F4).escribir("nit", "0-0");
  hoja.tecla(Key::Enter);
  // The first total leaves lines behind that the second one must change: 560 contains 60 of VAT,
  // 1120 contains 120.
  total(hoja, "560");
  total(hoja, "1120");
  // There is no line for the total, so the expense line balances the VAT with -120.00 until the
  // user types the account that has paid.
  EXPECT_EQ(asiento(hoja), "101004 120.00, 101005 -120.00");
  oficina.elegir("Si");
  hoja.cerrar();
}

// Once the user has divided the payment, the program no longer changes the lines, so the withheld tax is only
// in the header.
TEST_F(Copias, lo_que_retiene_un_pago_en_dos_partes_se_pregunta_si_no_esta_en_el_asiento) {
  Ventana hoja = abrir("PAG").tecla(Key::F4).escribir("nit", "0-0").escribir("numero", "9");
  hoja.tecla(Key::Enter);
  total(hoja, "1000");
  // Row 1 holds the whole payment of 1000. It is lowered to 600, and the next line adds the other
  // 400.
  hoja.clic("haber", 1)->findChild<DataWindow*>("dw_2")->select_text(1, 100);
  hoja.teclear("600").tecla(Key::Tab);
  hoja.linea("101001").haber("400");
  // The tax is typed after the division. The program doesn't take it out of either payment, and
  // the save must notice that header and entry disagree.
  hoja.escribir("retencion_isr", "50").tecla(Key::Enter);
  // Answers the question of the save, so the document stays unsaved and open.
  oficina.elegir("No");
  hoja.tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("El asiento lleva 0.00 de ISR y su total 50.00"));
  oficina.elegir("Si");
  hoja.cerrar();
}

// The copied payment equals the new total to the cent, even if the type names no account for it.
TEST_F(Copias, un_pago_tecleado_a_mano_se_copia_por_el_total) {
  Connection& bd = oficina.otra_estacion();
  // Without an account or a sign in the type, the program has to find the payment among the
  // model's lines by its amount.
  bd.execute(
      "UPDATE documentos SET idf_cuenta_contable_docto = NULL, idf_cuenta_contable_complemento = NULL, "
      "signo_contable = NULL WHERE id_documento = 'CON'");
  // In the first case 10.72 * 1120 / 100.03 would be 120.03, but the VAT and the expense are
  // exactly 120 and 1000, and so is the payment 1120. In the second, 33.33 and 33.34 times 2.5
  // round to 83.33, 83.33 and 83.35, a cent too much. The last expense line gives way with 83.34,
  // and the payment stays at 250.00.
  const struct {
    const char *tipo, *suyo;
    std::vector<Line> modelo;
    const char *valor, *copia;
  } casos[] = {{"CON",
                "100.03",
                {{"101004", "10.72"}, {"601002", "89.31"}, {"101001", "-100.03"}},
                "1120",
                "101004 120.00, 601002 1000.00, 101001 -1120.00"},
               {"PDA",
                "100",
                {{"601001", "33.33"}, {"601002", "33.33"}, {"601003", "33.34"}, {"101001", -100}},
                "250",
                "601001 83.33, 601002 83.33, 601003 83.34, 101001 -250.00"}};
  for (const auto& [tipo, suyo, modelo, valor, copia] : casos) {
    // Both models have the same number and description. They don't get in each other's way,
    // because their types differ and the list shows one type.
    write_entry(bd, tipo, "1", {2024, 4, 3}, modelo,
                {{"idf_nit", "0-0"}, {"valor", suyo}, {"descripcion", "De abril"}});
    ASSERT_FALSE(bd.commit());
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "0-0");
    total(hoja, valor);
    oficina.elegir("De abril");
    hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
    EXPECT_EQ(asiento(hoja), copia);
    oficina.elegir("Si");
    hoja.cerrar();
  }
}

// The first account typed replaces that of the expense line, the next one begins a new line.
TEST_F(Copias, lo_copiado_se_divide_sin_tocar_sus_impuestos) {
  // The model has no VAT line. The new document has one, so a tax line that the model doesn't know
  // stands among the copied lines.
  write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3}, {{"201001", -1000}, {"101005", 1000}},
              {{"idf_nit", "5-P"}, {"valor", 1000}, {"descripcion", "Sin IVA"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  for (const bool total_antes : {true, false}) {
    Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
    hoja.tecla(Key::Enter);
    if (total_antes) total(hoja, "2240");
    oficina.elegir("Sin IVA");
    hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
    if (!total_antes) total(hoja, "2240");
    // The number of fields before the lines depends on where the copy or the total has left the
    // cursor, so Enter is pressed until the focus is inside the control of the lines.
    const DataWindow& lineas = *hoja->findChild<DataWindow*>("dw_2");
    while (!lineas.isAncestorOf(QApplication::focusWidget())) hoja.tecla(Key::Enter);
    // No account is clicked: the cursor must come to the expense line by itself, so that 601002
    // takes the place of the copied 101005 and 1500 that of its amount.
    hoja.teclear("601002").tecla(Key::Enter).tecla(Key::Enter).teclear("1500").tecla(Key::Enter);
    hoja.teclear("601003").tecla(Key::Enter).tecla(Key::Enter).teclear("500").tecla(Key::Enter);
    // 1500 + 500 + 240 equal the total of 2240, and neither the total nor the VAT was touched.
    EXPECT_EQ(asiento(hoja), "201001 -2240.00, 101004 240.00, 601002 1500.00, 601003 500.00");
    oficina.elegir("No");
    hoja.cerrar();
  }
}

// The expense comes before the taxes here: an account typed after it would replace a tax. So the cursor goes
// to the empty line.
TEST_F(Copias, el_gasto_que_esta_antes_que_sus_impuestos_no_espera_otra_cuenta) {
  // The lines are stored in reverse order, with the expense in row 1 and the total in row 3. The
  // copy keeps this order.
  write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3},
              {{"101005", 1000}, {"101004", 120}, {"201001", -1120}},
              {{"idf_nit", "0-0"}, {"valor", 1120}, {"descripcion", "Al revés"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  total(hoja, "2240");
  oficina.elegir("Al revés");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  const DataWindow& lineas = *hoja->findChild<DataWindow*>("dw_2");
  // The model fills three rows, so row 4 is the empty one behind them.
  EXPECT_EQ(lineas.row(), 4);
  EXPECT_TRUE(espera_cuenta(lineas, 4));
  oficina.elegir("No");
  hoja.cerrar();
}

// A click into the lines accepts the total, which moves the VAT line to where the user has clicked.
TEST_F(Copias, un_clic_en_las_lineas_que_el_total_mueve_no_alcanza_a_otra) {
  // The model has two lines and no VAT. The total of a NIT with VAT, typed after the copy,
  // therefore adds a line in row 2.
  write_entry(oficina.otra_estacion(), "CRE", "1", {2024, 4, 3}, {{"201001", -1000}, {"601002", 1000}},
              {{"idf_nit", "5-P"}, {"valor", 1000}, {"descripcion", "Sin IVA"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  oficina.elegir("Sin IVA");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  responder(Key::Subtract);
  // At the moment of the click, row 2 is 601002. Once the total is accepted, row 2 is the VAT, and
  // 601002 has moved down. The typed 601003 must then replace neither account.
  hoja.escribir("valor", "2240").clic("cuenta", 2).teclear("601003").tecla(Key::Enter);
  EXPECT_EQ(asiento(hoja), "201001 -2240.00, 101004 240.00, 601002 2000.00");
  oficina.elegir("Si");
  hoja.cerrar();
}

// Some types book the withheld tax on the account of the total. A copy must not subtract it there twice.
TEST_F(Copias, lo_retenido_se_resta_una_sola_vez) {
  // From now on the type books the withheld tax with a sign of its own on 201001, the account that
  // also carries the total. One line therefore holds the result of two bookings.
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE documentos SET idf_cuenta_contable_isr_credito = '201001', signo_isr_credito = 1 "
      "WHERE id_documento = 'CRE'"));
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "5-5").escribir("descripcion", "Modelo");
  hoja.tecla(Key::Enter);
  total(hoja, "1120");
  // Saves the first document, which the program has booked itself, and makes it the model for the
  // second.
  hoja.tecla(Key::F11).tecla(Key::F4).escribir("nit", "5-5");
  hoja.tecla(Key::Enter);
  total(hoja, "2240");
  // The entry that the program writes for 2240 serves as the expected result, so the test doesn't
  // depend on how the tax is shown in it.
  const QString del_total = asiento(hoja);
  oficina.elegir("Modelo");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  EXPECT_EQ(asiento(hoja), del_total);
  oficina.elegir("No");
  hoja.cerrar();
}

// In some purchases the VAT is part of the expense. If the user has deleted the VAT line, a template without
// such a line doesn't add it again.
TEST_F(Copias, la_plantilla_sin_iva_no_se_lo_agrega_a_un_asiento_igual) {
  Connection& bd = oficina.otra_estacion();
  // The expense of 1120 includes the VAT, although the type has an account for it.
  write_entry(bd, "CRE", "1", {2024, 4, 3}, {{"201001", -1120}, {"101005", 1120}},
              {{"idf_nit", "0-0"}, {"valor", 1120}});
  insert(bd, "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "0-0"}, {"idf_documento_contable", "CRE-1"}});
  ASSERT_FALSE(bd.commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  total(hoja, "2240");
  // Answers the question whether the line shall be deleted.
  oficina.elegir("Si");
  hoja.clic("debe", 2).pulsar("Eliminar detalle contable");
  // With the VAT line gone, the expense has moved up to row 2. It is raised from 2000 to 2240, so
  // the entry balances and has the same accounts as the template.
  hoja.clic("debe", 2).escribir("debe", "2240").tecla(Key::Enter).tecla(Key::F7);
  EXPECT_EQ(oficina.mensaje(), "El asiento ya tiene todas las cuentas de la plantilla.");
  EXPECT_EQ(asiento(hoja), "201001 -2240.00, 101005 2240.00");
  oficina.elegir("No");
  hoja.cerrar();
}

// With the template's type, the company pays the withheld tax for its supplier. The copy does so, too, unless
// its type withholds the tax from him.
TEST_F(Copias, la_plantilla_paga_el_impuesto_del_proveedor_si_no_se_le_retiene) {
  // `cuenta_isr` is where the model's type books the tax that the company pays for the supplier.
  // For 2240 the VAT is 240, the expense 2000 and the tax 100. COI withholds it, so the supplier
  // gets 2140 and the cost of the tax disappears, whether the model had it on a line of its own or
  // within 1050. CRE keeps it as a cost of 100 on 601002, and divides the payment 600 to 520 into
  // 1200 and 1040. CON has no such tax, so its full 2240 are paid.
  const struct {
    const char *cuenta_isr, *tipo;
    std::vector<Line> lineas;
    const char* asiento;
  } casos[] = {
      // The type withholds the tax, which was an expense of its own or part of the purchase.
      {"601002",
       "COI",
       {{"201001", -1120}, {"101004", 120}, {"201003", -50}, {"601002", 50}, {"601003", 1000}},
       "101001 -2140.00, 101004 240.00, 201003 -100.00, 601003 2000.00"},
      {"101005",
       "COI",
       {{"201001", -1120}, {"101004", 120}, {"201003", -50}, {"601003", 1050}},
       "101001 -2140.00, 101004 240.00, 201003 -100.00, 601003 2000.00"},
      // The supplier gets 600 later and 520 in cash.
      {"601002",
       "CRE",
       {{"201001", -600}, {"101001", -520}, {"101004", 120}, {"201003", -50}, {"601003", 1050}},
       "201001 -1200.00, 601002 100.00, 101001 -1040.00, 101004 240.00, 201003 -100.00, 601003 2000.00"},
      // The type has no withheld tax.
      {"101005",
       "CON",
       {{"201001", -1120}, {"101004", 120}, {"201003", -50}, {"601002", 50}, {"601003", 1000}},
       "101001 -2240.00, 101004 240.00, 601003 2000.00"}};
  Connection& bd = oficina.otra_estacion();
  // The row begins without a document. Each case points it to its own model below.
  insert(bd, "empresas_cyp", {{"idf_empresa", "0000000001"}, {"idf_nit", "5-5"}});
  for (const auto& [cuenta_isr, tipo, lineas, asiento] : casos) {
    // Only the model's type CRE is changed. In the cases with COI and CON, the new document has
    // another type with its own rules.
    bd.execute(
        "UPDATE documentos SET idf_cuenta_contable_isr_credito = :cuenta, signo_isr_credito = 1 "
        "WHERE id_documento = 'CRE'",
        cuenta_isr);
    // Account and type together make a number that no other case uses, because the models stay in
    // the database.
    const QString modelo = write_entry(bd, "CRE", qPrintable(QString(cuenta_isr) + tipo), {2024, 4, 3},
                                       lineas, {{"idf_nit", "5-5"}, {"valor", 1120}, {"retencion_isr", 50}});
    bd.execute("UPDATE empresas_cyp SET idf_documento_contable = :modelo WHERE idf_nit = '5-5'", modelo);
    ASSERT_FALSE(bd.commit());
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "5-5");
    total(hoja.tecla(Key::Enter), "2240");
    hoja.tecla(Key::F7);
    EXPECT_STREQ(qPrintable(this->asiento(hoja)), asiento);
    oficina.elegir("Si");
    hoja.cerrar();
  }
}

// The template adds the VAT again, even if the type has got another VAT account since.
TEST_F(Copias, la_plantilla_agrega_el_iva_que_se_ha_quitado) {
  Connection& bd = oficina.otra_estacion();
  write_entry(bd, "CRE", "1", {2024, 4, 3}, {{"201001", -1120}, {"101004", 120}, {"101005", 1000}},
              {{"idf_nit", "0-0"}, {"valor", 1120}});
  insert(bd, "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "0-0"}, {"idf_documento_contable", "CRE-1"}});
  // The model was booked with the VAT on 101004, but the type now names 101003. A comparison of
  // accounts alone would find no VAT line for the type in the template.
  bd.execute("UPDATE documentos SET idf_cuenta_contable_iva = '101003' WHERE id_documento = 'CRE'");
  ASSERT_FALSE(bd.commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  total(hoja, "2240");
  oficina.elegir("Si");
  // Row 2 is the VAT that the program has booked for the total. F7 puts it back on 101003, and
  // doesn't add the template's 101004 beside it.
  hoja.clic("debe", 2).pulsar("Eliminar detalle contable").tecla(Key::F7);
  EXPECT_EQ(asiento(hoja), "201001 -2240.00, 101003 240.00, 101005 2000.00");
  oficina.elegir("No");
  hoja.cerrar();
}

// A copy gets every line of the model. In January the company changes its tax regime, and its document types
// get other accounts for withheld tax, or none. Then last year's tax may be among the copied lines, and a
// message says so.
TEST_F(Copias, avisa_de_la_retencion_de_antes) {
  // Each model has a total of 1120, and all are balanced. In `del_cliente` the customer keeps back
  // 50 and owes 1070, in `en_dos_partes` he has paid 1000 of this at once. `sin_retener` and
  // `sin_contabilizar` have no line for the tax. In `propia` and `asumida` it is a debt on 201003
  // with a cost on 601002, and in `al_pagar` it is taken from the payment.
  const std::vector<Line> del_cliente{{"101003", 1070}, {"201002", -120}, {"201003", 50}, {"401001", -1000}},
      en_dos_partes{{"101003", 70}, {"101001", 1000}, {"201002", -120}, {"201003", 50}, {"401001", -1000}},
      sin_retener{{"101003", 1120}, {"201002", -120}, {"401001", -1000}},
      propia{{"101003", 1120}, {"201002", -120}, {"601002", 50}, {"201003", -50}, {"401001", -1000}},
      asumida{{"201001", -1120}, {"101004", 120}, {"201003", -50}, {"601002", 50}, {"101005", 1000}},
      sin_contabilizar{{"201001", -1120}, {"101004", 120}, {"101005", 1000}},
      al_pagar{{"101002", -1070}, {"201003", -50}, {"201001", 1120}};
  // "activo = 'S'" changes no account and stands for a type that is still the same. The other
  // changes take effect after the model was stored. If the type gets the account 102001, the tax
  // of 100 moves there. If it gets none, the copied 201003 remains with 100, twice the model's 50,
  // and the message is expected. The changes add up, so the order of the cases for one type
  // matters.
  const struct {
    const char* tipo;
    const std::vector<Line>& modelo;
    const char *cambio, *asiento;  // `cambio` remains for the next cases
    bool avisa = false;
  } casos[] = {
      {"CRE", asumida, "activo = 'S'",
       "201001 -2240.00, 101004 240.00, 201003 -100.00, 601002 100.00, 101005 2000.00"},
      {"CRE", sin_contabilizar, "idf_cuenta_contable_isr = NULL",
       "201001 -2240.00, 101004 240.00, 101005 2000.00"},
      {"RET", en_dos_partes, "activo = 'S'",
       "101003 140.00, 101001 2000.00, 201002 -240.00, 201003 100.00, 401001 -2000.00"},
      {"RET", sin_retener, "activo = 'S'", "101003 2140.00, 201002 -240.00, 201003 100.00, 401001 -2000.00"},
      {"RET", del_cliente, "idf_cuenta_contable_isr = '102001'",
       "101003 2140.00, 201002 -240.00, 102001 100.00, 401001 -2000.00"},
      {"RET", del_cliente, "idf_cuenta_contable_isr = NULL",
       "101003 2140.00, 201002 -240.00, 201003 100.00, 401001 -2000.00", true},
      {"RET", del_cliente, "idf_cuenta_contable_docto = NULL",
       "101003 2140.00, 201002 -240.00, 201003 100.00, 401001 -2000.00"},
      {"ISR", del_cliente, "activo = 'S'",
       "101003 2240.00, 201002 -240.00, 201003 -100.00, 601002 100.00, 401001 -2000.00"},
      {"ISR", propia, "idf_cuenta_contable_isr = NULL",
       "101003 2240.00, 201002 -240.00, 601002 100.00, 201003 -100.00, 401001 -2000.00", true},
      {"ISR", propia, "idf_cuenta_contable_isr_credito = NULL",
       "101003 2240.00, 201002 -240.00, 601002 100.00, 201003 -100.00, 401001 -2000.00", true},
      {"PAG", al_pagar, "idf_cuenta_contable_isr = NULL", "101002 -2140.00, 201003 -100.00, 201001 2240.00",
       true},
  };
  Connection& bd = oficina.otra_estacion();
  // Gives each model its own number and description. The models of earlier cases stay stored, and
  // the list must find the right one.
  int numero = 0;
  for (const auto& [tipo, modelo, cambio, esperado, avisa] : casos) {
    SCOPED_TRACE(std::string(tipo) + ": " + cambio);
    const QString descripcion = QString("Modelo %1").arg(++numero);
    write_entry(bd, tipo, QByteArray::number(numero), {2024, 5, 3}, modelo,
                {{"valor", 1120}, {"retencion_isr", 50}, {"descripcion", descripcion}});
    // The type changes after its model was written and before the window is opened, as at the turn
    // of the year: the model follows the old accounts, the new document the changed ones.
    bd.execute(QString("UPDATE documentos SET %1 WHERE id_documento = '%2'").arg(cambio, tipo));
    ASSERT_FALSE(bd.commit());
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "5-5");
    // Enter accepts the NIT first, so that the total is booked with the taxes that belong to 5-5.
    total(hoja.tecla(Key::Enter), "2240");
    oficina.elegir(descripcion);
    hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
    EXPECT_EQ(asiento(hoja), esperado);
    // The message names the model's own 50.00 and not the 100.00 in the copy. Comparing with
    // `avisa` also makes the test fail if a message appears where none is expected.
    EXPECT_EQ(oficina.mensaje().texto.startsWith("El documento copiado tiene 50.00 de ISR"), avisa);
    oficina.elegir("Si");
    hoja.cerrar();
  }
}
