// Tests corrections of documents: when the user changes the header, the program must change the journal
// lines.
#include "common/saldos.h"
#include "tests/journal/con_impuestos.h"

namespace {

// Turns what a user may do in a sheet into a value of type Paso, a function that does it to a
// given sheet. So a test can list the steps of a case in a table and run them later, in order.
// Nothing happens when a Paso is made, only when it is called. The lambdas keep the pointers to
// their texts, not copies, so a text must live until its step has run. Literals do.
class Correcciones : public ConImpuestos {
 protected:
  using Paso = std::function<void(Ventana&)>;

  // Hides the method of the base class, so the body has to name ConImpuestos. That method also
  // types the NIT 0-0 if the type has VAT and the field is empty. So a case that needs another
  // supplier from the start enters the NIT before the total.
  Paso total(const char* cantidad) {
    return [=, this](Ventana& hoja) { ConImpuestos::total(hoja, cantidad); };
  }
  // An empty total isn't the same as a total of 0. The lines stay when the field is emptied, as
  // the case "emptied" below shows, while a 0 clears their amounts.
  Paso vaciar() {
    return [](Ventana& hoja) { hoja.escribir("valor", "").tecla(Key::Delete).tecla(Key::Enter); };
  }
  // The step holds its own copy of the list, so a table may pass it in braces.
  Paso reparto(Campos campos) {
    return [=, this](Ventana& hoja) { repartir(hoja, campos); };
  }
  // Enter completes the field, so the sheet reacts to it before the next step.
  static Paso campo(const char* nombre, const char* texto) {
    return [=](Ventana& hoja) { hoja.escribir(nombre, texto).tecla(Key::Enter); };
  }
  // Lines count from 1, in the order of the sheet. So a number in a list of steps depends on the
  // lines that earlier steps have added or deleted.
  static Paso linea(int fila, const char* campo, const char* texto) {
    return [=](Ventana& hoja) {
      hoja.clic(campo, fila);
      // Selects what the field contains, so that the typed text replaces it.
      hoja->findChild<DataWindow*>("dw_2")->select_text(1, 100);
      hoja.teclear(texto).tecla(Key::Tab);
    };
  }
  // A minus sign means a credit: "-300" goes into the credit column as "300", since debe + 1 skips
  // the sign. Other amounts are debits.
  static Paso nueva(const char* cuenta, const char* debe) {
    return [=](Ventana& hoja) {
      auto linea = hoja.clic("valor").linea(cuenta);
      *debe == '-' ? linea.haber(debe + 1) : linea.debe(debe);
    };
  }
  Paso borrar(int fila) {
    return [=, this](Ventana& hoja) {
      // Queued first, because the question appears while the button is being pressed.
      oficina.elegir("Si");
      hoja.clic("debe", fila).pulsar("Eliminar detalle contable");
    };
  }
  // Queues no answer, for saves that should ask nothing.
  Paso salvar() {
    return [](Ventana& hoja) { hoja.tecla(Key::F11); };
  }
  // Saves the document and reads it back, so that the following steps meet a stored document, not
  // one whose lines the sheet has just written.
  Paso abrir_de_nuevo() {
    return [this](Ventana& hoja) {
      // Picks the document by its description. So a sheet needs the description "Corregido" before
      // this step can be used.
      oficina.elegir("Corregido");
      hoja.tecla(Key::F11).pulsar("Recuperar");
    };
  }
  // Saves, and answers the question about lines that don't agree with the total.
  Paso salvar_asi(const char* respuesta, const char* pregunta) {
    return [=, this](Ventana& hoja) {
      oficina.elegir(respuesta);
      hoja.tecla(Key::F11);
      // Compares the whole text, so other amounts in the question fail the test, too.
      EXPECT_EQ(oficina.pregunta(), pregunta);
    };
  }
};

}  // namespace

// The program may change the lines that it wrote for the old total, but must keep what the user
// decided about them. For example, the total goes from 1120 to 1220. The VAT becomes 1220 * 12 /
// 112 = 130.71, the expense 1220 - 130.71 = 1089.29. If the user had put 400 of the expense on
// another account, that line stays, and the line on the type's own account takes the rest, 689.29.
// If he had left no line there, the expense lines stay as they are, and the entry doesn't balance.
TEST_F(Correcciones, el_asiento_sigue_a_su_encabezado) {
  // The last column is the entry after the steps, as asiento() returns it: debits are positive,
  // credits negative, and lines with 0 are left out.
  const struct {
    const char* caso;
    const char* tipo;
    std::vector<Paso> pasos;
    const char* asiento;
  } casos[] = {
      {"another account",
       "CRE",
       {total("1120"), linea(1, "cuenta", "101001"), total("1220")},
       "101001 -1220.00, 101004 130.71, 101005 1089.29"},
      {"the same in a stored document",
       "CRE",
       {total("1120"), linea(1, "cuenta", "101001"), linea(3, "cuenta", "601002"), abrir_de_nuevo(),
        total("1220")},
       "101001 -1220.00, 101004 130.71, 601002 1089.29"},
      {"mistyped, even on the other side",
       "CRE",
       {total("1120"), linea(1, "cuenta", "101001"), total("-1120"), total("0"), vaciar(), total("1120")},
       "101001 -1120.00, 101004 120.00, 101005 1000.00"},
      {"emptied",
       "CRE",
       {total("1120"), linea(1, "cuenta", "101001"), abrir_de_nuevo(), vaciar()},
       "101001 -1120.00, 101004 120.00, 101005 1000.00"},
      {"divided for the VAT books",
       "CRE",
       {total("1120"), linea(3, "cuenta", "601003"),
        reparto({{"otros_impuestos", "448"}, {"bienes", "0"}, {"combustibles", "672"}})},
       "201001 -1120.00, 101004 72.00, 601003 1048.00"},
      {"another supplier",
       "CRE",
       {total("1120"), linea(1, "cuenta", "101001"), campo("nit", "5-P")},
       "101001 -1064.00, 201003 -56.00, 101005 1120.00"},
      {"another supplier in a stored document",
       "CRE",
       {total("1120"), linea(1, "cuenta", "101001"), abrir_de_nuevo(), campo("nit", "5-P")},
       "101001 -1064.00, 101005 1120.00, 201003 -56.00"},
      {"a tax withheld otherwise",
       "CRE",
       {campo("nit", "5-5"), total("1120"), linea(1, "cuenta", "101001"), campo("retencion_isr", "40")},
       "101001 -1080.00, 101004 120.00, 201003 -40.00, 101005 1000.00"},
      {"a tax withheld otherwise in a stored document",
       "CRE",
       {campo("nit", "5-5"), total("1120"), linea(1, "cuenta", "101001"), abrir_de_nuevo(),
        campo("retencion_isr", "40")},
       "101001 -1080.00, 101004 120.00, 201003 -40.00, 101005 1000.00"},
      {"which stays when goods turn out to be services",
       "CRE",
       {total("1120"), campo("retencion_isr", "40"), reparto({{"bienes", "120"}, {"servicios", "1000"}})},
       "201001 -1080.00, 101004 120.00, 201003 -40.00, 101005 1000.00"},
      {"unless a part turns out to be exempt, and he wants it reckoned",
       "CRE",
       {total("1120"), campo("retencion_isr", "40"),
        [this](Ventana& hoja) {
          // The exempt 448 leaves 672 with VAT, which is 672 * 12 / 112 = 72. This calls the typed
          // tax of 40 into question. With No the program reckons it anew, and for the supplier
          // 0-0, who has no rate, that gives none. So the supplier's line goes back to the full
          // 1120.
          oficina.en_el_dialogo([this](Ventana& iva) {
            iva.escribir("otros_impuestos", "448").escribir("bienes", "672").tecla(Key::Divide);
            oficina.elegir("No");
          });
          // F2 opens the dialog, so its handler has to be queued before this.
          hoja.clic("valor").tecla(Key::F2);
        }},
       "201001 -1120.00, 101004 72.00, 101005 1048.00"},
      {"which stays where nobody reckons it",
       "PAG",
       {total("500"), campo("retencion_isr", "50"), total("600")},
       "101002 -550.00, 201003 -50.00, 201001 600.00"},
      {"the employees' tax of a stored payroll, which isn't withheld of the total",
       "PAG",
       {total("700"), linea(2, "debe", "1000"), nueva("201003", "-300"), abrir_de_nuevo(), total("800")},
       "101002 -800.00, 201001 1100.00, 201003 -300.00"},
      {"the same typed before its total",
       "PAG",
       {nueva("101002", "-700"), nueva("201003", "-300"), nueva("601001", "1000"), total("700"),
        total("800")},
       // The entry no longer balances: only the user knows which other line must grow.
       "101002 -800.00, 201003 -300.00, 601001 1000.00"},
      {"VAT that isn't deducted",
       "CRE",
       {total("1120"), borrar(2), linea(2, "debe", "1120"), total("0.01"), total("1220")},
       "201001 -1220.00, 101005 1220.00"},
      {"nor in a stored document",
       "CRE",
       {total("1120"), abrir_de_nuevo(), borrar(2), linea(2, "debe", "1120"), total("1220")},
       "201001 -1220.00, 101005 1220.00"},
      {"booked on the expense's account, in a stored document",
       "CRE",
       {total("1120"), linea(2, "cuenta", "101005"), [this](Ventana&) { oficina.elegir("Si"); },
        abrir_de_nuevo(), total("560")},
       "201001 -560.00, 101005 60.00, 101005 500.00"},
      {"an expense that was divided",
       "CRE",
       {total("1120"), borrar(3), nueva("601002", "600"), nueva("601003", "400"), total("1220")},
       "201001 -1220.00, 101004 130.71, 601002 600.00, 601003 400.00"},
      {"divided, and the next total mistyped",
       "CRE",
       {total("1120"), linea(3, "debe", "600"), nueva("601002", "400"), total("112"), total("11.20"),
        total("1220")},
       "201001 -1220.00, 101004 130.71, 101005 689.29, 601002 400.00"},
      {"lines that were corrected first",
       "CRE",
       {total("1120"), linea(3, "debe", "600"), nueva("601002", "400"), linea(1, "haber", "1220"),
        linea(2, "debe", "130.71"), linea(4, "debe", "489.29"), total("1220")},
       "201001 -1220.00, 101004 130.71, 101005 600.00, 601002 489.29"},
      {"VAT that differs by a cent, beside an expense that is as large",
       "CRE",
       {total("1120"), linea(2, "debe", "119.99"), linea(3, "debe", "880.01"), nueva("601002", "120"),
        abrir_de_nuevo(), total("1220")},
       "201001 -1220.00, 101004 130.71, 101005 969.29, 601002 120.00"},
      {"typed anew after its lines were deleted, and divided",
       "CRE",
       {total("1120"), borrar(1), borrar(1), borrar(1),
        [this](Ventana& hoja) {
          // Accepts the proposed division unchanged. The point is that the sheet, whose lines are
          // gone, writes them anew for the same total.
          oficina.en_el_dialogo([](Ventana& iva) { iva.tecla(Key::Divide); });
          hoja.escribir("valor", "1120").tecla(Key::F2);
        }},
       "201001 -1120.00, 101004 120.00, 101005 1000.00"},
      {"typed before the total",
       "CRE",
       {nueva("101001", "-1120"), nueva("101004", "120"), nueva("601002", "1000"), total("112"),
        total("1130"), total("1120"), total("1220")},
       "101001 -1220.00, 101004 130.71, 601002 1089.29"},
      {"typed before a total that is mistyped twice",
       "CRE",
       {nueva("201001", "-1120"), nueva("101004", "120"), nueva("601002", "1000"), total("112"),
        total("1130")},
       "201001 -1120.00, 101004 120.00, 601002 1000.00"},
      {"an amount that was typed before the total, and isn't bent by the save",
       "CHQ",
       {nueva("601002", "60"), total("33.33"),
        [this](Ventana& hoja) {
          // A debit of 60 against a credit of 33.33 can't be saved. The program must say so, and
          // not change the typed 60 to make the entry balance.
          hoja.tecla(Key::F11);
          EXPECT_TRUE(oficina.mensaje().texto.startsWith("El asiento contable no cuadra"));
        }},
       "601002 60.00, 101002 -33.33"},
  };
  // Keeps the save from asking about the supplier's balance in the cases in which cash was paid.
  EXPECT_FALSE(oficina.otra_estacion().execute_and_commit("UPDATE documentos SET signo_cxp = 0"));
  for (const auto& [caso, tipo, pasos, asiento] : casos) {
    SCOPED_TRACE(caso);
    // The description is what abrir_de_nuevo() looks for.
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("descripcion", "Corregido");
    for (const Paso& paso : pasos) paso(hoja);
    // Needs this->, because the table's column asiento hides the method of the same name.
    // EXPECT_STREQ compares the texts, where EXPECT_EQ would compare two pointers.
    EXPECT_STREQ(qPrintable(this->asiento(hoja)), asiento);
    // Removes what the steps may have saved. Otherwise the next case would find two documents
    // called "Corregido".
    oficina.otra_estacion().execute("DELETE FROM documentos_contables");
    EXPECT_FALSE(oficina.otra_estacion().commit());
    oficina.elegir("Si");
    hoja.cerrar();
  }
}

// When the user corrects the total, the program must find the lines that it wrote for the old total, and
// change them. This must work even if the supplier or the document type has changed since.
TEST_F(Correcciones, el_iva_es_el_de_hoy_aunque_el_proveedor_o_el_tipo_hayan_cambiado) {
  // The document is saved with a total of 1120 under the first setting, then the second one is
  // made, and the total is doubled. Without VAT, the whole 2240 is expense. With it, 2240 * 12 /
  // 112 = 240 is VAT. In the last two cases the stored entry has no line for the VAT, so this line
  // comes after the expense.
  const struct {
    const char *antes, *despues, *asiento;
  } casos[] = {
      {"UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'N' WHERE nit = '0-0'",
       "UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'S' WHERE nit = '0-0'",
       "201001 -2240.00, 101005 2240.00"},
      {"UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'S' WHERE nit = '0-0'",
       "UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'N' WHERE nit = '0-0'",
       "201001 -2240.00, 101005 2000.00, 101004 240.00"},
      {"UPDATE documentos SET idf_cuenta_contable_iva = NULL WHERE id_documento = 'CRE'",
       "UPDATE documentos SET idf_cuenta_contable_iva = '101004' WHERE id_documento = 'CRE'",
       "201001 -2240.00, 101005 2000.00, 101004 240.00"},
  };
  // The order matters: the last case doesn't set the supplier, and needs him as the second one
  // leaves him, with VAT.
  for (const auto& [antes, despues, asiento] : casos) {
    SCOPED_TRACE(despues);
    EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(antes));
    Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("descripcion", "Corregido");
    for (const Paso& paso : {campo("nit", "0-0"), total("1120"), salvar()}) paso(hoja);
    EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(despues));
    // Retyping the total makes the program recognize the lines that it wrote under the old
    // setting, although today's setting would give other ones.
    for (const Paso& paso : {abrir_de_nuevo(), total("2240")}) paso(hoja);
    EXPECT_EQ(this->asiento(hoja), asiento);
    hoja.tecla(Key::F11);
    EXPECT_FALSE(oficina.otra_estacion().execute_and_commit("DELETE FROM documentos_contables"));
  }
}

// The account statement of a customer or supplier must agree with the ledger, even if the document type or
// the party changes while the document is entered, or afterwards.
TEST_F(Correcciones, lo_que_alguien_debe_es_lo_que_su_cuenta_dice) {
  // A case without a change passes nullptr. Then nothing is run, and the empty Fault satisfies the
  // check.
  const auto cambiar = [this](const char* sql) {
    EXPECT_FALSE(sql ? oficina.otra_estacion().execute_and_commit(sql) : Fault());
  };
  // Gives the income tax the sign opposite to the document's, so that the type now withholds it.
  // It is applied after the save, and mustn't alter what the statement says about the stored
  // document.
  const char* tipo_con_isr =
      "UPDATE documentos SET idf_cuenta_contable_isr = '201003', signo_isr = -signo_contable "
      "WHERE id_documento IN ('VEN', 'CON')";
  const char* pequeno =
      "UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'S', porcentaje_retencion = 10 "
      "WHERE nit = '5-5'";
  const char* sin_isr = "UPDATE documentos SET idf_cuenta_contable_isr = NULL WHERE id_documento = 'CRE'";
  const char* otra_cuenta =
      "UPDATE documentos SET idf_cuenta_contable_docto = '101003' WHERE id_documento = 'CRE'";
  // The second column is run after the total was typed, the fourth after the document was saved.
  // In between come the steps, which must bring the lines up to date. For example, 112 has 12 of
  // VAT. But if the supplier becomes a small taxpayer with 10 %, there is no VAT, the tax is 10 %
  // of the whole 112, and he gets 112 - 11.20 = 100.80.
  const struct {
    const char *tipo, *entretanto;
    std::vector<Paso> pasos;
    const char *despues, *asiento;
  } casos[] = {
      {"VEN", nullptr, {salvar()}, tipo_con_isr, "101003 112.00, 201002 -12.00, 401001 -100.00"},
      {"CON", nullptr, {salvar()}, tipo_con_isr, "101001 -112.00, 101004 12.00, 101005 100.00"},
      {"CRE", pequeno, {salvar()}, nullptr, "201001 -100.80, 201003 -11.20, 101005 112.00"},
      {"CRE", pequeno, {campo("nit", "5-5")}, nullptr, "201001 -100.80, 201003 -11.20, 101005 112.00"},
      {"CRE", sin_isr, {salvar()}, nullptr, "201001 -112.00, 101004 12.00, 101005 100.00"},
      {"CRE", otra_cuenta, {salvar()}, nullptr, "101003 -112.00, 101004 12.00, 101005 100.00"},
  };
  cambiar("UPDATE empresas SET tasa_isr = 5");
  // Lets these two types count in the account statements, the sale for customers and the cash
  // purchase for suppliers. So the program has to ask for both balances below.
  cambiar("UPDATE documentos SET signo_cxc = 1 WHERE id_documento = 'VEN'");
  cambiar("UPDATE documentos SET signo_cxp = 1 WHERE id_documento = 'CON'");
  // The changes to the type CRE aren't undone between the cases, so these cases come last. The
  // supplier and the types VEN and CON are reset in each round.
  for (const auto& [tipo, entretanto, pasos, despues, asiento] : casos) {
    SCOPED_TRACE(tipo);
    cambiar("DELETE FROM documentos_contables");
    cambiar(
        "UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'N', "
        "porcentaje_retencion = 5 WHERE nit = '5-5'");
    cambiar(
        "UPDATE documentos SET idf_cuenta_contable_isr = NULL "
        "WHERE id_documento IN ('VEN', 'CON')");
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "5-5");
    total("112")(hoja);
    // The sheet has already written its lines with the old data and isn't told of this change.
    cambiar(entretanto);
    for (const Paso& paso : pasos) paso(hoja);
    EXPECT_STREQ(qPrintable(this->asiento(hoja)), asiento);
    salvar()(hoja);
    cambiar(despues);
    // What customers owe minus what is owed to suppliers, up to a date after the documents. It is
    // 112 for the sale, and -100.80 for the purchase from the small taxpayer.
    const Number debe = f_saldo_anterior_cxc("0000000001", "5-5", QDate(2025, 1, 1)) -
                        f_saldo_anterior_cxp("0000000001", "5-5", QDate(2025, 1, 1));
    // The same amount according to the ledger. The cash account 101001 is included for the type
    // CON, whose line for the total is on it.
    EXPECT_EQ(debe, oficina.valor("SELECT SUM(cantidad) FROM detalles_de_diario "
                                  "WHERE idf_cuenta_contable IN ('101001', '101003', '201001')"));
  }
}

// If another workstation changes the document type, the supplier or the tax rates while a document is
// entered, the save books the total again. The accounts and amounts that the user has typed must stay.
TEST_F(Correcciones, lo_escrito_queda_aunque_otros_cambien_el_tipo_el_proveedor_o_las_tasas) {
  // The account comes with its quotes, so that NULL can be passed as well.
  const auto tipo = [](const char* cuenta, const char* id) {
    return QString("UPDATE documentos SET idf_cuenta_contable_%1 = %2 WHERE id_documento = 'CRE'")
        .arg(cuenta, id);
  };
  const auto proveedor = [](const char* es_pequeno, int retencion) {
    return QString(
               "UPDATE clientes_y_proveedores SET pequeno_contribuyente = '%1', "
               "porcentaje_retencion = %2 WHERE nit = '5-5'")
        .arg(es_pequeno)
        .arg(retencion);
  };
  const QString tasa = "UPDATE periodos_anuales SET tasa_de_iva = ";
  // The fourth column is for an undivided expense, which the user moved to 601003, with a tax of
  // 40 that he typed. The fifth is for an expense divided into 600 and the rest, with the
  // calculated tax of 50, 5 % of 1000. The undivided lines follow the change: at a rate of 10 %,
  // the VAT of 1120 is 1120 * 10 / 110 = 101.82. The divided ones stay, and if their VAT then
  // differs from the total's, the save asks the question in the last column.
  const struct {
    QString antes, entretanto;
    const char *con_cuenta_y_retencion, *con_el_gasto_dividido, *pregunta = "";
  } casos[] = {
      {tasa + "12", tasa + "12", "201001 -1080.00, 101004 120.00, 201003 -40.00, 601003 1000.00",
       "201001 -1070.00, 101004 120.00, 201003 -50.00, 101005 600.00, 601002 400.00"},
      {tipo("docto", "'201001'"), tipo("docto", "'101003'"),
       "101003 -1080.00, 101004 120.00, 201003 -40.00, 601003 1000.00",
       "101003 -1070.00, 101004 120.00, 201003 -50.00, 101005 600.00, 601002 400.00"},
      {tipo("complemento", "'101005'"), tipo("complemento", "'601001'"),
       "201001 -1080.00, 101004 120.00, 201003 -40.00, 601003 1000.00",
       "201001 -1070.00, 101004 120.00, 201003 -50.00, 601001 600.00, 601002 400.00"},
      {proveedor("N", 5), proveedor("S", 10), "201001 -1080.00, 201003 -40.00, 601003 1120.00",
       "201001 -1070.00, 101004 120.00, 201003 -50.00, 101005 600.00, 601002 400.00",
       "120.00 de IVA y su total 0.00"},
      {tasa + "12", tasa + "10", "201001 -1080.00, 101004 101.82, 201003 -40.00, 601003 1018.18",
       "201001 -1070.00, 101004 120.00, 201003 -50.00, 101005 600.00, 601002 400.00",
       "120.00 de IVA y su total 101.82"},
      {tipo("iva", "NULL"), tipo("iva", "'101004'"),
       "201001 -1080.00, 201003 -40.00, 101004 120.00, 601003 1000.00",
       "201001 -1070.00, 201003 -50.00, 101005 600.00, 601002 520.00", "0.00 de IVA y su total 120.00"},
  };
  const auto cambiar = [this](const QString& sql) {
    EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(sql));
  };
  for (const auto& [antes, entretanto, con_cuenta_y_retencion, con_el_gasto_dividido, pregunta] : casos)
    for (const bool esta_dividido : {false, true}) {
      SCOPED_TRACE(entretanto.toStdString());
      // Set explicitly for each round, because the change made meanwhile would otherwise still be
      // in force in the second one.
      cambiar(antes);
      Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "5-5");
      total("1120")(hoja);
      if (!esta_dividido) campo("retencion_isr", "40")(hoja);
      // The expense is the last line. Its number isn't fixed: without an account for the VAT there
      // is one line less.
      const int gasto = int(lineas(hoja).size());
      linea(gasto, esta_dividido ? "debe" : "cuenta", esta_dividido ? "600" : "601003")(hoja);
      if (esta_dividido) {
        hoja.linea("601002");
        // No amount is typed for 601002. The keys fill in what is missing, 400 beside an expense
        // of 1000, or 520 beside one of 1120 without VAT.
        hoja.tecla(Key::Enter).tecla(Key::Enter).tecla(Key::F5);
      }
      cambiar(entretanto);
      // Only divided lines can disagree with the new VAT. The step is made and run in one
      // statement, because qPrintable returns a pointer into a temporary, which is gone when the
      // statement ends. Kept for later, the step would read freed memory.
      if (esta_dividido && *pregunta)
        salvar_asi("Si",
                   qPrintable("El asiento lleva " + QString(pregunta) +
                              ", al que siguen los libros de IVA y los saldos. ¿Desea salvarlo así?"))(hoja);
      else
        salvar()(hoja);
      EXPECT_STREQ(qPrintable(asiento(hoja)), esta_dividido ? con_el_gasto_dividido : con_cuenta_y_retencion);
      EXPECT_EQ(oficina.filas("documentos_contables"), 1);
      cambiar("DELETE FROM documentos_contables");
      // Restores the type, the supplier or the rate for the next case.
      cambiar(antes);
    }
}

// Both suppliers are small taxpayers today, so the new NIT changes no line. But the purchase was booked with
// VAT, so the save must ask about it.
TEST_F(Correcciones, el_iva_de_otro_proveedor_se_pregunta) {
  // The last steps show the way out: after No, typing the total again books it without VAT, 1120
  // on the expense, and the save has nothing to ask.
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("descripcion", "Corregido");
  for (const Paso& paso : {campo("nit", "0-0"), total("1120"), salvar()}) paso(hoja);
  EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'S' WHERE nit = '0-0'"));
  for (const Paso& paso :
       {abrir_de_nuevo(), campo("nit", "3482157-6"),
        salvar_asi("No",
                   "El asiento lleva 120.00 de IVA y su total 0.00, al que siguen los libros de IVA y los "
                   "saldos. ¿Desea salvarlo así?"),
        total("1120"), salvar()})
    paso(hoja);
  EXPECT_EQ(asiento(hoja), "201001 -1120.00, 101005 1120.00");
}

// The save compares the VAT on the lines with the VAT of the total, 1120 * 12 / 112 = 120. It must
// notice a line that was changed by hand, and one that was deleted or moved to another account.
TEST_F(Correcciones, un_impuesto_que_solo_cambia_en_las_lineas_se_pregunta) {
  const char* aparte =
      "El asiento lleva 0.00 de IVA y su total 120.00, al que siguen los libros de IVA y los "
      "saldos. ¿Desea salvarlo así?";
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("descripcion", "Corregido");
  // The first two changes keep the entry in balance, 240 + 880 = 1120, so only the comparison with
  // the total can reveal the wrong VAT. After each No the sheet stays open with its lines, and the
  // next step goes on from there.
  for (const Paso& paso :
       {total("1120"), linea(2, "debe", "240"), linea(3, "debe", "880"),
        salvar_asi("No",
                   "El asiento lleva 240.00 de IVA y su total 120.00, al que siguen los libros de IVA y los "
                   "saldos. ¿Desea salvarlo así?"),
        // The document type names an account for the VAT, but the user may book the VAT on another account.
        // The save asks about this only if he has chosen the account of the expense line, or any account of
        // income, costs or expenses.
        linea(3, "debe", "1000"), borrar(2), nueva("101005", "120"), salvar_asi("No", aparte),
        linea(3, "cuenta", "601002"), salvar_asi("No", aparte), linea(3, "cuenta", "102001"),
        linea(2, "cuenta", "102001"), salvar_asi("No", aparte), linea(2, "cuenta", "101005"), salvar()})
    paso(hoja);
  EXPECT_EQ(asiento(hoja), "201001 -1120.00, 101005 1000.00, 102001 120.00");
  // The saves that were answered with No have stored nothing, and the last one has stored one
  // document.
  EXPECT_EQ(oficina.filas("documentos_contables"), 1);
  hoja.escribir("descripcion", "Otro texto").tecla(Key::F11);  // no amount has changed: nothing is asked

  // First the amounts of the two lines change, then only the division into goods and services,
  // with the same lines as before. Both times the VAT books are affected, so the save asks again
  // although the user has already said Yes once.
  for (const Paso& paso : {linea(3, "debe", "240"), linea(2, "debe", "880"), salvar_asi("Si", aparte),
                           reparto({{"bienes", "120"}, {"servicios", "1000"}}), salvar_asi("Si", aparte)})
    paso(hoja);
  // The new description is also written into the empty line at the end. This doesn't change the entry, so the
  // save asks nothing.
  hoja.escribir("descripcion", "Luz").tecla(Key::F11);
}

// The document type now names another expense account for the income tax. When the user saves an older sale
// again, he isn't asked about this.
TEST_F(Correcciones, un_isr_que_el_tipo_lleva_a_otro_gasto_no_se_pregunta) {
  Ventana hoja = abrir("ISR").tecla(Key::F4).escribir("descripcion", "Corregido");
  for (const Paso& paso : {total("1120"), salvar()}) paso(hoja);
  EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE documentos SET idf_cuenta_contable_isr_credito = '601003' WHERE id_documento = 'ISR'"));
  // The other NIT gives the save something to store. The save is expected to go through without a
  // question about the tax's expense line, which is still on the old account.
  for (const Paso& paso : {abrir_de_nuevo(), campo("nit", "5-5"), salvar()}) paso(hoja);
}

// The supplier has become a small taxpayer, whose invoices have no VAT. So the user is right to move the VAT
// to the expense, and nothing is asked.
TEST_F(Correcciones, el_iva_que_se_paso_al_gasto_no_se_pregunta) {
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("descripcion", "Corregido");
  for (const Paso& paso : {campo("nit", "0-0"), total("1120"), salvar()}) paso(hoja);
  EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'S' WHERE nit = '0-0'"));
  for (const Paso& paso : {abrir_de_nuevo(), borrar(2), nueva("601002", "120"), salvar()}) paso(hoja);
  // Makes sure that the save went through, and wasn't stopped by a question.
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM detalles_de_diario WHERE idf_cuenta_contable = '601002'"), 1);
}

// The bank's reports use the total of a cheque, not its journal lines. So the save must ask if the two
// differ.
TEST_F(Correcciones, un_cheque_por_otro_valor_que_su_total_se_pregunta) {
  Connection& bd = oficina.otra_estacion();
  // This bank account names no ledger account, unlike those in the next two tests.
  insert(bd, "cuentasbancarias", {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}});
  EXPECT_FALSE(
      bd.execute_and_commit("UPDATE documentos SET idf_cuentabancaria = 'B' WHERE id_documento = 'PAG'"));
  Ventana hoja = abrir("PAG").tecla(Key::F4);
  for (const Paso& paso :
       {total("500"), campo("retencion_isr", "50"), linea(1, "haber", "510"), linea(3, "debe", "560"),
        salvar_asi("No",
                   "El asiento lleva 510.00 en el banco y su total 450.00, al que siguen los libros "
                   "de IVA y los saldos. ¿Desea salvarlo así?"),
        linea(1, "haber", "450"), linea(3, "debe", "500"), salvar()})
    paso(hoja);
  EXPECT_EQ(asiento(hoja), "101002 -450.00, 201003 -50.00, 201001 500.00");
}

// Reports on banks, customers and suppliers use the document's total and NIT, the ledger uses its lines. So
// the save asks if they differ.
TEST_F(Correcciones, un_asiento_que_mueve_otro_saldo_que_su_total_se_pregunta) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "cuentasbancarias",
         {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}, {"idf_cuenta_contable", "101002"}});
  // Each text completes an UPDATE. Together they decide which types belong to the bank and to the
  // statements, and which accounts count as those of suppliers.
  for (const char* cambio :
       {"documentos SET idf_cuentabancaria = 'B' WHERE id_documento IN ('PAG', 'APE')",
        "documentos SET signo_cxp = -1 WHERE id_documento = 'PAG'",
        "documentos SET signo_cxc = 1 WHERE id_documento = 'VEN'",
        // The program writes no lines for the type CHQ: the user types them.
        "documentos SET signo_cxp = -1, idf_cuenta_contable_docto = NULL, "
        "idf_cuenta_contable_complemento = NULL WHERE id_documento = 'CHQ'",
        "cuentas_contables SET idf_tipo_de_cuenta = '0017' WHERE cuenta = '301001'",  // an account for loans
        // an account for suppliers abroad
        "cuentas_contables SET idf_tipo_de_cuenta = '0001' WHERE cuenta = '201002'"})
    bd.execute(QString("UPDATE ") + cambio);
  EXPECT_FALSE(bd.commit());
  const Paso nit = campo("nit", "5-5");
  // Without a question in the last column, the save must go through. For example, a cheque of
  // 1,010 with a commission of 10 pays the supplier 1,000, but his statement would take 1,010, so
  // the save asks. A cheque divided between 201001 and 201002 doesn't raise the question, because
  // both are accounts of suppliers. Neither does one for the rent without a NIT, as there is no
  // statement that it could falsify.
  const struct {
    const char *caso, *tipo;
    std::vector<Paso> pasos;
    const char* pregunta = nullptr;
  } casos[] = {
      {"a cheque for nobody", "PAG", {total("1000")}},
      {"a bank's first balance",
       "APE",
       {total("1000"), nueva("101002", "900"), nueva("301001", "-900")},
       "900.00 en el banco y su total 1,000.00, al que siguen los libros de IVA y los saldos"},
      {"a first entry without the bank", "APE", {nueva("101001", "1000"), nueva("301001", "-1000")}},
      {"a cheque of another bank",
       "PAG",
       {nit, total("500"), linea(1, "cuenta", "101001")},
       "0.00 en el banco y su total 500.00, al que siguen los libros de IVA y los saldos"},
      {"lines without a total",
       "CRE",
       {nit, nueva("601002", "100"), nueva("201001", "-100")},
       "100.00 y su total 0.00, al que siguen los libros de IVA y los saldos"},

      {"a supplier's cheque", "PAG", {nit, total("1000")}},
      {"for two accounts", "PAG", {nit, total("1000"), linea(2, "debe", "600"), nueva("201002", "400")}},
      {"for the rent",
       "PAG",
       {nit, total("1000"), linea(2, "cuenta", "601002")},
       "0.00 en cuentas de proveedores, y el estado de cuenta de [5-5] llevará 1,000.00"},
      {"the same without a NIT", "PAG", {total("1000"), linea(2, "cuenta", "601002")}},
      {"on the customers' account",
       "PAG",
       {nit, total("1000"), linea(2, "cuenta", "101003")},
       "0.00 en cuentas de proveedores, y el estado de cuenta de [5-5] llevará 1,000.00"},
      {"with a bank's commission, which he didn't get",
       "PAG",
       {nit, total("1010"), linea(2, "debe", "1000"), nueva("601002", "10")},
       "1,000.00 en cuentas de proveedores, y el estado de cuenta de [5-5] llevará 1,010.00"},
      {"typed line by line", "CHQ", {nit, total("1000"), nueva("201001", "1000"), nueva("101001", "-1000")}},
      {"for a loan",
       "CHQ",
       {nit, total("1000"), nueva("301001", "1000"), nueva("101001", "-1000")},
       "0.00 en cuentas de proveedores, y el estado de cuenta de [5-5] llevará 1,000.00"},
      {"on the wrong side of the cash that paid the former one",
       "CHQ",
       {nit, total("500"), nueva("101001", "500"), nueva("401001", "-500")},
       "0.00 en cuentas de proveedores, y el estado de cuenta de [5-5] llevará 500.00"},
      {"too small",
       "CHQ",
       {nit, total("1000"), nueva("201001", "900"), nueva("101001", "-900")},
       "900.00 en cuentas de proveedores, y el estado de cuenta de [5-5] llevará 1,000.00"},
      {"a sale, half of it in cash",
       "VEN",
       {nit, total("1120"), linea(1, "debe", "620"), nueva("101001", "500")},
       "620.00 en cuentas de clientes, y el estado de cuenta de [5-5] llevará 1,120.00"},
      {"a stored purchase that was paid in cash",
       "CRE",
       {campo("nit", "0-0"), campo("descripcion", "Corregido"), total("1120"), abrir_de_nuevo(), borrar(1),
        nueva("101001", "-1120")},
       "0.00 en cuentas de proveedores, y el estado de cuenta de [0-0] llevará 1,120.00"},
      {"one that is owed", "CRE", {campo("nit", "0-0"), total("224")}},
      {"one that is owed and paid at once",
       "CRE",
       {campo("nit", "0-0"), total("336"), nueva("201001", "336"), nueva("101002", "-336")},
       "0.00 en cuentas de proveedores, y el estado de cuenta de [0-0] llevará 336.00"},
      {"the same of another supplier",
       "CRE",
       {campo("nit", "5-P"), total("100"), borrar(1), nueva("101001", "-95")},
       "0.00 en cuentas de proveedores, y el estado de cuenta de [5-P] llevará 95.00"},
      {"a payroll, paid in two ways",
       "PDA",
       {campo("valor", "950"), nueva("601001", "1000"), nueva("201003", "-50"), nueva("101001", "-450"),
        nueva("101002", "-500")}},
  };
  for (const auto& [caso, tipo, pasos, pregunta] : casos) {
    SCOPED_TRACE(caso);
    Ventana hoja = abrir(tipo).tecla(Key::F4);
    for (const Paso& paso : pasos) paso(hoja);
    // Yes saves the document in spite of the difference, so that each case leaves one behind for
    // the count at the end.
    if (pregunta) oficina.elegir("Si");
    hoja.tecla(Key::F11);
    if (pregunta) {
      // Cuts off the text at the final question, and whatever advice follows it. The table needs
      // only the part with the amounts.
      EXPECT_EQ(oficina.pregunta().texto.section(". ¿", 0, 0), "El asiento lleva " + QString(pregunta));
    }
    hoja.cerrar();
  }
  // A save that was stopped by an unexpected question or message would make this count too small.
  EXPECT_EQ(oficina.filas("documentos_contables"), int(std::size(casos)));
}

// With a discount or a withheld tax, a payment is smaller than the debt that it settles. If the user enters
// the discount or the tax in the wrong place, the save tells him the right one. After his correction, ledger
// and account statement agree, and the save asks nothing.
TEST_F(Correcciones, un_pago_con_descuento_o_retencion_salda_lo_mismo_en_libros_y_estado_de_cuenta) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "cuentasbancarias",
         {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}, {"idf_cuenta_contable", "101002"}});
  // Each text completes an UPDATE of the document types. The signs decide whether a type raises or
  // lowers what is owed.
  for (const char* cambio :
       {"idf_cuentabancaria = 'B', signo_cxp = -1, usa_isr = '2' WHERE id_documento IN ('PAG', 'CHQ')",
        // In this test, FAC is the type for cash from customers, and PDA for discounts by suppliers.
        "signo_cxc = -1, idf_cuenta_contable_docto = '101001', idf_cuenta_contable_complemento = '101003' "
        "WHERE id_documento = 'FAC'",
        "signo_cxp = -1, idf_cuenta_contable_docto = '201001', idf_cuenta_contable_complemento = '401001' "
        "WHERE id_documento = 'PDA'",
        // The type APE is for debts to suppliers, whose lines the user types.
        "signo_cxp = 1, signo_contable = NULL WHERE id_documento = 'APE'"})
    bd.execute(QString("UPDATE documentos SET ") + cambio);
  EXPECT_FALSE(bd.commit());
  const char* como_se_ingresa =
      "un pago o un descuento, con uno que sí. El ISR retenido va en este documento, en \"ISR\".";
  const char* del_total = "al que siguen los libros de IVA y los saldos. ¿Desea salvarlo así?";
  // The debt is 1120 in each case. The fourth column is the end of the question that the first
  // save must ask, or nullptr if the steps are right at once. The next column has the corrections.
  // The last one is a discount that gets a document of its own.
  const struct {
    const char *caso, *tipo;
    std::vector<Paso> pasos;
    const char* consejo = nullptr;
    std::vector<Paso> corregir = {};
    const char* descuento = nullptr;
  } casos[] = {
      {"a withheld tax", "PAG", {total("1120"), campo("retencion_isr", "50")}},
      {"a certificate for what a customer withheld",
       "FAC",
       {campo("valor", "1120"), linea(1, "debe", "1070"), nueva("101004", "50")}},
      {"a withheld tax beside the cheque's value",
       "PAG",
       {total("1070"), linea(2, "debe", "1120"), nueva("201003", "-50")},
       del_total,
       {campo("retencion_isr", "50"), total("1120")}},
      {"a withheld tax in the cheque's value",
       "PAG",
       {total("1120"), linea(1, "haber", "1070"), nueva("201003", "-50")},
       del_total,
       {campo("retencion_isr", "50")}},
      {"a discount beside it",
       "CHQ",
       {total("1100"), linea(2, "debe", "1120"), nueva("401001", "-20")},
       como_se_ingresa,
       {linea(2, "debe", "1100"), borrar(3)},
       "20"},
      {"a discount in it",
       "CHQ",
       {total("1120"), linea(1, "haber", "1100"), nueva("401001", "-20")},
       del_total,
       {borrar(3), total("1100")},
       "20"},
      {"a bank's commission",
       "CHQ",
       {total("1140"), linea(2, "debe", "1120"), nueva("601002", "20")},
       como_se_ingresa,
       {borrar(3), total("1120")}},
      {"a debt that is paid in part at once",
       "APE",
       {campo("valor", "1120"), nueva("601002", "1120"), nueva("201001", "-620"), nueva("101001", "-500")},
       como_se_ingresa,
       {linea(2, "haber", "1120"), borrar(3)}},
  };
  for (const auto& [caso, tipo, pasos, consejo, corregir, descuento] : casos) {
    SCOPED_TRACE(caso);
    Ventana hoja = abrir(tipo).tecla(Key::F4);
    // Entered first, because the types used here don't get a NIT from total(). The supplier 0-0
    // has no rate, so a withheld tax appears only where a step types it.
    campo("nit", "0-0")(hoja);
    for (const Paso& paso : pasos) paso(hoja);
    if (consejo) {
      // No stops the save, so the corrections are made to a document that isn't stored yet.
      oficina.elegir("No");
      hoja.tecla(Key::F11);
      EXPECT_TRUE(oficina.pregunta().texto.endsWith(consejo)) << oficina.pregunta().texto.toStdString();
    }
    // For the cases without advice the list is empty, and the save below is their first one.
    for (const Paso& paso : corregir) paso(hoja);
    hoja.tecla(Key::F11);
    if (descuento) {
      // The type PDA stands for the discount here. For example, a cheque of 1100 and a discount of
      // 20 together settle the debt of 1120.
      Ventana aparte = abrir("PDA").tecla(Key::F4);
      for (const Paso& paso : {campo("nit", "0-0"), total(descuento), salvar()}) paso(aparte);
    }
    // The ledger's side: what was booked on the accounts of suppliers (201001) and customers
    // (101003), from the payment and the discount together.
    const Number saldado = oficina.valor(
        "SELECT SUM(cantidad) FROM detalles_de_diario WHERE idf_cuenta_contable IN ('201001', '101003')");
    // The sign depends on the case. A payment to a supplier is a debit, a receipt from a customer
    // or a new debt is a credit.
    EXPECT_EQ(abs(saldado), 1120);
    const Date despues = QDate(2024, 12, 31);
    // The statements' side. A case touches either customers or suppliers, so one of the two
    // balances is 0, and the sum is the other one.
    EXPECT_EQ(abs(f_saldo_anterior_cxc("0000000001", "0-0", despues) +
                  f_saldo_anterior_cxp("0000000001", "0-0", despues)),
              1120);
    EXPECT_FALSE(bd.execute_and_commit("DELETE FROM documentos_contables"));
  }
}

// The bank reconciliation of a month contains this cheque, and balances only with its present amount. So the
// user is asked before he changes this amount or deletes the cheque.
TEST_F(Correcciones, un_cheque_ya_conciliado_no_cambia_sin_preguntar) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "cuentasbancarias", {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}});
  bd.execute("UPDATE documentos SET idf_cuentabancaria = 'B' WHERE id_documento = 'PAG'");
  EXPECT_FALSE(bd.commit());
  Ventana hoja = abrir("PAG").tecla(Key::F4).escribir("descripcion", "Corregido");
  for (const Paso& paso : {total("500"), salvar()}) paso(hoja);
  // Reconciles the cheque from outside. The tax becomes NULL, which the save must treat like 0
  // when it compares the old amounts with the new ones.
  EXPECT_FALSE(
      bd.execute_and_commit("UPDATE documentos_contables "
                            "SET idf_periodo_conciliacion = '2024-06', retencion_isr = NULL"));
  // The sheet still has the document as it was before the reconciliation, so it is read again.
  oficina.elegir("Corregido");
  hoja.pulsar("Recuperar");
  total("500")(hoja);  // the total is the same, so the save doesn't ask
  hoja.tecla(Key::F11);
  const QString pregunta =
      "Este documento ya está conciliado en Junio de 2024, que cuadra con lo que tiene ahora.\r\n\r\n"
      "¿Desea cambiarlo o eliminarlo de todas formas?\r\n\r\nPAG #1 del 01/05/2024, Corregido, 500.00";
  // The three ways to change or remove the cheque ask the same question, and it names the stored
  // 500.00 even when 600 has been typed.
  for (const char* boton : {"Eliminar el documento", "Anulación por reducción cero", "Salvar"}) {
    // Saving asks only if an amount differs, so this case needs another total first. The other two
    // buttons need no change.
    if (Text(boton) == "Salvar") total("600")(hoja);
    oficina.elegir("No");
    hoja.pulsar(boton);
    EXPECT_EQ(oficina.pregunta().texto, pregunta) << boton;
  }
  // The three refusals have left the cheque as it was.
  EXPECT_EQ(oficina.valor("SELECT valor FROM documentos_contables"), 500);
  oficina.elegir("Si");
  salvar()(hoja);
  EXPECT_EQ(oficina.valor("SELECT valor FROM documentos_contables"), 600);

  // Undoes the cheque's reconciliation. Below, another workstation reconciles it again while the user answers
  // a question.
  bd.execute("UPDATE documentos_contables SET idf_periodo_conciliacion = NULL");
  EXPECT_FALSE(bd.commit());
  // Lines of 700 against a total of 650 make the save ask about the difference. This gives the
  // other workstation its moment.
  for (const Paso& paso : {total("650"), linea(1, "haber", "700"), linea(2, "debe", "700")}) paso(hoja);
  // The first answer belongs to the question about the lines, and reconciles the cheque before it
  // says Yes. The No is for a second question, which can come only if the save looks at the stored
  // document again after the first one.
  oficina
      .en_el_dialogo([&](Ventana& otra) {
        EXPECT_FALSE(
            bd.execute_and_commit("UPDATE documentos_contables SET idf_periodo_conciliacion = '2024-06'"));
        otra.elegir("Si");
      })
      .elegir("No");
  salvar()(hoja);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("Este documento ya está conciliado"));
  // Neither the 650 nor the lines of 700 were stored.
  EXPECT_EQ(oficina.valor("SELECT valor FROM documentos_contables"), 600);
}

// The tax withheld from a supplier may differ from what the program calculates. So the program asks before it
// replaces a tax that the user has typed.
TEST_F(Correcciones, el_isr_que_se_escribio_no_se_cambia_sin_preguntar) {
  // With Yes the tax of 40 stays, and the supplier gets 2240 - 40 = 2200. With No it becomes what
  // the program calculates, 0 for a supplier without a rate, and he gets the full 2240.
  const struct {
    const char *respuesta, *asiento;
  } casos[] = {{"Si", "201001 -2200.00, 101004 240.00, 201003 -40.00, 101005 2000.00"},
               {"No", "201001 -2240.00, 101004 240.00, 101005 2000.00"}};
  for (const auto& [respuesta, asiento] : casos) {
    Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("descripcion", "Corregido");
    for (const Paso& paso :
         {campo("nit", "0-0"), total("1120"), campo("retencion_isr", "40"), abrir_de_nuevo(), vaciar()})
      paso(hoja);
    EXPECT_EQ(hoja.celda("retencion_isr"), "40.00") << "waits for another total";
    // These are the steps of total(), written out because the answer about the tax must be queued
    // after the one about the VAT and before the total is typed.
    responder(Key::Subtract);
    oficina.elegir(respuesta);
    hoja.escribir("valor", "2240").tecla(Key::Enter);
    EXPECT_EQ(oficina.pregunta(),
              "El documento tiene 40.00 de ISR retenido, y el programa calcularía 0.00. ¿Desea dejar el que "
              "tiene?");
    // The argument is evaluated first, so the document is saved before its lines are read.
    EXPECT_STREQ(qPrintable(this->asiento(hoja.tecla(Key::F11))), asiento);
    EXPECT_FALSE(oficina.otra_estacion().execute_and_commit("DELETE FROM documentos_contables"));
  }
}

TEST_F(Correcciones, no_se_retiene_lo_que_el_tipo_no_contabiliza) {
  // The fixture gives the type NDV no account for the tax, and NDC has one.
  Ventana hoja = abrir("NDV").tecla(Key::F4);
  total("112")(hoja);
  hoja.escribir("retencion_isr", "5").tecla(Key::Enter);
  EXPECT_EQ(oficina.mensaje(),
            "Este tipo de documento no tiene cuenta para el ISR retenido. Se le pone en Configuración > "
            "Tipos de documentos, y vale para los documentos que se empiecen después.");
  // Esc takes back the refused 5, so the document can be saved, with a tax of 0.
  hoja.tecla(Key::Esc).tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT retencion_isr FROM documentos_contables"), 0);

  // The save must refuse a withheld tax if the type has lost its account for it.
  Ventana otra = abrir("NDC").tecla(Key::F4);
  total("112")(otra);
  campo("retencion_isr", "5")(otra);
  // The tax was valid when it was typed. Only a check at the save can notice that the account is
  // gone.
  EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE documentos SET idf_cuenta_contable_isr = NULL WHERE id_documento = 'NDC'"));
  otra.tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Este tipo de documento no tiene cuenta para el ISR"));
  otra.teclear("0").tecla(Key::F11);  // the cursor is in the field for the tax
  // With the tax at 0, the supplier's line is the full 112 again.
  EXPECT_EQ(asiento(otra), "201001 -112.00, 101004 12.00, 101005 100.00");
  EXPECT_EQ(oficina.filas("documentos_contables"), 2);
}

// A withheld tax above the total is refused. It may be an account code that was typed into the wrong field,
// and would become a debt to the tax office.
TEST_F(Correcciones, no_se_retiene_mas_que_el_total) {
  // The limit is the total itself: a cent more is refused. Without a total the limit is 0. For a
  // negative total the sizes are compared, since -601004 is less than -500 as a number, but is
  // still too much.
  const struct {
    std::vector<Paso> pasos;
    const char* retencion;
  } casos[] = {{{}, "601004"}, {{total("500")}, "500.01"}, {{total("-500")}, "-601004"}};
  for (const auto& [pasos, retencion] : casos) {
    Ventana hoja = abrir("PAG").tecla(Key::F4);
    for (const Paso& paso : pasos) paso(hoja);
    hoja.escribir("retencion_isr", retencion).tecla(Key::Enter);
    EXPECT_EQ(oficina.mensaje(), "El ISR retenido no puede ser mayor que el total del documento.")
        << retencion;
    // Leaves a valid value in the field, so that the sheet can be left.
    hoja.teclear("0").tecla(Key::Enter);
  }
  // The total may be smaller than the tax until the document is saved.
  Ventana hoja = abrir("PAG").tecla(Key::F4);
  // The total of 5 is accepted although the tax is 50, because the user may still be correcting
  // one after the other. The save is what refuses it.
  for (const Paso& paso : {total("500"), campo("retencion_isr", "50"), total("5"), salvar()}) paso(hoja);
  EXPECT_EQ(oficina.mensaje(), "El ISR retenido no puede ser mayor que el total del documento.");
  // The refusal has put the cursor into the total, so the 600 goes there. The bank then pays 600 -
  // 50 = 550.
  hoja.teclear("600").tecla(Key::F11);
  EXPECT_EQ(asiento(hoja), "101002 -550.00, 201003 -50.00, 201001 600.00");
  // Only the last document was stored. The sheets with a refused tax were never saved.
  EXPECT_EQ(oficina.filas("documentos_contables"), 1);
}

// If the user corrects the total to 0, the withheld tax must become 0, too, whether it was calculated or
// typed.
TEST_F(Correcciones, uno_guardado_se_corrige_a_cero) {
  Connection& bd = oficina.otra_estacion();
  for (const char* tipo : {"CRE", "PAG"}) {
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("descripcion", "Corregido");
    // For the purchase, 50 is also what the program calculates, 5 % of 1000. For the payment it is
    // a tax that only the user knows.
    for (const Paso& paso : {campo("nit", "5-5"), total("1120"), campo("retencion_isr", "50"), salvar()})
      paso(hoja);
    // With the new rate, the stored 50 no longer looks like a calculated tax. The total of 0 must
    // clear it all the same, without a question.
    EXPECT_FALSE(bd.execute_and_commit(
        "UPDATE clientes_y_proveedores SET porcentaje_retencion = 7 WHERE nit = '5-5'"));
    for (const Paso& paso : {abrir_de_nuevo(), total("0"), salvar()}) paso(hoja);
    // Lines with 0 are left out, so the empty text means that no amount is left on any line.
    EXPECT_EQ(asiento(hoja), "");
    EXPECT_EQ(bd.select("SELECT valor + retencion_isr FROM documentos_contables").value_or(null), 0) << tipo;
    EXPECT_FALSE(bd.execute_and_commit("DELETE FROM documentos_contables"));
  }
}

// An old document may have a withheld tax but no total. If the user changes such a document, the save refuses
// it, because the tax is larger than the total. The stored tax must stay.
TEST_F(Correcciones, uno_antiguo_sin_total_conserva_el_isr_que_trae) {
  Connection& bd = oficina.otra_estacion();
  // The lines balance and the total is 0, so the tax is the one thing that the save can object to.
  write_entry(bd, "CRE", "1", {2024, 5, 3}, {{"201001", 50}, {"201003", -50}},
              {{"valor", 0}, {"retencion_isr", 50}, {"idf_nit", "5-5"}});
  EXPECT_FALSE(bd.commit());
  Ventana hoja = abrir("CRE");
  oficina.elegir("1");
  hoja.pulsar("Recuperar").escribir("descripcion", "Corregido").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "El ISR retenido no puede ser mayor que el total del documento.");
  // The sheet mustn't set the tax to 0 by itself when it reads a document without a total.
  EXPECT_EQ(oficina.valor("SELECT retencion_isr FROM documentos_contables"), 50);
}

TEST_F(Correcciones, un_asiento_que_se_deja_en_cero_se_pregunta) {
  Ventana hoja = abrir("CRE").tecla(Key::F4);
  // Lines of 0 balance, so the check of the balance finds nothing wrong. It is the total of 1120,
  // with its VAT of 120, that gives the mistake away.
  for (const Paso& paso :
       {total("1120"), salvar(), linea(1, "haber", "0"), linea(2, "debe", "0"), linea(3, "debe", "0"),
        salvar_asi("No",
                   "El asiento lleva 0.00 de IVA y su total 120.00, al que siguen los "
                   "libros de IVA y los saldos. ¿Desea salvarlo así?")})
    paso(hoja);
}

TEST_F(Correcciones, las_lineas_de_un_total_vaciado_se_preguntan) {
  // The type CHQ has no account for the VAT, CRE has one. The question is the same for both.
  for (const char* tipo : {"CHQ", "CRE"}) {
    Ventana hoja = abrir(tipo).tecla(Key::F4);
    // Emptying the total leaves the lines at 1,120.00. After the No, a new total of 560 must find
    // these lines again and change them, so the second save asks nothing.
    for (const Paso& paso :
         {total("1120"), salvar(), vaciar(),
          salvar_asi("No",
                     "El asiento lleva 1,120.00 y su total 0.00, al que siguen los libros de IVA y los "
                     "saldos. ¿Desea salvarlo así?"),
          total("560"), salvar()})
      paso(hoja);
    // Both documents stay in the database, so the query has to choose by type.
    EXPECT_EQ(oficina.valor("SELECT valor FROM documentos_contables WHERE idf_documento = :tipo", tipo), 560);
  }
}

// A template must be for the same kind of document. A receipt with the template of a sale, for example, would
// book the sale again.
TEST_F(Correcciones, una_plantilla_de_otra_clase_no_se_aplica) {
  Connection& otra = oficina.otra_estacion();
  const QString id =
      write_entry(otra, "CHQ", "1", {2024, 4, 3}, {{"101002", -112}, {"201001", 112}}, {{"idf_nit", "5-5"}});
  // Makes the stored cheque the template for this company and this NIT.
  insert(otra, "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "5-5"}, {"idf_documento_contable", id}});
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4);
  for (const Paso& paso : {campo("nit", "5-5"), total("1120")}) paso(hoja);
  const QString antes = asiento(hoja);
  // F7 applies the template. The refusal must come before any line is touched, so the entry is
  // compared with the one from before.
  hoja.tecla(Key::F7);
  EXPECT_EQ(oficina.mensaje(), "La plantilla del NIT [5-5] es para documentos de otra clase: \"CHQ\".");
  EXPECT_EQ(asiento(hoja), antes);
  // The template is still registered for the NIT, but its document is gone. The user is told this,
  // and how to choose another one.
  otra.execute("DELETE FROM documentos_contables");
  EXPECT_FALSE(otra.commit());
  hoja.tecla(Key::F7);
  EXPECT_EQ(oficina.mensaje(),
            "El documento que era la plantilla del NIT [5-5] fue eliminado. Shift+F7 toma otro en su lugar.");
}

// The withheld tax lowers what the cheque pays, so changing it alone would upset the
// reconciliation as much as another total.
TEST_F(Correcciones, tampoco_el_isr_de_uno_conciliado) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "cuentasbancarias", {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}});
  bd.execute("UPDATE documentos SET idf_cuentabancaria = 'B', usa_isr = '2' WHERE id_documento = 'PAG'");
  EXPECT_FALSE(bd.commit());
  Ventana hoja = abrir("PAG").tecla(Key::F4).escribir("descripcion", "Corregido");
  for (const Paso& paso : {total("500"), salvar()}) paso(hoja);
  EXPECT_FALSE(bd.execute_and_commit("UPDATE documentos_contables SET idf_periodo_conciliacion = '2024-06'"));
  oficina.elegir("Corregido");
  hoja.pulsar("Recuperar");
  // The total stays 500, but the bank's amount would fall to 475.
  campo("retencion_isr", "25")(hoja);
  oficina.elegir("No");
  hoja.tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.contains("conciliado en Junio"));
}
