// Correct documents of an ordinary month that resemble mistakes. Saving them must cause no question: an
// unexpected question fails the test.
#include "tests/journal/editor.h"

namespace {

// Enters a month of documents, one after another, in a single editor window. The constructor
// stores the types, accounts and bank account they need over another connection. The test then
// goes through its cases: choose the type, begin a document, fill in the heading, complete the
// lines, save, and compare the lines. The cases share one database and their order matters,
// because later ones repeat numbers and suppliers of those already saved.
class DocumentosOrdinarios : public Editor {
 protected:
  // Adds types as the window "Tipos de documentos" stores them: without an account for the total,
  // `signo_contable` is empty, too.
  DocumentosOrdinarios() {
    // A sign of 1 puts the total on the debit side and -1 on the credit side: "Compra" credits
    // 201001, "Depósito" debits 101002. Rows may stop early, and what they leave out is 0 or a
    // null account.
    const struct {
      const char *tipo, *forma;
      int signo = 0, signo_cxc = 0, signo_cxp = 0;
      const char *docto = nullptr, *complemento = nullptr, *iva = nullptr;
    } tipos[] = {
        {"Venta", "1", 1, 1, 0, "101003", "401001", "201002"},
        {"Compra", "6", -1, 0, 1, "201001", "101005", "101004"},
        {"Devolución", "7", 1, 0, -1, "201001", "101005", "101004"},
        {"Anticipo", "0", 1, -1, 0, "101001", "201004"},
        {"Constancia", "0", 1, -1, 0, "101004", "101003"},
        {"Depósito", "0", 1, -1, 0, "101002", "101003"},
        {"Cheque", "0", -1, 0, -1, "101002", "201001"},
        {"Pago", "0", -1, 0, -1, "101002"},
        {"Recibo", "0", 0, -1, 0, nullptr, "101003"},
        {"Débito", "0", -1, 0, 0, "101002", "601003"},
        {"Planilla", "0"},
    };
    // An account that a type doesn't have must be stored as NULL, not as an empty key.
    const auto llave = [](const char* id) { return id ? Value(id) : null; };
    Connection& bd = oficina.otra_estacion();
    insert(bd, "cuentas_contables",
           {{"id_cuenta_contable", "201004"},
            {"idf_tipo_de_cuenta", "0016"},
            {"idf_empresa", "0000000001"},
            {"cuenta", "201004"},
            {"nombre", "Anticipos de clientes"},
            {"uso_de_la_cuenta", "O"},
            {"cuenta_activa", "S"},
            {"nivel_de_la_cuenta", 3}});
    // Types whose total goes to 101002 refer to this bank account below.
    insert(bd, "cuentasbancarias",
           {{"id_cuentabancaria", "ALTIPLANO"},
            {"idf_empresa", "0000000001"},
            {"idf_cuenta_contable", "101002"}});
    bd.execute(  // many charts classify the withheld tax as payable
        "UPDATE cuentas_contables SET idf_tipo_de_cuenta = '0001' WHERE id_cuenta_contable = '201003'");
    for (const auto& t : tipos) {
      // True for "Cheque" and "Pago" alone. "Compra" and "Devolución" have a `signo_cxp`, too, but
      // another `forma`. The QString makes this a comparison of text, not of pointers.
      const bool es_cheque = t.forma == QString("0") && t.signo_cxp != 0;
      // The `usa_` columns decide which fields the heading asks for, so the headings in the test
      // must match them: types with a tax account have a series, and cheques have a payee and a
      // withheld tax.
      insert(bd, "documentos",
             {{"id_documento", t.tipo},
              {"idf_empresa", "0000000001"},
              {"abreviatura", QString(t.tipo).left(5)},
              {"nombre", t.tipo},
              {"activo", "S"},
              {"forma_que_afecta_iva", t.forma},
              {"signo_contable", t.signo ? Value(t.signo) : null},
              {"signo_cxc", t.signo_cxc},
              {"signo_cxp", t.signo_cxp},
              {"idf_cuenta_contable_docto", llave(t.docto)},
              {"idf_cuenta_contable_complemento", llave(t.complemento)},
              {"idf_cuenta_contable_iva", llave(t.iva)},
              {"idf_cuenta_contable_isr", llave(es_cheque ? "201003" : nullptr)},
              {"signo_isr", es_cheque ? t.signo : 0},
              {"idf_cuentabancaria", llave(t.docto == QString("101002") ? "ALTIPLANO" : nullptr)},
              {"usa_serie", t.iva ? "1" : "0"},
              {"usa_librado", es_cheque ? "1" : "0"},
              {"usa_isr", es_cheque ? "1" : "0"},
              {"usa_nit", "1"},
              {"usa_descripcion", "2"},
              {"usa_valor", "2"},
              {"usa_referencia", "0"},
              {"usa_comentario", "0"},
              {"usa_tasa_de_cambio", "0"},
              {"usa_nombre", "0"}});
    }
    EXPECT_FALSE(bd.commit());
  }
};

}  // namespace

TEST_F(DocumentosOrdinarios, se_salvan_sin_una_pregunta) {
  Ventana hoja = abrir("Planilla");
  // Replaces an amount that the program has already proposed in a line.
  const auto cambiar = [&](const char* lado, int fila, const char* cantidad) {
    hoja.clic(lado, fila).escribir(lado, cantidad).tecla(Key::Enter);
  };
  // `encabezado` holds what is typed into the heading, field by field; an empty text leaves the
  // field as it is. `lineas` does what remains for the user afterwards, often nothing. In
  // `asiento`, debits are positive and credits negative: the purchase of 1120 credits the supplier
  // with it and debits 120 of tax and 1000 of goods.
  const struct {
    const char *caso, *tipo;
    QStringList encabezado;
    std::function<void()> lineas;
    const char* asiento;
  } casos[] = {
      {"an invoice",
       "Compra",
       {"", "576937-K", "A", "15", "Mercaderías", "1120"},
       [] {},
       "201001 -1120.00, 101004 120.00, 101005 1000.00"},
      {"another supplier's, with the same number",
       "Compra",
       {"", "3482157-6", "A", "15", "Refacción", "80"},
       [] {},
       "201001 -80.00, 101005 80.00"},
      {"the credit note of an invoice, with its number",
       "Devolución",
       {"", "576937-K", "A", "15", "Mercaderías devueltas", "112"},
       [] {},
       "201001 112.00, 101004 -12.00, 101005 -100.00"},
      {"one cheque for two invoices",
       "Cheque",
       {"", "576937-K", "15", "La Ceiba", "Dos facturas", "1500", ""},
       [&] {
         cambiar("debe", 2, "1008");
         hoja.linea("201001").debe("492");
       },
       "101002 -1500.00, 201001 1008.00, 201001 492.00"},
      {"less the tax that is withheld from the payment",
       "Cheque",
       {"", "3482157-6", "16", "María Pérez", "Honorarios", "1000", "50"},
       [] {},
       "101002 -950.00, 201003 -50.00, 201001 1000.00"},
      {"the same where the type leaves the supplier to the user",
       "Pago",
       {"", "3482157-6", "17", "María Pérez", "Honorarios", "1000", "50"},
       [&] { hoja.linea("201001").debe("1000"); },
       "101002 -950.00, 201003 -50.00, 201001 1000.00"},
      {"what the bank takes for that cheque",
       "Débito",
       {"", "", "16", "Comisión", "10"},
       [] {},
       "101002 -10.00, 601003 10.00"},
      {"an advance",
       "Anticipo",
       {"", "576937-K", "1", "Anticipo", "500"},
       [] {},
       "101001 500.00, 201004 -500.00"},
      {"and the sale from which it is taken",
       "Venta",
       {"", "576937-K", "B", "7", "Venta", "2240"},
       [&] {
         // The advance of 500 lowers what the customer still owes, 2240 - 500 = 1740. Tax and sale
         // stay those of the full 2240: 240 and 2000.
         cambiar("debe", 1, "1740");
         hoja.linea("201004").debe("500");
       },
       "101003 1740.00, 201002 -240.00, 401001 -2000.00, 201004 500.00"},
      {"the VAT that the customer has withheld",
       "Constancia",
       {"", "576937-K", "7", "IVA retenido", "36"},
       [] {},
       "101004 36.00, 101003 -36.00"},
      {"a deposit slip",
       "Depósito",
       {"", "576937-K", "900", "Abono", "1000"},
       [] {},
       "101002 1000.00, 101003 -1000.00"},
      {"on which another customer has paid, too",
       "Depósito",
       {"", "CF", "900", "Abono", "200"},
       [] {},
       "101002 200.00, 101003 -200.00"},
      {"a payment whose type leaves it to the user where the money goes",
       "Recibo",
       {"", "576937-K", "31", "Abono", "300"},
       [&] {
         // The type has no account for the total, so the user enters both sides.
         hoja.linea("101001").debe("300");
         hoja.linea("101003").haber("300");
       },
       "101001 300.00, 101003 -300.00"},
      {"a payroll of which only the payment is the total, half of it in cash",
       "Planilla",
       {"", "", "5", "Planilla de mayo", "950"},
       [&] {
         // The heading says 950, but the debits add up to 1000: 50 are withheld, and 450 + 500 are
         // paid. No single line equals the total.
         hoja.linea("601001").debe("1000");
         hoja.linea("201003").haber("50");
         hoja.linea("101001").haber("450");
         hoja.linea("101002").haber("500");
       },
       "601001 1000.00, 201003 -50.00, 101001 -450.00, 101002 -500.00"},
  };
  for (const auto& [caso, tipo, encabezado, lineas, asiento] : casos) {
    SCOPED_TRACE(caso);
    // The answer must be ready before F9 opens the choice of type.
    oficina.elegir(tipo);
    hoja.tecla(Key::F9).tecla(Key::F4);
    // The types with a series are those with a tax account, and they ask a question when a
    // document begins. It must be answered before the heading can be typed.
    if (hoja.pide("serie")) responder(Key::Subtract);
    hasta_las_lineas(hoja, encabezado);
    lineas();
    hoja.tecla(Key::F11);
    // The sequence number is given when the document is saved, so an empty one means that it was
    // refused.
    EXPECT_NE(hoja.celda("secuencia"), "");
    // The qualifier is needed: here `lineas` alone is the function of the case.
    EXPECT_EQ(Editor::lineas(hoja).join(", "), asiento);
  }
}
