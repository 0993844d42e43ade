// Finding documents, and reversing them.
#include <QScrollBar>
#include <QTabWidget>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/asientos.h"
#include "journal/w_consulta_detalles_de_diario.h"
#include "journal/w_consulta_documentos.h"
#include "journal/w_documentos_contables.h"
#include "reports/books/wr_documento_contable.h"
#include "runtime/values/functions.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"
#include "ui/frame/w_ruzavoz_frame.h"

namespace {

// Starts each test with three documents, which the list shows newest first: purchase 15 of May
// (row 1), invoice 7 of April (row 2), and entry 9 of March (row 3), which has no lines and is
// already annulled (state 2). Together they have 3 + 2 = 5 journal lines. The tests below rely on
// these rows and counts.
class Consulta : public testing::Test {
 protected:
  Consulta() {
    Connection& bd = oficina.otra_estacion();
    write_entry(bd, "COM", "15", {2024, 5, 3}, {{"601003", 1000}, {"101004", 120}, {"201001", -1120}},
                {{"serie", "A"}, {"idf_nit", "576937-K"}, {"bienes", 1120}, {"sucursal", "C"}});
    write_entry(bd, "FAC", "7", {2024, 4, 1}, {{"101001", 50}, {"401001", -50}});
    write_entry(bd, "PDA", "9", {2024, 3, 1}, {}, {{"estado_del_documento", "2"}});
    EXPECT_FALSE(bd.commit());
  }
  // Counts and sums all that a reversal may change.
  QString libros() {
    // Joins the figures into one text, so a test can compare the books before and after with a
    // single ==. COUNT(idf_documento_anulacion) skips NULL, so it counts the documents that are
    // linked to another. COALESCE is needed because a NULL sum, if no month had a sequence yet,
    // would turn the whole text into NULL.
    return oficina
        .valor(
            "SELECT (SELECT COUNT(*) || ' ' || COUNT(idf_documento_anulacion) || ' ' || SUM(valor) "
            "FROM documentos_contables) || ' ' || (SELECT COUNT(*) FROM detalles_de_diario) || ' ' || "
            "(SELECT SUM(COALESCE(sq_doctos_en_periodo, 0)) FROM periodos_mensuales) FROM rdb$database")
        .text();
  }

  Oficina oficina;
};

}  // namespace

// While the user has chosen no row, the current row follows the scrolling: one step down makes it
// row 2, invoice 7. Once he has clicked a row or moved to it with the keys, scrolling leaves it
// alone, and the list scrolls back to it when the question appears. So the click on row 1 still
// gives purchase 15 after one step.
TEST_F(Consulta, revierte_el_documento_marcado_por_mas_que_se_ruede) {
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  auto& lista = *consulta->findChild<DataWindow*>("dw_1");
  const struct {
    std::function<void()> escoger;
    int ruedas;
    const char* pregunta;
  } casos[] = {{[] {}, 1, "Factura 7 del 01/04/2024, 50.00"},
               {[&] { consulta.clic("numero", 1); }, 1,
                "Factura de compra con IVA A 15 del 03/05/2024, Distribuidora La Ceiba, S. A., 1,120.00"},
               {[&] { consulta.tecla(Key::Down); }, 2, "Factura 7 del 01/04/2024, 50.00"}};
  for (const auto& [escoger, ruedas, pregunta] : casos) {
    consulta.pulsar("Recuperar");
    lista.take_focus();
    escoger();
    lista.verticalScrollBar()->setValue(ruedas);
    esperar();
    // The answer is queued before the button is pressed, because the question opens while pulsar()
    // still runs. No leaves the document unreversed for the next case.
    oficina.elegir("No");
    consulta.pulsar("Revertir el documento");
    EXPECT_EQ(oficina.pregunta().texto,
              QString("¿Está seguro que desea crear un documento de reversión?\r\n\r\n") + pregunta);
    EXPECT_EQ(lista.first_row_on_page(), lista.row()) << "it can be seen beside the question";
  }
}

TEST_F(Consulta, revierte_un_documento_y_muestra_los_dos) {
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  EXPECT_EQ(consulta.celda("numero"), "15") << "the newest comes first";
  // Queues three answers in the order in which they are needed: the confirmation, the month, and
  // the date, where Enter takes the proposed one.
  oficina.elegir("Si").elegir("Junio de 2024").en_el_dialogo([](Ventana& fecha) { fecha.tecla(Key::Enter); });
  consulta.pulsar("Revertir el documento");

  // The reversal is added below the three documents of the fixture, so it is row 4 although its
  // date is the latest.
  EXPECT_EQ(consulta.celda("compute_anulado", 1), "ANULADO POR REVERSIÓN");
  EXPECT_EQ(consulta.celda("compute_anulado", 4), "Este es documento de REVERSIÓN");
  EXPECT_EQ(consulta.celda("valor", 4), "-1,120.00");
  // The join checks the link in both directions, so there is a row only if the reversal and its
  // original name each other. LIST puts account and amount together without a space:
  // "2010011120.00" is account 201001 with 1120.00, the original's -1120 with its sign turned.
  const char* const reversion =
      "SELECT r.idf_periodo_mensual || ' ' || r.fecha || ' ' || r.numero || ' ' || r.bienes || ' ' || "
      "r.secuencia_mes_fiscal || ' ' || r.sucursal || ' ' || o.numero || ' ' || "
      "(SELECT LIST(idf_cuenta_contable || cantidad) FROM detalles_de_diario "
      "WHERE idf_documento_contable = r.id_documento_contable) FROM documentos_contables r "
      "JOIN documentos_contables o ON o.id_documento_contable = r.idf_documento_anulacion "
      "AND o.idf_documento_anulacion = r.id_documento_contable WHERE r.estado_del_documento = '3'";
  EXPECT_EQ(oficina.valor(reversion),
            "2024-06 2024-06-01 15 -1120.00 1 C 15 601003-1000.00,101004-120.00,2010011120.00");

  consulta.pulsar("Datos del otro documento");
  EXPECT_EQ(oficina.mensaje().titulo, "Datos del documento relacionado");
  consulta.pulsar("Revertir el documento");
  EXPECT_EQ(oficina.mensaje(), "Este documento ya fue revertido");
}

// An incomplete date or month is completed to the latest one within the books, and the tab shows
// the result. The books end in January 2025 here, so "31/12" becomes 31/12/2024 and "3/5" becomes
// 03/05/2024, but "3" alone becomes 03/01/2025. In the same way, "mayo" becomes May of 2024.
TEST_F(Consulta, encuentra_lo_que_uno_lee_y_dice_que_se_busco) {
  Connection& bd = oficina.otra_estacion();
  write_months(bd, 2025);
  write_entry(bd, "COM", "1000", {2024, 12, 31}, {}, {{"idf_nit", "576937-K"}});
  write_entry(bd, "COM", "900", {2025, 1, 3}, {});
  bd.execute("DELETE FROM periodos_mensuales WHERE mes > '2025-01-31'");  // the books end in January
  EXPECT_FALSE(bd.commit());
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  // The third column has the numbers in the order of the rows, newest first. Numbers compare by
  // value: ">=900" finds 1000, which as text would come before 900. Hyphens and the case of
  // letters don't matter: "576937k" finds 576937-K, and "10-00" finds 1000. A document without a
  // NIT matches both "<>576937-K" and "=". A year typed as the month becomes the pattern %2024,
  // which fits the end of "Mayo de 2024".
  const struct {
    const char *campo, *escrito, *encuentra, *dice;
  } casos[] = {
      {"numero", ">=900", "900 1000", "Numero >= 900"},
      {"numero", "<1000", "900 15 7 9", "Numero < 1000"},
      {"fecha", "31/12", "1000", "Fecha = 31/12/2024"},
      {"fecha", "3/5", "15", "Fecha = 03/05/2024"},
      {"fecha", "3", "900", "Fecha = 03/01/2025"},
      {"nit", "576937k", "1000 15", "NIT = 576937k"},
      {"numero", "10-00", "1000", "Numero = 10-00"},
      {"nit", "<>576937-K", "900 7 9", "NIT <> 576937-K"},
      {"nit", "=", "900 7 9", "NIT = "},
      {"valor", "(1,120.00)", "", "Valor = (1,120.00)"},
      {"periodos_mensuales_nombre", "05/2024", "15", "Mes = Mayo de 2024"},
      {"periodos_mensuales_nombre", "<>mayo", "900 1000 7 9", "Mes <> Mayo de 2024"},
      {"periodos_mensuales_nombre", "2024", "1000 15 7 9", "Mes = %2024"},
      {"periodos_mensuales_nombre", "%abril%", "7", "Mes = %abril%"},
  };
  for (const auto& [campo, escrito, encuentra, dice] : casos) {
    // The first press opens the search for typing, the second runs it.
    consulta.pulsar("pb_2").escribir(campo, escrito).pulsar("pb_2");
    QStringList numeros;
    for (int fila = 1; fila <= consulta.filas(); ++fila) numeros += consulta.celda("numero", fila);
    EXPECT_EQ(numeros.join(' '), encuentra) << campo << escrito;
    EXPECT_EQ(consulta->findChild<QTabWidget*>()->tabText(0), QString("Consulta aplicada: ") + dice);
  }
  // Two criteria are joined with "y". The keys go to wherever the cursor is, so this also checks
  // that a search starts in the document type and that Down leads to the month.
  consulta.pulsar("pb_2").teclear("COM").tecla(Key::Down).teclear("mayo").pulsar("pb_2");
  EXPECT_EQ(consulta->findChild<QTabWidget*>()->tabText(0),
            "Consulta aplicada: Documento = COM y Mes = Mayo de 2024");
  consulta.pulsar("pb_2").escribir("periodos_mensuales_nombre", "mayo 2023").pulsar("pb_2");
  EXPECT_EQ(oficina.mensaje(), "No encuentro el mes \"mayo 2023\".");
}

// A date of entry without its year is one of the current year, although the books end in 2024.
TEST_F(Consulta, operado_hoy_se_encuentra_sin_su_ano) {
  Connection& bd = oficina.otra_estacion();
  write_entry(bd, "COM", "16", {2024, 5, 3}, {}, {{"fecha_de_operacion", now()}});
  ASSERT_FALSE(bd.commit());
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  // The format leaves out the year, which the search has to add itself.
  consulta.pulsar("Consulta").escribir("fecha_de_operacion", QDate::currentDate().toString("d/M"));
  consulta.pulsar("Ejecutar consulta");
  EXPECT_EQ(consulta.filas(), 1);
  EXPECT_EQ(consulta.celda("numero"), "16");
}

TEST_F(Consulta, una_reversion_con_fecha_de_otro_mes_se_pregunta) {
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  // PageUp takes the date out of June, which raises the question about the period. The No that is
  // queued next leads back to the date dialog, where Enter takes the 1st of June.
  oficina.elegir("Si").elegir("Junio de 2024").en_el_dialogo([](Ventana& fecha) {
    fecha.tecla(Key::PageUp).tecla(Key::Enter);
  });
  oficina.elegir("No").en_el_dialogo([](Ventana& fecha) { fecha.tecla(Key::Enter); });
  consulta.pulsar("Revertir el documento");
  EXPECT_TRUE(
      oficina.pregunta().texto.startsWith("La fecha proporcionada no corresponde al período contable."));
  EXPECT_EQ(oficina.valor("SELECT fecha FROM documentos_contables WHERE estado_del_documento = '3'"),
            QDate(2024, 6, 1))
      << "No asks for another one";
}

// The user is asked only if the entry closes income, costs or expenses: some offices open their books by
// reversing the closing of the balance sheet.
TEST_F(Consulta, revertir_en_otro_ano_el_cierre_de_los_resultados_se_pregunta) {
  Connection& bd = oficina.otra_estacion();
  write_months(bd, 2025);
  // Document 1 closes income (401001), document 2 an account of the balance sheet (101001).
  write_entry(bd, "CIE", "1", {2024, 12, 31}, {{"401001", 50}, {"301002", -50}});
  write_entry(bd, "CIE", "2", {2024, 12, 31}, {{"101001", -50}, {"301002", 50}});
  ASSERT_FALSE(bd.commit());
  // The order matters: the first case ends with No, so document 1 is still unreversed when the
  // second case needs it.
  const struct {
    const char *numero, *mes;
    bool se_pregunta;
  } casos[] = {
      {"1", "Enero de 2025", true}, {"1", "Diciembre de 2024", false}, {"2", "Enero de 2025", false}};
  for (const auto& [numero, mes, se_pregunta] : casos) {
    Ventana consulta = oficina.abrir<w_consulta_documentos>();
    consulta.pulsar("Consulta").escribir("numero", numero).pulsar("Ejecutar consulta");
    oficina.elegir("Si").elegir(mes);
    if (se_pregunta)
      oficina.elegir("No");
    else
      oficina.en_el_dialogo([](Ventana& fecha) { fecha.tecla(Key::Enter); });
    consulta.pulsar("Revertir el documento");
    // The search is by number, and a reversal keeps the number of its original. So a reversed
    // document shows two rows, and a refused one shows one.
    EXPECT_EQ(consulta.filas(), se_pregunta ? 1 : 2) << numero << mes;
    consulta.cerrar();
  }
}

// If a reversal or an annulment forgot an amount, this amount would still count in the VAT books.
TEST_F(Consulta, una_reversion_da_vuelta_a_cada_importe_y_una_anulacion_lo_quita) {
  const char* const importes[] = {"valor",         "bienes",       "servicios",       "importaciones",
                                  "exportaciones", "combustibles", "otros_impuestos", "retencion_isr"};
  std::vector<Field> encabezado;
  // Gives the columns 10, 11 and so on up to 17, so that columns which are mixed up don't pass for
  // each other.
  for (const char* importe : importes) encabezado.push_back({importe, 10 + int(encabezado.size())});
  for (const char* numero : {"20", "21"})
    write_entry(oficina.otra_estacion(), "COM", numero, {2024, 5, 20}, {{"601003", 10}, {"201001", -10}},
                encabezado);
  // Sets these eight columns for document 21 alone. Expecting 1 makes sure that a row was hit.
  // Otherwise the last check of this test would prove nothing.
  ASSERT_EQ(oficina.otra_estacion().execute(
                "UPDATE documentos_contables SET galoness = 1, galonesr = 1, galonesd = 1, galoneso = 1, "
                "idps = 1, idpr = 1, idpd = 1, idpo = 1 WHERE numero = '21'"),
            1);
  ASSERT_FALSE(oficina.otra_estacion().commit());

  // Document 20 is annulled in its sheet, 21 is reversed from the list.
  oficina.elegir("20");
  Ventana hoja = oficina.abrir<w_documentos_contables>("Mayo de 2024", "COM").pulsar("Recuperar");
  oficina.elegir("Si");
  hoja.pulsar("Anulación por reducción cero").tecla(Key::F11);
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  consulta.pulsar("Consulta").escribir("numero", "21").pulsar("Ejecutar consulta");
  oficina.elegir("Si").elegir("Junio de 2024").en_el_dialogo([](Ventana& fecha) { fecha.tecla(Key::Enter); });
  consulta.pulsar("Revertir el documento");

  // The annulled document (state 2) must have 0 in each of these columns, the reversal (state 3)
  // the negative. For bienes, this is 0 and -11.
  for (const auto& [importe, valor] : encabezado) {
    const QByteArray sql =
        QByteArray("SELECT ") + importe +
        " FROM documentos_contables WHERE numero = :numero AND estado_del_documento = :estado";
    EXPECT_EQ(oficina.valor(sql, "20", "2"), 0) << importe;
    EXPECT_EQ(oficina.valor(sql, "21", "3"), -valor) << importe;
  }
  // COALESCE is NULL only if the eight columns are NULL, so a single amount left in the reversal
  // makes the count 1.
  EXPECT_EQ(oficina.filas("documentos_contables WHERE estado_del_documento = '3' AND COALESCE(galoness, "
                          "galonesr, galonesd, galoneso, idps, idpr, idpd, idpo) IS NOT NULL"),
            0);
}

// The connection breaks just after the save.
TEST_F(Consulta, una_reversion_guardada_no_parece_fallida_porque_la_lista_no_se_lea) {
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  oficina.elegir("Si").elegir("Junio de 2024").en_el_dialogo([](Ventana& fecha) { fecha.tecla(Key::Enter); });
  // The fixture has three documents, so a count above 3 means that the reversal is stored. From
  // then on the connection reports a fault.
  conexionbd.of_bd().disturb(
      [this] { return oficina.filas("documentos_contables") > 3 ? Fault("No hay comunicación.") : Fault(); });
  consulta.pulsar("Revertir el documento");
  // The handler holds this test's pointer, while the connection is shared by the program. So it
  // has to be removed before the test ends.
  conexionbd.of_bd().disturb({});
  // An empty text means that no message is left, which ends the loop.
  QStringList dice;
  while (dice.isEmpty() || dice.last() != "") dice << oficina.mensaje().texto;
  EXPECT_EQ(dice.first(), "No hay comunicación.");
  EXPECT_TRUE(dice.contains("El documento sí quedó revertido.")) << dice.join('|').toStdString();
}

// If the user only presses Enter, the reversal gets the month and the date of its document, so reports count
// both or neither.
TEST_F(Consulta, propone_revertirlo_en_su_mes_y_su_fecha) {
  write_closing_month(oficina.otra_estacion());
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const auto enter = [](Ventana& dialogo) { dialogo.tecla(Key::Enter); };
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  // The first Enter takes the proposed month, the second the proposed date.
  oficina.elegir("Si").en_el_dialogo(enter).en_el_dialogo(enter);
  consulta.clic("numero", 2).pulsar("Revertir el documento");
  // The VAT book of December would lack a reversal in the closing month, so the user is asked.
  oficina.elegir("Si").elegir("Cierre de 2024").elegir("No");
  consulta.clic("numero", 1).pulsar("Revertir el documento");
  // The No has stopped the second reversal, so only the invoice's is stored.
  EXPECT_EQ(oficina.filas("documentos_contables WHERE estado_del_documento = '3'"), 1);
  // Now the question is answered with Yes, and Enter takes the date proposed for the closing
  // month, its last day, 2024-12-31.
  oficina.elegir("Si").elegir("Cierre de 2024").elegir("Si").en_el_dialogo(enter);
  consulta.pulsar("Revertir el documento");
  EXPECT_EQ(oficina.valor("SELECT LIST(fecha || ' en ' || idf_periodo_mensual) FROM documentos_contables "
                          "WHERE estado_del_documento = '3'"),
            "2024-04-01 en 2024-04,2024-12-31 en 2024-13");
}

// Months from old archives may lack their date.
TEST_F(Consulta, si_su_mes_esta_cerrado_propone_revertirlo_en_el_siguiente_aunque_el_suyo_no_tenga_fecha) {
  oficina.otra_estacion().execute_and_commit(
      "UPDATE periodos_mensuales SET mes = NULL, periodo_abierto = 'N' WHERE id_periodo_mensual = '2024-04'");
  const auto enter = [](Ventana& dialogo) { dialogo.tecla(Key::Enter); };
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  oficina.elegir("Si").en_el_dialogo(enter).en_el_dialogo(enter);
  // Row 2 is the invoice of April. April is closed, so Enter in the list of months has to take
  // May, although April has no date from which to reckon the next month.
  consulta.clic("numero", 2).pulsar("Revertir el documento");
  EXPECT_EQ(oficina.valor("SELECT idf_periodo_mensual FROM documentos_contables "
                          "WHERE estado_del_documento = '3'"),
            "2024-05");
}

// Before the reversal, the user saves the document's changes. Then the document no longer matches his search.
TEST_F(Consulta, propone_su_mes_y_su_fecha_aunque_al_salvarlo_salga_de_la_lista) {
  Connection& bd = oficina.otra_estacion();
  ASSERT_EQ(bd.execute("UPDATE periodos_mensuales SET sq_doctos_en_periodo = 1"), 12);
  ASSERT_FALSE(bd.commit());
  oficina.elegir("15");
  Ventana hoja = oficina.abrir<w_documentos_contables>("Mayo de 2024", "COM").pulsar("Recuperar");
  // This change stays unsaved, so the reversal has to ask about it first.
  hoja.escribir("descripcion", "Mesas");
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  consulta.pulsar("Consulta").escribir("descripcion", "<>Mesas").pulsar("Ejecutar consulta");
  const auto enter = [](Ventana& dialogo) { dialogo.tecla(Key::Enter); };
  // The first Yes confirms the reversal, the second saves the sheet's change. Then Enter takes the
  // month and the date, which must still be those of document 15.
  oficina.elegir("Si").elegir("Si").en_el_dialogo(enter).en_el_dialogo(enter);
  consulta.pulsar("Revertir el documento");
  EXPECT_EQ(oficina.valor("SELECT LIST(fecha || ' en ' || idf_periodo_mensual) FROM documentos_contables "
                          "WHERE estado_del_documento = '3'"),
            "2024-05-03 en 2024-05");
  // Document 15 is now called "Mesas" and has dropped out of the search, which still finds 7 and
  // 9. The message tells the user what the list can't show him.
  EXPECT_EQ(oficina.mensaje(), "El documento sí quedó revertido.");
  EXPECT_EQ(consulta.filas(), 2) << "what was looked for stays";
}

// The sheet reads the document again, after saving its changes if the user wants that.
TEST_F(Consulta, la_hoja_que_muestra_el_documento_sabe_que_se_revirtio) {
  // The empty text stands for a sheet without changes, "Si" and "No" for the answers to whether
  // its changes are saved.
  for (const char* salvar : {"", "Si", "No"}) {
    SCOPED_TRACE(salvar);
    Ventana hoja = oficina.abrir<w_documentos_contables>("Mayo de 2024", "COM");
    // Gives the numbers 2, 2Si and 2No, so each round finds its own document and not those of
    // earlier rounds.
    const QString numero = QString("2") + salvar;
    write_entry(oficina.otra_estacion(), "COM", numero.toUtf8(), {2024, 5, 20},
                {{"601003", 1120}, {"201001", -1120}}, {{"idf_nit", "576937-K"}, {"descripcion", "Sillas"}});
    ASSERT_FALSE(oficina.otra_estacion().commit());
    oficina.elegir(numero);
    hoja.pulsar("Recuperar");
    if (*salvar) hoja.escribir("descripcion", "Mesas");

    Ventana consulta = oficina.abrir<w_consulta_documentos>();
    consulta.pulsar("Consulta").escribir("numero", numero).pulsar("Ejecutar consulta");
    oficina.elegir("Si");
    // This question comes between the confirmation and the month, and only if the sheet has
    // changes.
    if (*salvar) oficina.elegir(salvar);
    oficina.elegir("Junio de 2024").en_el_dialogo([](Ventana& fecha) { fecha.tecla(Key::Enter); });
    consulta.pulsar("Revertir el documento");

    const QString queda = QString(salvar) == "Si" ? "Mesas" : "Sillas";
    EXPECT_EQ(consulta.celda("descripcion"), queda);
    EXPECT_EQ(consulta.celda("periodos_mensuales_nombre"), "Mayo de 2024");
    EXPECT_EQ(hoja.celda("descripcion"), queda);
    EXPECT_EQ(hoja.celda("compute_estado"), "Este documento TIENE reversión");
    hoja.tecla(Key::F11).cerrar();
    consulta.cerrar();
  }
}

TEST_F(Consulta, muestra_lo_que_se_guarda_mientras_esta_abierta) {
  Ventana documentos = oficina.abrir<w_consulta_documentos>();
  Ventana lineas = oficina.abrir<w_consulta_detalles_de_diario>();
  const int antes = lineas.filas();
  Ventana hoja = oficina.abrir<w_documentos_contables>("Abril de 2024", "Factura");
  oficina.elegir("7");
  // Adds a debit and a credit of 5, so the entry still balances when it is saved.
  hoja.pulsar("Recuperar").escribir("descripcion", "Corregida").linea("101002").debe("5");
  hoja.linea("401001").haber("5");
  hoja.tecla(Key::F11);
  EXPECT_EQ(documentos.celda("descripcion", 2), "Corregida");
  EXPECT_EQ(lineas.filas(), antes + 2);

  oficina.elegir("Si");
  hoja.pulsar("Eliminar el documento");
  EXPECT_EQ(documentos.filas(), 2);
  // The invoice had two lines and got two more. Deleting it removes four: 5 + 2 - 4 = 3.
  EXPECT_EQ(lineas.filas(), antes - 2);
}

TEST_F(Consulta, imprime_el_documento_elegido) {
  Windows::add<wr_documento_contable>();
  w_ruzavoz_frame marco;
  marco.show();
  // The program reaches the frame through this global pointer. It is reset at the end because the
  // frame is a local variable of the test.
  gw_ventanaprincipal = &marco;
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  consulta.pulsar("Imprimir el documento");
  ASSERT_EQ(marco.sheets().size(), 1U);
  // The three lines of purchase 15, the first row, which is current when the window opens.
  EXPECT_EQ(marco.sheets()[0]->findChild<DataWindow*>("dw_1")->row_count(), 3);
  EXPECT_FALSE(consulta->isVisible()) << "it would lie over the document";
  marco.sheets()[0]->close_window();
  EXPECT_TRUE(consulta->isVisible());
  gw_ventanaprincipal = nullptr;
}

TEST_F(Consulta, no_revierte_lo_que_ya_no_vale) {
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  consulta.clic("numero", 3).pulsar("Revertir el documento");
  EXPECT_EQ(oficina.mensaje(), "No puedo revertir una operación que fue anulada por reducción a cero");

  // Another workstation annuls the document while the user answers.
  consulta.pulsar("Recuperar");
  consulta.pulsar("Consulta").escribir("numero", "15").pulsar("Ejecutar consulta");
  // The annulment happens in the last dialog, after the document's state was found good. So the
  // state must be checked again before the reversal is stored.
  oficina.elegir("Si").elegir("Junio de 2024").en_el_dialogo([&](Ventana& fecha) {
    EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
        "UPDATE documentos_contables SET estado_del_documento = '2' WHERE numero = '15'"));
    fecha.tecla(Key::Enter);
  });
  consulta.pulsar("Revertir el documento");
  EXPECT_EQ(oficina.mensaje(), "No puedo revertir una operación que fue anulada por reducción a cero");
  EXPECT_EQ(consulta.celda("compute_anulado"), "ANULADO POR REDUCCIÓN A CERO");
  EXPECT_EQ(consulta.filas(), 1) << "what was looked for stays";
}

TEST_F(Consulta, no_propone_una_fecha_que_no_pudo_leer) {
  const QString antes = libros();
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  consulta.pulsar("Consulta").escribir("numero", "15").pulsar("Ejecutar consulta");
  // It is optional so that it can be made inside the dialog's handler and still be asked
  // afterwards whether it struck.
  std::optional<FailingStatement> falla;
  oficina.elegir("Si").en_el_dialogo([&](Ventana& meses) {
    // Starts counting just before the month is chosen, so the first statement after that choice
    // fails, the one that the proposed date depends on.
    falla.emplace(conexionbd.of_bd(), 1);
    meses.elegir("Junio de 2024");
  });
  consulta.pulsar("Revertir el documento");
  EXPECT_TRUE(falla->has_failed());
  EXPECT_EQ(oficina.mensaje(), "El disco está lleno.");
  EXPECT_EQ(libros(), antes);
}

TEST_F(Consulta, una_reversion_se_guarda_entera_o_no_se_guarda) {
  const QString antes = libros();
  // Lets the first statement fail, then the second, and so on, until a round has fewer statements
  // than paso and nothing fails. In the rounds with a failure the books must be as before. The
  // last round must succeed and change them, which also ends the loop.
  for (int paso = 1, fallo = 1; fallo; ++paso) {
    const FailingStatement falla(conexionbd.of_bd(), paso);
    DataStore reversion("dw_documentos_contables");
    const int respuesta = revertir_documento(reversion, "COM-15", "2024-06", QDate(2024, 6, 1));
    esperar();
    fallo = falla.has_failed();
    EXPECT_EQ(respuesta, fallo ? -1 : 1) << paso;
    EXPECT_EQ(oficina.mensaje().texto, fallo ? "El disco está lleno." : "") << paso;
    EXPECT_EQ(libros() == antes, bool(fallo)) << paso;
  }
  // CURRENT_DATE counts as midnight when it is compared with a time, so a date of entry without
  // its time wouldn't be found.
  EXPECT_EQ(oficina.filas("documentos_contables WHERE fecha_de_operacion > CURRENT_DATE"), 1)
      << "the reversal has its time, too";
}

TEST_F(Consulta, encuentra_lineas_y_dice_donde_esta_su_documento) {
  Ventana consulta = oficina.abrir<w_consulta_detalles_de_diario>();
  EXPECT_EQ(consulta.filas(), 5);
  consulta.pulsar("Consulta").escribir("cantidad", "<0").pulsar("Ejecutar consulta");
  // The credits of purchase 15 and invoice 7: -1120 and -50.
  EXPECT_EQ(consulta.filas(), 2);
  consulta.pulsar("Consultar relacionados");
  EXPECT_EQ(oficina.mensaje().titulo, "Datos del documento relacionado");
  // Whichever way the month is written, the tab shows it in one form, and the three lines of
  // purchase 15 are found.
  for (const char* mes : {"05/2024", "mayo", "mayo 2024"}) {
    consulta.pulsar("pb_2").escribir("mes", mes).pulsar("pb_2");
    EXPECT_EQ(consulta->findChild<QTabWidget*>()->tabText(0), "Consulta aplicada: Mes = 05/2024") << mes;
    EXPECT_EQ(consulta.filas(), 3) << mes;
  }
}
