// Document types: settings, and copies from other companies.
#include <QApplication>
#include <thread>

#include "app/conexiones.h"
#include "catalogs/documents/w_documentos.h"
#include "tests/driver/oficina.h"

namespace {

// The window must contain a child called dw_1, because the pointer from findChild is dereferenced
// without a check. Tests use this to reach what they read or set on the data window itself, such
// as its current column, its count of modified rows, or a value written straight to a row.
DataWindow& formulario(const Ventana& ventana) { return *ventana->findChild<DataWindow*>("dw_1"); }

// The loop ends only when the abbreviation on the screen equals tipo, so the type must be in the
// window's list under that abbreviation. A test that has renamed a type must pass the new one, as
// the first test does with ZZZ.
void ir_a(Ventana& ventana, const char* tipo) {
  // Starting from the first type makes the search independent of the type that is being shown, so
  // a type that comes earlier in the list is found too.
  ventana.pulsar("Primero");
  while (ventana.celda("abreviatura") != tipo) ventana.pulsar("Siguiente");
}

// GoogleTest builds a new object of this class for each test, so every test has its own oficina
// and can change types and accounts without any effect on the others.
class TiposDeDocumento : public testing::Test {
 protected:
  // Adds another company, with a cheque that has all possible references.
  void escribir_otra_empresa(const char* abreviatura) {
    // The rows go in through another workstation's connection and are committed at the end, so no
    // transaction stays open when the test opens its window.
    Connection& bd = oficina.otra_estacion();
    insert(bd, "empresas",
           {{"id_empresa", "NORTE"}, {"nombre", "Hierros El Norte"}, {"empresa_activa", "S"}});
    insert(bd, "cuentas_contables",
           {{"id_cuenta_contable", "N1"}, {"idf_empresa", "NORTE"}, {"cuenta", "101001"}});
    // The eight idf_ columns for accounts, bank and groups are the ones that
    // el_copiado_no_senala_nada_de_la_otra_empresa later expects to be null in the copy. If one
    // were left empty here, that test would pass for it without proving anything. A new reference
    // column belongs in both places.
    insert(bd, "documentos",
           {{"id_documento", "NCHE"},
            {"idf_empresa", "NORTE"},
            {"abreviatura", abreviatura},
            {"nombre", "Cheque del Norte"},
            {"activo", "S"},
            {"usa_librado", "2"},
            {"es_cheque", "S"},
            {"forma_que_afecta_iva", "0"},
            {"signo_contable", -1},
            {"idf_cuenta_contable_docto", "N1"},
            {"idf_cuenta_contable_iva", "N1"},
            {"idf_cuenta_contable_isr", "N1"},
            {"idf_cuenta_contable_isr_credito", "N1"},
            {"idf_cuenta_contable_complemento", "N1"},
            {"idf_cuentabancaria", "NB"},
            {"idf_grupo1", "NG"},
            {"idf_grupo2", "NG"}});
    // commit and execute_and_commit give something that counts as false when they succeed, hence
    // ASSERT_FALSE. Inside this helper a failed ASSERT returns only from the helper: the test is
    // marked as failed but goes on.
    ASSERT_FALSE(bd.commit());
  }

  // The windows are local variables of the tests, so they are destroyed before this member.
  Oficina oficina;
};

}  // namespace

// Another workstation locks the type COM to number a document, and then saves it with the type VEN. If this
// window locked VEN first, both would wait for each other.
TEST_F(TiposDeDocumento, quien_salva_un_documento_no_espera_a_quien_corrige_varios_tipos) {
  Connection& otra = oficina.otra_estacion();
  // By abbreviation the type now comes after VEN, but by id, COM, it still comes before. A window
  // that locked its rows in order of abbreviation, or in the order in which they were edited,
  // would therefore take VEN first and run into the deadlock.
  ASSERT_FALSE(
      otra.execute_and_commit("UPDATE documentos SET abreviatura = 'ZZZ' WHERE id_documento = 'COM'"));
  auto ventana = oficina.abrir<w_documentos>();
  for (const char* tipo : {"VEN", "ZZZ"}) {
    ir_a(ventana, tipo);
    ventana.escribir("nombre_corto", "Otro").tecla(Key::Enter);
  }
  // This starts a transaction that keeps the row COM locked until the thread commits. It has to
  // come before F11, or the window would find nothing to wait for.
  ASSERT_EQ(otra.select("SELECT 1 FROM documentos WHERE id_documento = 'COM' WITH LOCK").value_or(0), 1);
  // The pause gives the main thread time to press F11 and to be waiting for COM when the insert
  // needs the type VEN. The insert succeeds only if the window does not hold VEN at that moment.
  // The commit then releases COM, and the window can go on.
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    EXPECT_EQ(otra.execute("INSERT INTO documentos_contables (id_documento_contable, idf_documento) "
                           "VALUES ('1', 'VEN')"),
              1);
    EXPECT_FALSE(otra.commit());
  });
  ventana.tecla(Key::F11);
  // The thread uses variables of this test by reference, and a std::thread destroyed before it is
  // joined ends the program. Nothing that can return early may therefore be put between its start
  // and this line.
  despues.join();
  EXPECT_EQ(oficina.filas("documentos WHERE nombre_corto = 'Otro'"), 2);
}

TEST_F(TiposDeDocumento, enter_pasa_por_todos_los_ajustes_en_su_orden) {
  Connection& bd = oficina.otra_estacion();
  // The statement has no WHERE, so whichever type the window shows first has these settings, and
  // with them the fields that depend on an account or on a use.
  QString todos = "UPDATE documentos SET forma_que_afecta_iva = '6'";
  for (const char* cuenta : {"docto", "isr", "isr_credito"})
    todos += QString(", idf_cuenta_contable_%1 = '101001'").arg(cuenta);
  // QString::arg replaces both %1 at once: "nit" adds usa_nit = '2' and requiere_nit = 'N'.
  for (const char* campo : {"referencia", "serie", "nit", "nombre", "librado", "descripcion", "comentario",
                            "valor", "tasa_de_cambio", "isr", "sucursal"})
    todos += QString(", usa_%1 = '2', requiere_%1 = 'N'").arg(campo);
  ASSERT_FALSE(bd.execute_and_commit(todos));

  auto ventana = oficina.abrir<w_documentos>();
  QStringList recorrido, sin_explicacion;
  ventana.clic("nombre_corto");
  // Each field is noted before Enter leaves it. The walk ends when it is back at nombre_corto,
  // when the window has closed, or after 60 fields, which leaves room above the 42 expected and
  // stops a walk that never returns. The window is checked for being open before its current
  // column is read again.
  do {
    recorrido << formulario(ventana).column_name().text();
    if (QApplication::focusWidget()->accessibleDescription().isEmpty()) sin_explicacion << recorrido.last();
  } while (recorrido.size() < 60 && ventana.tecla(Key::Enter).abierta() &&
           formulario(ventana).column_name() != "nombre_corto");
  // One joined string makes a failure show the whole path. The abbreviation isn't in it: on a
  // stored type Enter goes from the last field back to nombre_corto, while on a new type it
  // returns to the abbreviation, as another test below shows.
  EXPECT_EQ(
      recorrido.join(' '),
      "nombre_corto nombre solo_cierre_y_apertura dummyfield activo forma_que_afecta_iva idf_cuentabancaria "
      "idf_cuenta_contable_docto signo_contable idf_cuenta_contable_isr_credito signo_isr_credito "
      "idf_cuenta_contable_isr signo_isr idf_cuenta_contable_complemento idf_cuenta_contable_iva "
      "signo_cxp signo_cxc poliza_resumen descripcion_resumen usa_referencia requiere_referencia "
      "usa_serie requiere_serie inicial_serie usa_nit requiere_nit usa_nombre requiere_nombre "
      "usa_librado requiere_librado usa_descripcion requiere_descripcion usa_comentario "
      "requiere_comentario usa_valor requiere_valor usa_tasa_de_cambio requiere_tasa_de_cambio usa_isr "
      "requiere_isr usa_sucursal requiere_sucursal");
  // The comparison is exact, so it fails when another field lacks its explanation, and also when
  // one of these two gets one. In that case the name has to be removed here.
  EXPECT_EQ(sin_explicacion, QStringList({"idf_cuenta_contable_isr", "inicial_serie"}));
}

TEST_F(TiposDeDocumento, sin_abreviatura_no_se_guarda) {
  auto ventana = oficina.abrir<w_documentos>();
  ventana.tecla(Key::F4).escribir("nombre", "Factura").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"Abreviatura\". Este dato no puede quedar vacío.");
  // teclear names no field and writes where the cursor is. That the type is then found as FX
  // proves that the message left the cursor in the empty abbreviation.
  ventana.teclear("FX").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos WHERE abreviatura = 'FX'"), 1);
}

TEST_F(TiposDeDocumento, enter_vuelve_al_primero_aunque_el_ultimo_no_se_vea) {
  auto ventana = oficina.abrir<w_documentos>();
  // In the full walk requiere_sucursal follows usa_sucursal. Here a single Enter from usa_sucursal
  // must already reach the first field, and UNO, typed without naming a field, shows where the
  // cursor went.
  ventana.tecla(Key::F4).clic("usa_sucursal").tecla(Key::Enter).teclear("UNO").tecla(Key::Enter);
  EXPECT_EQ(ventana.celda("abreviatura"), "UNO");
  ventana.tecla(Key::F11);
}

// A credit note copied from an invoice's type must not raise what the customer owes.
TEST_F(TiposDeDocumento, su_relacion_con_el_iva_propone_los_lados_y_de_quien_es_el_saldo) {
  auto ventana = oficina.abrir<w_documentos>();
  // Enter moves from the account to the side next to it, signo_isr, so the "haber" typed
  // afterwards goes there. It is the opposite of what the first case expects, so a side that isn't
  // updated is noticed.
  ventana.tecla(Key::F4).teclear("NUEVO").escribir("idf_cuenta_contable_isr", "ISR").tecla(Key::Enter);
  ventana.teclear("haber").escribir("idf_cuenta_contable_docto", "Proveedores");
  // Sales invoices and debit notes go on the debit side and raise the customer's balance; those of
  // purchases go on the credit side and raise the supplier's. Credit notes turn both around. The
  // first six cases alternate the side, so each must change what the one before left. The last,
  // "no hay", proposes nothing and keeps the values of "COMPRAS nota de débito".
  const struct {
    const char *relacion, *lado, *cxc, *cxp;
  } casos[] = {{"COMPRAS nota de crédito", "debe", "no aparece", "disminuye el saldo"},
               {"VENTAS nota de crédito", "haber", "disminuye el saldo", "no aparece"},
               {"VENTAS factura", "debe", "incrementa el saldo", "no aparece"},
               {"COMPRAS factura", "haber", "no aparece", "incrementa el saldo"},
               {"VENTAS nota de débito", "debe", "incrementa el saldo", "no aparece"},
               {"COMPRAS nota de débito", "haber", "no aparece", "incrementa el saldo"},
               {"no hay", "haber", "no aparece", "incrementa el saldo"}};
  for (const auto& [relacion, lado, cxc, cxp] : casos) {
    ventana.escribir("forma_que_afecta_iva", relacion).tecla(Key::Enter);
    EXPECT_EQ(ventana.celda("forma_que_afecta_iva"), relacion);
    EXPECT_EQ(ventana.celda("signo_contable"), lado) << relacion;
    EXPECT_EQ(ventana.celda("signo_isr"), lado) << relacion;
    EXPECT_EQ(ventana.celda("signo_cxc"), cxc) << relacion;
    EXPECT_EQ(ventana.celda("signo_cxp"), cxp) << relacion;
  }
  // With the relation fixed, the account of the total decides whether somebody owes: a sale to
  // "Caja general" is paid at once and appears in no balance, and one to "Clientes" raises it.
  ventana.escribir("forma_que_afecta_iva", "VENTAS factura");
  for (const auto& [total, cxc] :
       {std::pair("Caja general", "no aparece"), {"Clientes", "incrementa el saldo"}}) {
    ventana.escribir("idf_cuenta_contable_docto", total).tecla(Key::Enter);
    EXPECT_EQ(ventana.celda("signo_cxc"), cxc) << total;
  }

  // Without an account for the total, the user types the lines. The customer's balance still changes.
  ventana.clic("idf_cuenta_contable_docto").tecla(Key::Delete).tecla(Key::Enter);
  EXPECT_EQ(ventana.celda("idf_cuenta_contable_docto"), "");
  EXPECT_EQ(ventana.celda("signo_cxc"), "incrementa el saldo");
  // The relation must still be followed while the total has no account: from invoice to credit
  // note, the balance turns from raised to lowered.
  ventana.escribir("forma_que_afecta_iva", "VENTAS nota de crédito").tecla(Key::Enter);
  EXPECT_EQ(ventana.celda("signo_cxc"), "disminuye el saldo");
}

// Without an account for its total, a cheque would be in the bank's reconciliation, but not in its ledger
// account.
TEST_F(TiposDeDocumento, su_banco_propone_la_cuenta_del_total) {
  Connection& bd = oficina.otra_estacion();
  // The first element names the pair's type, and the braces after it are converted to it. With
  // Value as the second type, SUR can have null: a bank without a ledger account.
  for (const auto& [banco, cuenta] :
       {std::pair<const char*, Value>("ALTIPLANO", "101002"), {"COSTA", "101001"}, {"SUR", null}})
    insert(bd, "cuentasbancarias",
           {{"id_cuentabancaria", banco},
            {"idf_empresa", "0000000001"},
            {"cuentabancaria", banco},
            {"idf_cuenta_contable", cuenta}});
  ASSERT_FALSE(bd.commit());
  auto ventana = oficina.abrir<w_documentos>();
  ventana.tecla(Key::F4).teclear("CHE");
  // The cases run one after the other on the same new type, so each starts from the total that the
  // previous one left. ALTIPLANO proposes 101002, COSTA replaces it with 101001, and choosing no
  // bank clears it. SUR has no account to propose, so the total stays empty. A proposal may
  // replace only an earlier proposal.
  const struct {
    const char *campo, *elegido, *total;
  } casos[] = {{"idf_cuentabancaria", "ALTIPLANO", "Banco del Altiplano, monetarios"},
               {"idf_cuentabancaria", "COSTA", "Caja general"},
               {"idf_cuentabancaria", "No es documento de bancos", ""},
               {"idf_cuentabancaria", "SUR", ""},
               {"idf_cuenta_contable_docto", "Clientes", "Clientes"},
               {"idf_cuentabancaria", "ALTIPLANO", "Clientes"}};  // the user chose "Clientes", so it stays
  for (const auto& [campo, elegido, total] : casos) {
    ventana.escribir(campo, elegido).tecla(Key::Enter);
    EXPECT_EQ(ventana.celda("idf_cuenta_contable_docto"), total) << elegido;
  }
}

// If debit or credit isn't chosen, deposits lower the bank's balance and purchases withhold nothing.
TEST_F(TiposDeDocumento, cada_cuenta_pide_su_lado) {
  Connection& bd = oficina.otra_estacion();
  // This bank has no ledger account, so choosing it proposes no account for the total. The first
  // case thus shows that the bank alone is enough to make the side of the total necessary.
  insert(bd, "cuentasbancarias",
         {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}, {"cuentabancaria", "ALTIPLANO"}});
  ASSERT_FALSE(bd.commit());
  // A bank and an account for the total ask for the same side, signo_contable. Each withholding
  // has its own. The numbers in the messages follow the order on the screen: "ISR 1" is
  // idf_cuenta_contable_isr_credito, and "ISR 2" is idf_cuenta_contable_isr.
  const struct {
    const char *cuenta, *elegida, *lado, *falta;
  } casos[] = {{"idf_cuentabancaria", "ALTIPLANO", "signo_contable", "el total"},
               {"idf_cuenta_contable_docto", "Caja", "signo_contable", "el total"},
               {"idf_cuenta_contable_isr_credito", "Caja", "signo_isr_credito", "la retención ISR 1"},
               {"idf_cuenta_contable_isr", "Caja", "signo_isr", "la retención ISR 2"}};
  auto ventana = oficina.abrir<w_documentos>();
  for (const auto& [cuenta, elegida, lado, falta] : casos) {
    ventana.tecla(Key::F4).teclear("DEP").escribir(cuenta, elegida).tecla(Key::F11);
    EXPECT_EQ(oficina.mensaje().texto, QString("Falta elegir si %1 va en el debe o en el haber.").arg(falta));
    ventana.teclear("debe").tecla(Key::F11);  // the cursor has moved to the empty field
    // In the sign columns 1 is the debit side, "debe", and -1 the credit side, "haber".
    EXPECT_EQ(oficina.filas(qPrintable(QString("documentos WHERE abreviatura = 'DEP' AND %1 = 1").arg(lado))),
              1);
    // DEP is deleted in the database, and "Recuperar" then reads the list again, so the next case
    // can use the same abbreviation and the count of 1 stays right.
    EXPECT_FALSE(bd.execute_and_commit("DELETE FROM documentos WHERE abreviatura = 'DEP'"));
    ventana.pulsar("Recuperar");
  }

  // A type that was stored without debit or credit is reported at its next change.
  ASSERT_FALSE(
      bd.execute_and_commit("UPDATE documentos SET idf_cuenta_contable_isr = '101001', signo_isr = NULL "
                            "WHERE abreviatura = 'APE'"));
  // No type is selected, because APE is the first one shown. The first F11 comes before any change
  // in the window. The second follows a change of the name only, and still the side missing since
  // before is reported.
  ventana.pulsar("Recuperar").tecla(Key::F11).escribir("nombre", "Apertura").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta elegir si la retención ISR 2 va en el debe o en el haber.");
}

// Without a VAT account, sales would be booked including the VAT.
TEST_F(TiposDeDocumento, los_de_ventas_necesitan_su_cuenta_de_iva) {
  auto ventana = oficina.abrir<w_documentos>();
  ventana.tecla(Key::F4).teclear("FX").escribir("forma_que_afecta_iva", "VENTAS factura").tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Falta la cuenta de IVA"));
  // The message leaves the cursor in the field for the VAT account, so the name can be typed at
  // once. "IVA por pagar" is the account 201002 that the next line looks for.
  ventana.teclear("IVA por pagar").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos WHERE abreviatura = 'FX' AND idf_cuenta_contable_iva = '201002'"), 1);

  // This purchase type has no VAT account either, but it is saved without a question while the
  // rate isn't 0 yet. It has no account for the total, unlike the types of the next test, which
  // are asked about.
  ventana.tecla(Key::F4).teclear("CX").escribir("forma_que_afecta_iva", "COMPRAS factura").tecla(Key::F11);
  // From here on the rate is 0, and the sales type EX can be saved without the account that FX
  // needed.
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit("UPDATE periodos_anuales SET tasa_de_iva = 0"));
  ventana.tecla(Key::F4).teclear("EX").escribir("forma_que_afecta_iva", "VENTAS factura").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos WHERE abreviatura IN ('CX', 'EX')"), 2);
}

// Without a VAT account the VAT would be in the purchase book, but not in the ledger.
TEST_F(TiposDeDocumento, el_iva_de_las_compras_no_queda_en_el_gasto_sin_que_uno_lo_sepa) {
  auto ventana = oficina.abrir<w_documentos>();
  ventana.tecla(Key::F4).teclear("CX").escribir("forma_que_afecta_iva", "COMPRAS factura");
  // The answer has to be given beforehand, because the question opens during the F11 that follows.
  oficina.elegir("No");
  ventana.escribir("idf_cuenta_contable_docto", "Proveedores").tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("Sin cuenta de IVA"));
  // "No" stores nothing and leaves the new type in the window, with the cursor in the VAT account.
  // The user can complete it there and save again.
  EXPECT_EQ(oficina.filas("documentos WHERE abreviatura = 'CX'"), 0);
  ventana.teclear("IVA por cobrar").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos WHERE abreviatura = 'CX' AND idf_cuenta_contable_iva = '101004'"), 1);

  for (const char* tipo : {"CY", "CW"})
    ventana.tecla(Key::F4)
        .teclear(tipo)
        .escribir("forma_que_afecta_iva", "COMPRAS factura")
        .escribir("idf_cuenta_contable_docto", "Proveedores");
  oficina.elegir("Si");  // one question for the types CY and CW
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos WHERE abreviatura IN ('CY', 'CW')"), 2);

  // If the VAT rate is 0, the user is asked only about contradictory settings.
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit("UPDATE periodos_anuales SET tasa_de_iva = 0"));
  ventana.tecla(Key::F4).teclear("CZ").escribir("forma_que_afecta_iva", "COMPRAS factura");
  // Enter goes from the account to signo_contable, where "debe" contradicts a purchase invoice,
  // whose total goes on the credit side. CZ has no VAT account either, but with a rate of 0 only
  // the contradiction may be asked about.
  ventana.escribir("idf_cuenta_contable_docto", "Proveedores").tecla(Key::Enter).teclear("debe");
  oficina.elegir("No");
  ventana.tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("Hay ajustes que se contradicen"));
  ventana.pulsar("Recuperar");
}

TEST_F(TiposDeDocumento, quien_se_equivoca_y_lo_corrige_no_cambia_lo_demas) {
  // These stored values are not what the window would propose: a purchase invoice would get
  // "haber" and a raised supplier's balance. If any step below left a proposal behind, the three
  // checks would notice it. Here '6' is "COMPRAS factura", '0' is "no hay" and 201001 is
  // "Proveedores".
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE documentos SET signo_cxc = -1, signo_contable = 1, idf_cuenta_contable_docto = '201001', "
      "forma_que_afecta_iva = DECODE(id_documento, 'COM', '6', '0') WHERE id_documento IN ('COM', 'PDA')"));
  using Pasos = std::vector<std::pair<const char*, const char*>>;
  // A step whose field is otro moves to the type given as its second value instead of writing. The
  // loop compares pointers, not texts, so such a step must use this variable and not another ""
  // literal.
  const char *relacion = "forma_que_afecta_iva", *cuenta = "idf_cuenta_contable_docto", *otro = "";
  auto ventana = oficina.abrir<w_documentos>();
  // Each case changes something and then returns to the stored value, after which the stored signs
  // must be back, even where the user chose signo_cxc himself in between. The last case corrects
  // COM in the middle of correcting PDA, so what is remembered must be kept for each type
  // separately. Nothing is saved or discarded between the cases, so each also starts with what the
  // earlier ones left in the window.
  for (const auto& [tipo, pasos] : std::initializer_list<std::pair<const char*, Pasos>>{
           {"COM", {{relacion, "COMPRAS factura"}}},  // chooses the same value again
           {"COM", {{relacion, "VENTAS factura"}, {relacion, "COMPRAS factura"}}},
           {"COM", {{cuenta, "Caja general"}, {cuenta, "Proveedores"}}},
           {"COM",
            {{relacion, "VENTAS factura"},
             {cuenta, "Clientes"},
             {relacion, "COMPRAS factura"},
             {cuenta, "Proveedores"}}},
           {"PDA", {{relacion, "COMPRAS factura"}, {relacion, "no hay"}}},
           {"PDA",
            {{relacion, "COMPRAS factura"}, {"signo_cxc", "incrementa el saldo"}, {relacion, "no hay"}}},
           {"PDA",
            {{relacion, "COMPRAS factura"},
             {otro, "COM"},
             {relacion, "VENTAS factura"},
             {relacion, "COMPRAS factura"},
             {otro, "PDA"},
             {relacion, "no hay"}}}}) {
    ir_a(ventana, tipo);
    for (const auto& [campo, texto] : pasos)
      campo == otro ? ir_a(ventana, texto) : void(ventana.escribir(campo, texto).tecla(Key::Enter));
    EXPECT_EQ(ventana.celda("signo_cxc"), "disminuye el saldo") << tipo;
    EXPECT_EQ(ventana.celda("signo_cxp"), "no aparece") << tipo;
    EXPECT_EQ(ventana.celda("signo_contable"), "debe") << tipo;
  }

  // "Recuperar" discards the user's "no aparece", so it isn't proposed when he chooses "VENTAS factura".
  const auto vender = [&] { ventana.escribir(relacion, "VENTAS factura").tecla(Key::Enter); };
  ir_a(ventana, "COM");
  vender();
  ventana.escribir("signo_cxc", "no aparece").tecla(Key::Enter);
  ventana.escribir(relacion, "COMPRAS factura").tecla(Key::Enter).pulsar("Recuperar");
  ir_a(ventana, "COM");
  vender();
  EXPECT_EQ(ventana.celda("signo_cxc"), "incrementa el saldo");
  ventana.pulsar("Recuperar");
}

// Documents of a contradictory type could debit a customer, and lower what he owes. Other types cause no
// question.
TEST_F(TiposDeDocumento, lo_que_se_contradice_se_pregunta) {
  Connection& bd = oficina.otra_estacion();
  // The name also serves as the id, so the table of cases can use it directly as an account. The
  // account number gets at most its first 20 characters: "Anticipos a proveedores" becomes
  // "Anticipos a proveedo". The numbers must stay distinct after this cut.
  for (const auto& [cuenta, clase] : {std::pair("Banco de la Costa", "0004"),
                                      {"Sueldos por pagar", "0001"},
                                      {"Anticipos de clientes", "0001"},
                                      {"Anticipos a proveedores", "0015"},
                                      {"Documentos por cobrar", "0002"},
                                      {"Tarjeta de crédito", "0001"}})
    insert(bd, "cuentas_contables",
           {{"id_cuenta_contable", cuenta},
            {"idf_empresa", "0000000001"},
            {"idf_tipo_de_cuenta", clase},
            {"cuenta", QString(cuenta).left(20)},
            {"nivel_de_la_cuenta", 3},
            {"nombre", cuenta}});
  // No case chooses the bank C. It makes "Banco de la Costa" the account of a bank, which the case
  // "a otro banco" needs: its complement goes there, while the document belongs only to bank B.
  for (const auto& [banco, cuenta] : {std::pair("B", "101002"), {"C", "Banco de la Costa"}})
    insert(bd, "cuentasbancarias",
           {{"id_cuentabancaria", banco}, {"idf_empresa", "0000000001"}, {"idf_cuenta_contable", cuenta}});
  bd.execute("UPDATE documentos SET signo_cxc = 1 WHERE id_documento = 'VEN'");
  bd.execute("UPDATE documentos SET signo_cxp = 1 WHERE id_documento = 'COM'");
  bd.execute(  // pays suppliers by credit card
      "UPDATE documentos SET signo_cxp = -1, signo_contable = -1, idf_cuenta_contable_docto = 'Tarjeta de "
      "crédito', idf_cuenta_contable_complemento = '201001' WHERE id_documento = 'PDA'");
  ASSERT_FALSE(bd.commit());

  // The cases before the empty line are ordinary types and must be saved without any question.
  // Those after it each contain exactly one contradiction, given in pregunta with the full text
  // expected. A new rule in the window needs a case in the second group, and must leave the first
  // group silent.
  const struct {
    const char *tipo, *iva, *total;
    // The side of the total, 1 for debit and -1 for credit; the complement goes on the opposite
    // one. In "sin saldo" the total debits 101001, so the complement credits 101003, "Clientes",
    // and a customer's account is used although cxc is 0.
    int lado;
    // Bank B has the account 101002. "Cheque" uses both and is accepted, "otro banco" has B with a
    // total in 101001, and "sin banco" has 101002 without B.
    const char *complemento, *banco = nullptr;
    // For cxc and cxp, 1 raises the balance, -1 lowers it and 0 leaves the document out. isr is
    // the side of the withholding on cuenta_de_isr, and isr_1 that of the one on 601002. A
    // purchase with its total in credit may have isr -1, alone or with isr_1 1, but not isr 1
    // alone, as "retención" shows.
    int cxc = 0, cxp = 0, isr = 0, isr_1 = 0;
    // In uso, "N" is an ordinary type, "A" one for opening entries and "C" one for closing
    // entries. Where pregunta is null, no question is expected. Where cuenta_de_iva is null, the
    // account follows from the relation.
    const char *uso = "N", *nit = "1", *pregunta = nullptr, *cuenta_de_iva = nullptr,
               *cuenta_de_isr = "201003";
  } casos[] = {{"Venta al crédito", "1", "101003", 1, "401001", nullptr, 1},
               {"Venta al contado", "1", "101001", 1, "401001"},
               {"Venta con retención", "1", "101003", 1, "401001", nullptr, 1, 0, 1},
               {"Venta con pago directo de ISR", "1", "101003", 1, "401001", nullptr, 1, 0, -1, 1},
               {"Nota de crédito", "2", "101003", -1, "401001", nullptr, -1},
               {"Nota de débito", "3", "101003", 1, "401001", nullptr, 1},
               {"Compra al crédito", "6", "201001", -1, "101005", nullptr, 0, 1},
               {"Compra con cheque", "6", "101002", -1, "101005", "B"},
               {"Compra con tarjeta", "6", "Tarjeta de crédito", -1, "101005"},
               {"Factura especial", "6", "101001", -1, "101005", nullptr, 0, 0, -1},
               {"Compra con ISR por cuenta propia", "6", "201001", -1, "101005", nullptr, 0, 1, -1, 1},
               {"Devolución a proveedor", "7", "201001", 1, "101005", nullptr, 0, -1},
               {"Compra sin asiento", "7", nullptr, 1, nullptr, nullptr, 0, -1},
               {"Depósito", "0", "101002", 1, "101003", "B", -1},
               {"Cheque", "0", "101002", -1, "201001", "B", 0, -1},
               {"Cheque con retención", "0", "101002", -1, "201001", "B", 0, -1, -1},
               {"Cheque de gastos", "0", "101002", -1, nullptr, "B", 0, -1},
               {"Recibo de caja", "0", "101001", 1, "101003", nullptr, -1},
               {"Planilla", "0", "Sueldos por pagar", -1, "601001"},
               {"Pago de planilla", "0", "101002", -1, "Sueldos por pagar", "B"},
               {"Depreciación", "0", "601002", 1, "102001"},
               {"Anticipo de un cliente", "0", "101001", 1, "Anticipos de clientes", nullptr, -1},
               {"Anticipo a un proveedor", "0", "101002", -1, "Anticipos a proveedores", "B", 0, -1},
               {"Letra de cambio", "0", "Documentos por cobrar", 1, "101003"},
               {"Aplicación de un anticipo", "0", "Anticipos de clientes", 1, "101003"},
               {"Cheque rechazado", "0", "101002", -1, "101003", "B", 1},
               {"Retención recibida", "0", "101004", 1, "101003", nullptr, -1},
               {"Venta con tarjeta", "1", "Documentos por cobrar", 1, "401001"},
               {"Factura de anticipo", "1", "101002", 1, "Anticipos de clientes", "B"},
               {"Apertura", "0", nullptr, 1, nullptr, "B", 0, 0, 0, 0, "A"},
               {"Compensación", "0", "201001", 1, "101003", nullptr, -1, -1},
               {"Saldos de clientes", "0", "101003", 1, "301001", nullptr, 1, 0, 0, 0, "A"},
               {"Saldos de proveedores", "0", "201001", -1, "301001", nullptr, 0, 1, 0, 0, "A"},
               {"Cierre", "0", "301003", 1, "301002", nullptr, 0, 0, 0, 0, "C"},

               {"sin saldo", "0", "101001", 1, "101003", nullptr, 0, 0, 0, 0, "N", "1",
                "Clientes va en el haber, y en reportes de CxC no aparece."},
               {"constancia", "0", "101004", 1, "101003", nullptr, 0, 0, 0, 0, "N", "1",
                "Clientes va en el haber, y en reportes de CxC no aparece."},
               {"al revés", "2", "101003", -1, "401001", nullptr, 1, 0, 0, 0, "N", "1",
                "En reportes de CxC incrementa el saldo, y ninguna cuenta por cobrar va en el debe."},
               {"sin su cuenta", "6", "101001", -1, "101005", nullptr, 0, 1, 0, 0, "N", "1",
                "En reportes de CxP incrementa el saldo, y ninguna cuenta por pagar va en el haber."},
               {"de ambos", "1", "101003", 1, "401001", nullptr, 1, -1, 0, 0, "N", "1",
                "En reportes de CxP disminuye el saldo, y ninguna cuenta por pagar va en el debe."},
               {"retención", "6", "201001", -1, "101005", nullptr, 0, 1, 1, 0, "N", "1",
                "El ISR retenido va en el lado del total, o con una cuenta en cada lado."},
               {"lado", "1", "101001", -1, "401001", nullptr, 0, 0, 0, 0, "N", "1",
                "Por su relación con el IVA, el total va en el debe."},
               {"otro banco", "0", "101001", 1, "401001", "B", 0, 0, 0, 0, "N", "1",
                "El total no va a la cuenta contable de su banco."},
               {"sin banco", "0", "101002", 1, "401001", nullptr, 0, 0, 0, 0, "N", "1",
                "El total va a la cuenta de un banco: falta la cuenta bancaria."},
               {"apertura", "1", "101001", 1, "401001", nullptr, 0, 0, 0, 0, "A", "1",
                "Los asientos de apertura y de cierre no llevan IVA."},
               {"sin NIT", "0", "101001", 1, "101003", nullptr, -1, 0, 0, 0, "N", "0",
                "En reportes de CxC solo aparece lo que lleva NIT."},
               {"otro libro", "8", "201001", -1, "101005", nullptr, 0, 1, 0, 0, "N", "1",
                "La cuenta de IVA es la de las ventas.", "201002"},
               {"a otro banco", "0", "101002", -1, "Banco de la Costa", "B", 0, 0, 0, 0, "N", "1",
                "El complemento va a un banco que no mostrará el documento: un traslado lleva dos."},
               {"cheque al revés", "0", "101002", -1, nullptr, "B", 0, 1, 0, 0, "N", "1",
                "En reportes de CxP incrementa el saldo, y ninguna cuenta por pagar va en el haber."},
               {"letra facturada", "1", "Documentos por cobrar", 1, "101003", nullptr, 1, 0, 0, 0, "N", "1",
                "Clientes va en el haber, y en reportes de CxC incrementa el saldo."},
               {"ISR del cliente", "6", "101001", -1, "101005", nullptr, 0, 0, -1, 0, "N", "1",
                "Clientes va en el haber, y en reportes de CxC no aparece.", nullptr, "101003"},
               {"ISR de gastos", "6", "201001", -1, "101005", nullptr, 0, 1, -1, 0, "N", "1",
                "El ISR retenido a un proveedor va a una cuenta por pagar.", nullptr, "601002"}};
  auto ventana = oficina.abrir<w_documentos>();
  DataWindow& dw = formulario(ventana);
  // A null pointer in the table means an empty column and has to become a database null; it can't
  // be passed on as text.
  const auto dato = [](const char* texto) { return texto ? Value(texto) : null; };
  int numero = 0;
  for (const auto& c : casos) {
    // The types that are accepted stay in the database, so the counter gives each case an
    // abbreviation of its own.
    ventana.tecla(Key::F4).teclear(QString::number(++numero)).escribir("nombre", c.tipo);
    // Zeros and nulls are written too, so nothing proposed for the new type remains in these
    // columns. Unless the case names one, the VAT account depends on the first character of the
    // relation: '0' gives none, "1" is below '6' and gives 201002, the account of sales, and "6"
    // gives 101004, that of purchases.
    const std::pair<const char*, Value> ajustes[] = {
        {"forma_que_afecta_iva", c.iva},
        {"idf_cuenta_contable_docto", dato(c.total)},
        {"signo_contable", c.lado},
        {"idf_cuenta_contable_complemento", dato(c.complemento)},
        {"idf_cuentabancaria", dato(c.banco)},
        {"signo_cxc", c.cxc},
        {"signo_cxp", c.cxp},
        {"idf_cuenta_contable_isr", dato(c.isr ? c.cuenta_de_isr : nullptr)},
        {"signo_isr", c.isr},
        {"idf_cuenta_contable_isr_credito", dato(c.isr_1 ? "601002" : nullptr)},
        {"signo_isr_credito", c.isr_1},
        {"idf_cuenta_contable_iva", dato(c.cuenta_de_iva ? c.cuenta_de_iva
                                         : *c.iva == '0' ? nullptr
                                         : *c.iva < '6'  ? "201002"
                                                         : "101004")},
        {"solo_cierre_y_apertura", c.uso},
        {"usa_nit", c.nit}};
    for (const auto& [campo, valor] : ajustes) dw.set(dw.row(), campo, valor);
    if (c.pregunta) oficina.elegir("No");
    ventana.tecla(Key::F11);
    // After a save no modified row is left. After "No" the new type is still waiting in the
    // window, so the count is 1.
    EXPECT_EQ(dw.modified_count(), c.pregunta ? 1 : 0) << c.tipo;
    // The text must end with the type's name and a single line of the list. A second contradiction
    // found in the same type would therefore fail the case, even if the expected one is also
    // there.
    EXPECT_TRUE(!c.pregunta ||
                oficina.pregunta().texto.endsWith(QString("%1:\r\n- %2").arg(c.tipo, c.pregunta)))
        << oficina.pregunta().texto.toStdString();
    // Discards the type that was refused; otherwise it would be part of the next case's save and
    // its question.
    ventana.pulsar("Recuperar");
  }
}

TEST_F(TiposDeDocumento, lo_que_cambia_documentos_de_antes_se_pregunta) {
  Connection& bd = oficina.otra_estacion();
  for (const char* tipo : {"FAC", "VEN"})
    for (const char* numero : {"1", "2"})
      write_entry(bd, tipo, numero, QDate(2024, 5, 3), {{"101001", 10}}, {{"idf_nit", "CF"}});
  ASSERT_FALSE(bd.commit());
  auto ventana = oficina.abrir<w_documentos>();
  ir_a(ventana, "FAC");
  // FAC already has two documents, yet no answer is prepared here: a new name changes nothing in
  // what was booked, so it is saved without a question. The question further down already shows
  // the new name.
  ventana.escribir("nombre", "Recibo").tecla(Key::F11);
  for (const char* tipo : {"FAC", "PDA", "VEN"}) {  // PDA has no documents, so the question leaves it out
    ir_a(ventana, tipo);
    ventana.escribir("signo_cxc", "incrementa el saldo");
  }
  // While the question is open, another workstation must be able to change the types. EXPECT_FALSE
  // means that its update succeeds; the text "rows are locked" appears only if it doesn't. A
  // window that kept its locks while the user thinks would stop everyone else.
  oficina.en_el_dialogo([&](Ventana& pregunta) {
    EXPECT_FALSE(bd.execute_and_commit("UPDATE documentos SET activo = 'S'")) << "rows are locked";
    pregunta.pulsar("No");
  });
  ventana.tecla(Key::F11);
  // The 4 are the two entries of FAC and the two of VEN, added up over all the types in the same
  // save.
  EXPECT_EQ(oficina.pregunta().texto,
            "Documentos ya contabilizados que siguen el cambio de \"FAC Recibo\", \"VEN Factura de venta con "
            "IVA\": 4, también en meses cerrados y en libros ya impresos.\r\n\r\nUn tipo nuevo los deja como "
            "están. "
            "\"Importar\" copia uno.\r\n\r\n¿Desea salvar el cambio?");
  // "No" refuses the whole save, so PDA isn't stored either, although the question didn't mention
  // it.
  EXPECT_EQ(oficina.filas("documentos WHERE signo_cxc = 1"), 0);
  oficina.elegir("Si");
  // One answer is enough for the three types. The second F11 finds nothing left to save and so
  // must not ask again.
  ventana.tecla(Key::F11).tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos WHERE signo_cxc = 1"), 3);
}

// Withheld tax lowers what is owed only if the entries book it, which depends on five fields of the type.
TEST_F(TiposDeDocumento, solo_se_pregunta_por_documentos_que_siguen_el_cambio) {
  Connection& bd = oficina.otra_estacion();
  write_entry(bd, "COM", "1", QDate(2024, 5, 3), {{"101001", 10}});
  // Only this second entry has a NIT and withheld tax. A change that matters just for the
  // withholding therefore counts 1 document, and one that matters for both entries counts 2.
  write_entry(bd, "COM", "2", QDate(2024, 5, 3), {{"101001", 10}}, {{"idf_nit", "CF"}, {"retencion_isr", 1}});
  // %1 is the side of the withholding on 201002 and %2 that of the one on 201001, which is also
  // the account of the total. The arguments must be filled in this order.
  const char* const con_retencion =
      "forma_que_afecta_iva = '0', idf_cuenta_contable_docto = '201001', signo_contable = -1, signo_cxp = 1, "
      "signo_cxc = 0, "
      "idf_cuenta_contable_isr = '201002', signo_isr = %1, "
      "idf_cuenta_contable_isr_credito = '201001', signo_isr_credito = %2";
  const struct {
    // Whether the withheld tax is a debit (1) or a credit (-1): on the account 201002, and on the supplier's
    // account 201001, where only a debit lowers what is owed.
    int isr_2, isr_1;
    const char *campo, *valor;
    // How many documents the question must mention; 0 means that it must not be asked. For
    // example, a new poliza_resumen concerns both entries, while a new side for the withholding
    // concerns only the one that has it.
    int documentos;
    bool se_contradice = false;
  } casos[] = {
      {-1, 1, "idf_cuenta_contable_docto", "Caja general", 1, true},
      {-1, 1, "idf_cuenta_contable_complemento", "Caja general", 0},
      {-1, -1, "idf_cuenta_contable_docto", "Caja general", 1, true},
      {-1, -1, "idf_cuenta_contable_isr", "Caja general", 0},  // type was contradictory before: no question
      {-1, -1, "signo_contable", "debe", 1, true},
      {-1, -1, "signo_isr", "debe", 1},
      {-1, -1, "signo_cxc", "incrementa el saldo", 1, true},
      {-1, -1, "poliza_resumen", "7", 2}};
  for (const auto& [isr_2, isr_1, campo, valor, documentos, se_contradice] : casos) {
    // The type is set back for every case, because the case before saved its change. The window is
    // opened afterwards, so that it reads these values.
    ASSERT_FALSE(bd.execute_and_commit("UPDATE documentos SET " +
                                       QString(con_retencion).arg(isr_2).arg(isr_1) +
                                       " WHERE id_documento = 'COM'"));
    auto ventana = oficina.abrir<w_documentos>();
    ir_a(ventana, "COM");
    ventana.escribir(campo, valor);
    // A change that makes the type contradictory brings a question of its own besides the one
    // about documents, so "docto" to "Caja general" needs two answers and "signo_isr" to "debe"
    // only one.
    if (se_contradice) oficina.elegir("Si");
    if (documentos > 0) oficina.elegir("Si");
    ventana.tecla(Key::F11);
    // 0 shows that the change was saved, and so that no question came up beyond those that were
    // answered.
    EXPECT_EQ(formulario(ventana).modified_count(), 0) << campo << oficina.mensaje().texto.toStdString();
    EXPECT_TRUE(documentos == 0 ||
                oficina.pregunta().texto.contains(QString(": %1, también").arg(documentos)))
        << campo;
  }
}

TEST_F(TiposDeDocumento, quien_salva_el_mismo_a_la_vez_espera_su_turno) {
  auto ventana = oficina.abrir<w_documentos>();
  ventana.escribir("descripcion_resumen", "Aperturas");
  Connection& otra = oficina.otra_estacion();
  // The update has no WHERE and isn't committed yet, so every type is locked, including the one
  // being edited. The window read its row before this and still has the old nombre_corto.
  ASSERT_GT(otra.execute("UPDATE documentos SET nombre_corto = 'Otro'"), 0);
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_FALSE(otra.commit());
  });
  // This waits until the thread commits, and must then succeed without a message instead of
  // reporting the lock or the other user's change.
  ventana.tecla(Key::F11);
  despues.join();
  EXPECT_EQ(oficina.mensaje(), "");
  // Both changes have to be in the same row: the window must not write back the old nombre_corto
  // that it had read.
  EXPECT_EQ(oficina.filas("documentos WHERE descripcion_resumen = 'Aperturas' AND nombre_corto = 'Otro'"), 1);
}

TEST_F(TiposDeDocumento, su_color_se_elige) {
  auto ventana = oficina.abrir<w_documentos>();
  oficina.en_el_dialogo([](Ventana& colores) { colores.pulsar("Cancelar"); });
  ventana.clic("b_color");
  EXPECT_EQ(formulario(ventana).get(1, "color_rgb"), 16711680);
  // The dialog is accepted without choosing another colour, so the type must not count as
  // modified, and the window closes at once.
  oficina.en_el_dialogo([](Ventana& colores) { colores.pulsar("Aceptar"); });
  ventana.clic("b_color").cerrar();
  EXPECT_FALSE(ventana.abierta()) << "the same colour is no change";

  auto sin_raton = oficina.abrir<w_documentos>();
  oficina.en_el_dialogo(
      [](Ventana& colores) { colores.tecla(Key::Right).tecla(Key::Right).tecla(Key::Enter); });
  // From nombre, the first Enter goes to solo_cierre_y_apertura and the second to dummyfield, as
  // in the full walk above. There F2 opens the colour dialog, where the keys prepared before pick
  // another colour. Adding a field between them would change this sequence.
  sin_raton.escribir("nombre", "Apertura").tecla(Key::Enter).tecla(Key::Enter).tecla(Key::F2).tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT color_rgb FROM documentos WHERE nombre = 'Apertura'"), 255);
}

TEST_F(TiposDeDocumento, una_cuenta_de_antes_sigue_teniendo_nombre) {
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE documentos SET idf_cuenta_contable_docto = '101000' WHERE abreviatura = 'APE'"));
  // The window opens on APE, and the field must show the account's name and not the bare number
  // 101000.
  EXPECT_EQ(oficina.abrir<w_documentos>().celda("idf_cuenta_contable_docto"), "Activo corriente");
}

TEST_F(TiposDeDocumento, dos_cuentas_con_el_mismo_nombre_se_distinguen) {
  // The names of 401001 and 601002 now differ only in capitals and accent, and 601003 gets the
  // same word with an addition.
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE cuentas_contables "
      "SET nombre = DECODE(cuenta, '401001', 'ENERGIA', '601002', 'Energía', 'Energía, local 1') "
      "WHERE cuenta IN ('401001', '601002', '601003')"));
  auto ventana = oficina.abrir<w_documentos>();
  // Names that differ only in capitals or accents are shown with their account number, while
  // "Energía, local 1" is unique and needs none. An account can be found by its name without
  // accents, by its number without hyphens, by parts of its name, or by the text that the field
  // itself shows. "energia" alone fits several and takes the first, 4-01-001.
  for (const auto& [tecleado, elegida] : {std::pair("energia", "4-01-001 ENERGIA"),
                                          {"601002", "6-01-002 Energía"},
                                          {"energia 1", "Energía, local 1"},
                                          {"6-01-002 Energía", "6-01-002 Energía"},
                                          {"601", "Sueldos"}})
    EXPECT_EQ(ventana.escribir("idf_cuenta_contable_complemento", tecleado)
                  .tecla(Key::Enter)
                  .celda("idf_cuenta_contable_complemento"),
              elegida);
  ventana.pulsar("Recuperar");
}

TEST_F(TiposDeDocumento, el_copiado_no_senala_nada_de_la_otra_empresa) {
  escribir_otra_empresa("CHN");
  // The text given to abrir is what gets chosen in the list that "Importar" opens. For the second
  // import, elegir does this.
  auto ventana = oficina.abrir<w_documentos>("Cheque del Norte");
  ventana.pulsar("Importar").tecla(Key::F11);
  // COALESCE gives null only if all eight references are null, so one that still pointed to the
  // other company would make the count 0. The settings usa_librado and es_cheque must have been
  // copied.
  EXPECT_EQ(
      oficina.valor("SELECT COUNT(*) FROM documentos WHERE idf_empresa = '0000000001' "
                    "AND abreviatura = 'CHN' AND usa_librado = '2' AND es_cheque = 'S' "
                    "AND COALESCE(idf_cuenta_contable_docto, idf_cuenta_contable_iva, "
                    "idf_cuenta_contable_isr, idf_cuenta_contable_isr_credito, "
                    "idf_cuenta_contable_complemento, idf_cuentabancaria, idf_grupo1, idf_grupo2) IS NULL"),
      1);

  // The type is copied again. Its abbreviation is in use now, so the cursor waits in this field for another
  // one.
  oficina.elegir("Cheque del Norte");
  ventana.pulsar("Importar");
  EXPECT_EQ(
      oficina.mensaje(),
      "Debe usar una nueva abreviatura pues la original (CHN) ya está siendo utilizada por otro tipo de "
      "documento");
  ventana.teclear("CH2").tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT usa_librado FROM documentos WHERE abreviatura = 'CH2'"), "2");
}

TEST_F(TiposDeDocumento, el_copiado_de_la_misma_empresa_conserva_su_banco_y_sus_cuentas) {
  // The sides are set because a type with a bank or a withholding account can't be saved without
  // them. The original has no abbreviation and is inactive, to show what the copy does with each.
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE documentos SET idf_cuentabancaria = 'B', idf_cuenta_contable_isr = '201003', signo_isr = -1, "
      "signo_contable = -1, abreviatura = NULL, activo = 'N' WHERE abreviatura = 'PDA'"));
  oficina.abrir<w_documentos>("Partida de diario").pulsar("Importar").teclear("PD2").tecla(Key::F11);
  // The three values in one text: bank B, account 201003, and S for active. Bank and account are
  // kept within the same company, but the copy is active although its original isn't.
  EXPECT_EQ(oficina.valor("SELECT idf_cuentabancaria || idf_cuenta_contable_isr || activo FROM documentos "
                          "WHERE abreviatura = 'PD2'"),
            "B201003S");
}

TEST_F(TiposDeDocumento, uno_borrado_mientras_se_elige_no_se_copia) {
  escribir_otra_empresa("CHN");
  auto ventana = oficina.abrir<w_documentos>();
  const int antes = ventana.filas();
  // The list of types has already been read when the row is deleted, so the type can still be
  // chosen, and only the copying finds that it is gone.
  oficina.en_el_dialogo([&](Ventana& tipos) {
    ASSERT_FALSE(
        oficina.otra_estacion().execute_and_commit("DELETE FROM documentos WHERE id_documento = 'NCHE'"));
    tipos.elegir("Cheque del Norte");
  });
  ventana.pulsar("Importar");
  EXPECT_EQ(oficina.mensaje(), "No encuentro el documento 'NCHE'");
  // A failed import must not leave an empty new type in the window.
  EXPECT_EQ(ventana.filas(), antes);
}
