// Reports, graphs and exports about the movements and balances of accounts and banks.
#include "app/conexiones.h"
#include "app/globales.h"
#include "catalogs/documents/w_reconciliacion.h"
#include "common/cuentas_bancarias.h"
#include "common/saldos.h"
#include "periods/cierre_mensual.h"
#include "reports/analysis/checklists.h"
#include "reports/analysis/cuentas_por_mes.h"
#include "reports/analysis/estadisticas.h"
#include "reports/analysis/exportaciones.h"
#include "reports/analysis/graficas.h"
#include "reports/analysis/movimiento_de_cuentas.h"
#include "reports/banks/cuentas_bancarias.h"
#include "runtime/datawindow/pages.h"
#include "tests/reports/reportes.h"
#include "tests/support/failing_statement.h"

namespace {

class Analisis : public Reportes {
 protected:
  // The widest range of accounts and months that the tests ask for. A test that needs a narrower
  // one replaces single fields.
  const Field primera{"cuenta_inicial", "101001"}, ultima{"cuenta_final", "601003"};
  const Field enero{"periodo_inicio", "2024-01"}, diciembre{"periodo_final", "2024-12"};

  // Adds a bank account that receives sales and pays purchases. It has no ledger account.
  void abrir_la_cuenta_bancaria() {
    Connection& bd = oficina.otra_estacion();
    insert(bd, "cuentasbancarias",
           {{"id_cuentabancaria", "BA"},
            {"idf_empresa", gs_id_empresa},
            {"cuentabancaria", "BA-1"},
            {"nombre", "Banco del Altiplano"}});
    // The sign makes each sale add to the bank account and each purchase take away from it. The
    // existing documents of both types become movements of the account at once, so only the tests
    // about banks call this.
    bd.execute(
        "UPDATE documentos SET idf_cuentabancaria = 'BA', signo_contable = IIF(abreviatura = 'VEN', 1, -1) "
        "WHERE abreviatura IN ('VEN', 'COM')");
    ASSERT_FALSE(bd.commit());
  }

  // Checks that the rows of an account begin with its opening balance and end with its closing balance.
  void comparar_movimiento(int desde, int hasta) {
    // Month numbers become ids with two digits: 3 gives "2024-03".
    const auto mes = [](int numero) { return "2024-" + string(Value(numero), "00"); };
    const DataWindow& movimiento = pedir<wr_movimiento_de_una_cuenta>(
        {primera, ultima, {"periodo_inicio", mes(desde)}, {"periodo_final", mes(hasta)}});
    const Saldos antes = saldos_al_inicio_del_mes(mes(desde)), despues = saldos_al_fin_del_mes(mes(hasta));
    const auto saldo = [](const Saldos& saldos, const Value& cuenta) {
      // An account that is missing from the balances has had no movement up to then, so it counts
      // as 0 and not as an error.
      const auto s = std::ranges::find(*saldos, cuenta, &SaldoDeCuenta::cuenta);
      return s == saldos->end() ? Number(0) : s->saldo;
    };
    // blocks(1) gives the first row of each account. A block ends one row before the next one
    // begins, and the last one ends with the report: with blocks at 1 and 8 and 12 rows in all,
    // they are 1 to 7 and 8 to 12.
    const std::vector<int>& cuentas = movimiento.blocks(1);
    // Each account with a closing balance needs a block. There may be more blocks than that, which
    // is why this isn't a check for equality.
    EXPECT_GE(cuentas.size(), despues->size());
    for (std::size_t i = 0; i < cuentas.size(); ++i) {
      const int fin = i + 1 < cuentas.size() ? cuentas[i + 1] - 1 : movimiento.row_count();
      const Value cuenta = movimiento.get(fin, "cuenta");
      EXPECT_EQ(movimiento.get(cuentas[i], "descripcion"), "Saldo anterior");
      EXPECT_EQ(movimiento.get(cuentas[i], "saldo"), saldo(antes, cuenta));
      EXPECT_EQ(movimiento.get(fin, "saldo"), saldo(despues, cuenta));
    }
  }

  void comparar_saldos_mensuales() {
    // The report has a row for each account and a column for each month, named after it, such as
    // saldos_mensuales_saldo_2024_03. The cell is found by account and month and compared with the
    // balance that saldos_al_fin_del_mes() gives.
    const DataWindow& matriz = pedir<wr_saldos_mensuales_de_cuentas>({primera, ultima, enero, diciembre});
    for (const char* mes : {"01", "03", "04", "12"}) {
      const Saldos saldos = saldos_al_fin_del_mes(Text("2024-") + mes);
      for (const SaldoDeCuenta& s : *saldos)
        EXPECT_EQ(matriz.get(matriz.find("cuenta", s.cuenta), QString("saldos_mensuales_saldo_2024_") + mes),
                  s.saldo);
    }
  }
};

}  // namespace

TEST_F(Analisis, movimientos_y_saldos_concuerdan_haya_meses_cerrados_o_no) {
  comparar_movimiento(1, 12);
  comparar_saldos_mensuales();
  // The months are closed in their order, and 1 means that it worked. The next range, March to
  // May, starts in a closed month and ends in an open one, so the opening and the closing balance
  // are checked on both sides of that border.
  for (const char* mes : {"2024-01", "2024-02", "2024-03"}) ASSERT_EQ(cerrar_mes(mes), 1);
  comparar_movimiento(3, 5);
  comparar_saldos_mensuales();
}

TEST_F(Analisis, el_movimiento_entre_dos_fechas_lista_los_dias) {
  const DataWindow& dias = pedir<wr_movimiento_cuenta_contable_fechas>({{"cuenta_inicial", "101002"},
                                                                        {"fecha_inicio", QDate(2024, 2, 28)},
                                                                        {"fecha_final", QDate(2024, 4, 27)}});
  EXPECT_EQ(dias.blocks(1).size(), 2u);
  // The amount is 2 * 11750 = 23500.
  EXPECT_EQ(dias.get(1, "compute_5"), 2 * (8250 + 3500));

  // Account 301003 has no movement between these dates. The page must still show the company's
  // NIT, the name of the account and the range, and a message says that there is nothing to list.
  const QString vacia =
      pagina(pedir<wr_movimiento_cuenta_contable_fechas>({{"cuenta_inicial", "301003"},
                                                          {"fecha_inicio", QDate(2024, 2, 28)},
                                                          {"fecha_final", QDate(2024, 4, 27)}}));
  for (const char* texto : {"NIT: 1234567-9", "Utilidad del período", "Del 28/02/2024 al 27/04/2024"})
    EXPECT_TRUE(vacia.contains(texto)) << texto << qPrintable(vacia);
  EXPECT_EQ(oficina.mensaje(), "Entre el 28/02/2024 y el 27/04/2024 no hay nada que mostrar.");
}

TEST_F(Analisis, los_asientos_de_un_dia_van_en_su_orden) {
  Connection& bd = oficina.otra_estacion();
  // 92 is written before 91 and neither has a document number, so the order of writing would give
  // the wrong result. Only secuencia_mes_fiscal can put 91 first.
  for (const int asiento : {92, 91})
    write_entry(bd, "PDA", qPrintable(QString::number(asiento)), {2024, 5, 30},
                {{"301003", 1}, {"101001", -1}}, {{"numero", null}, {"secuencia_mes_fiscal", asiento}});
  ASSERT_FALSE(bd.commit());
  const DataWindow& dia = pedir<wr_movimiento_cuenta_contable_fechas>({{"cuenta_inicial", "301003"},
                                                                       {"fecha_inicio", QDate(2024, 5, 30)},
                                                                       {"fecha_final", QDate(2024, 5, 30)}});
  EXPECT_EQ(dia.get(1, "secuencia_mes_fiscal"), 91);
  EXPECT_EQ(dia.get(2, "secuencia_mes_fiscal"), 92);
}

// The bank's balance and the outstanding documents must make the balance in the books, to the cent.
TEST_F(Analisis, la_conciliacion_se_encuentra_con_el_banco) {
  abrir_la_cuenta_bancaria();
  // Marks everything before June as seen by the bank in June. What the books had at the end of May
  // is therefore also what the bank must have had, and visto serves as its opening balance.
  oficina.otra_estacion().execute(
      "UPDATE documentos_contables SET idf_periodo_conciliacion = '2024-06' "
      "WHERE idf_periodo_mensual < '2024-06'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const Number visto = f_saldo_cuentabancaria_periodomensual("BA", Text("2024-05"));
  const auto conciliar = [&](const Number& saldo) {
    return pagina(pedir<wr_reconciliacion>(
        {{"periodo_inicio", "2024-06"}, {"cuentabancaria", "BA"}, {"saldo_inicial", saldo}}));
  };
  EXPECT_PAGE(conciliar(visto), "conciliacion.txt");
  // One "(No conciliado)" is always there: the bank account has no ledger account with which it could agree.
  EXPECT_EQ(conciliar(visto).count("(No conciliado)"), 1);
  // One cent less, 1 scaled by 2 decimals, must be enough for a second "(No conciliado)".
  EXPECT_EQ(conciliar(visto - Decimal::scaled(1, 2)).count("(No conciliado)"), 2);
}

// Some offices close all accounts on December 31. The document type for this may belong to the bank account.
TEST_F(Analisis, la_conciliacion_cuadra_aunque_se_cierren_todas_las_cuentas) {
  abrir_la_cuenta_bancaria();
  Connection& bd = oficina.otra_estacion();
  // Only the entries written below remain, so the balances can be followed by hand. The bank
  // account now gets a ledger account, which means that here not a single "(No conciliado)" may be
  // left.
  bd.execute("DELETE FROM documentos_contables");
  bd.execute("UPDATE cuentasbancarias SET idf_cuenta_contable = '101002'");
  write_entry(bd, "VEN", "1", {2024, 12, 1}, {{"101002", 1000}, {"301001", -1000}},
              {{"idf_periodo_conciliacion", "2024-12"}});
  // The closing entry takes 101002 from 1000 to 0, although the bank still holds the 1000 of the
  // sale. The sheet has to agree all the same.
  write_entry(bd, "CIE", "1", {2024, 12, 31}, {{"101002", -1000}, {"301001", 1000}});
  // The closing type is tried without a bank account first and then as a type of this one. The
  // commit in the first round also covers the entries written above.
  for (const char* banco : {"NULL", "'BA'"}) {
    bd.execute(QString("UPDATE documentos SET idf_cuentabancaria = %1, signo_contable = -1 "
                       "WHERE id_documento = 'CIE'")
                   .arg(banco));
    ASSERT_FALSE(bd.commit());
    const QString hoja = pagina(pedir<wr_reconciliacion>(
        {{"periodo_inicio", "2024-12"}, {"cuentabancaria", "BA"}, {"saldo_inicial", 1000}}));
    EXPECT_FALSE(hoja.contains("(No conciliado)")) << banco << qPrintable(hoja);
  }

  // They are opened again with a type that doesn't belong to the bank account.
  bd.execute("UPDATE documentos SET idf_cuentabancaria = NULL WHERE id_documento IN ('CIE', 'APE')");
  // The new year needs its months before an entry can be dated in it. The opening entry brings
  // 101002 back to 1000, the same amount the bank starts January with.
  write_months(bd, 2025);
  write_entry(bd, "APE", "1", {2025, 1, 1}, {{"101002", 1000}, {"301001", -1000}});
  ASSERT_FALSE(bd.commit());
  const QString enero = pagina(pedir<wr_reconciliacion>(
      {{"periodo_inicio", "2025-01"}, {"cuentabancaria", "BA"}, {"saldo_inicial", 1000}}));
  EXPECT_FALSE(enero.contains("(No conciliado)")) << qPrintable(enero);
}

TEST_F(Analisis, lo_que_se_marca_con_el_reporte_abierto_sale_de_la_circulacion) {
  abrir_la_cuenta_bancaria();
  // Asks for the whole report again on each call and keeps only the number of rows, so the two
  // counts can be compared after the data has changed.
  const auto en_circulacion = [&] {
    return pedir<wr_reconciliacion>({{"periodo_inicio", "2024-12"}, {"cuentabancaria", "BA"}}).row_count();
  };
  const int antes = en_circulacion();
  auto marcas = oficina.abrir<w_reconciliacion>("Factura de venta con IVA", "Diciembre de 2024");
  // The key marks one document as reconciled and F11 saves the mark. That document is no longer
  // outstanding, so the report has one row less.
  marcas.tecla(Key::Multiply).tecla(Key::F11);
  EXPECT_EQ(en_circulacion(), antes - 1);
}

TEST_F(Analisis, una_cuenta_bancaria_muestra_su_saldo_aun_sin_documentos) {
  abrir_la_cuenta_bancaria();
  // The return type is written out because a lambda would otherwise drop the reference and return
  // a copy of the report.
  const auto pedir_dias = [&](QDate desde, QDate hasta) -> const DataWindow& {
    return pedir<wr_mov_cuentabancaria_periodo>(
        {{"fecha_inicio", desde}, {"fecha_final", hasta}, {"cuentabancaria", "BA"}});
  };
  const DataWindow& mayo = pedir_dias({2024, 5, 2}, {2024, 5, 31});  // May 1 is in the opening balance
  // The first row is the opening balance, the other five are documents. The opening balance covers
  // everything up to the day before the range, and the last row must arrive at the balance of its
  // final day.
  EXPECT_EQ(mayo.row_count(), 6);
  EXPECT_EQ(mayo.get(1, "valor"), f_saldo_cuentabancaria_fecha("BA", QDate(2024, 5, 1)));
  EXPECT_EQ(mayo.get(6, "compute_5"), f_saldo_cuentabancaria_fecha("BA", QDate(2024, 5, 31)));
  // No document is dated in 2025, so only the row with the opening balance is left, and it carries
  // the balance of December 31.
  const DataWindow& despues = pedir_dias({2025, 1, 1}, {2025, 1, 31});
  EXPECT_EQ(despues.row_count(), 1);
  EXPECT_EQ(despues.get(1, "librado"), "Saldo Inicial");
  EXPECT_EQ(despues.get(1, "compute_5"), f_saldo_cuentabancaria_fecha("BA", QDate(2024, 12, 31)));
}

TEST_F(Analisis, un_saldo_inicial_que_no_se_pudo_leer_no_sale_como_cero) {
  abrir_la_cuenta_bancaria();
  // Lets the first statement of the report fail, then the second and so on, until a pass needs
  // fewer statements than that and nothing fails. In each pass the report must be empty or begin
  // with a balance other than 0.
  for (int paso = 1, fallo = true; fallo; ++paso) {
    const FailingStatement falla(conexionbd.of_bd(), paso);
    const DataWindow& movimiento =
        pedir<wr_mov_cuentabancaria_periodo>({{"fecha_inicio", QDate(2024, 5, 2)}, {"cuentabancaria", "BA"}});
    fallo = falla.has_failed();
    EXPECT_TRUE(movimiento.row_count() == 0 || movimiento.get(1, "valor") != 0) << paso;
    // A message must appear exactly when a statement failed. mensaje() hands out one message at a
    // time, so the loop below takes the rest and leaves none for the next pass.
    EXPECT_EQ(oficina.mensaje().texto != "", fallo) << paso;
    while (oficina.mensaje().texto != "") continue;
  }
}

TEST_F(Analisis, una_anulacion_muestra_su_monto_en_los_reportes_del_banco) {
  abrir_la_cuenta_bancaria();
  // The document has no lines at all, so its amount, -7715 scaled by 2 decimals or -77.15, can
  // only come from its own field valor.
  write_entry(oficina.otra_estacion(), "VEN", "99", {2024, 1, 3}, {},
              {{"valor", Decimal::scaled(-7715, 2)}, {"estado_del_documento", "3"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const Field banco{"cuentabancaria", "BA"};
  EXPECT_TRUE(pagina(pedir<wr_reconciliacion>({enero, banco})).contains(" -77.15"));
  const Field primero{"fecha_inicio", QDate(2024, 1, 1)}, ultimo{"fecha_final", QDate(2024, 1, 31)};
  EXPECT_TRUE(pagina(pedir<wr_mov_cuentabancaria_periodo>({primero, ultimo, banco})).contains(" -77.15"));
}

TEST_F(Analisis, el_cierre_del_ano_no_quita_gastos_a_las_graficas) {
  Connection& bd = oficina.otra_estacion();
  // FAC becomes a type for closing entries only. The entry takes 99000 from 601001, which is 12 *
  // 8250, the expense of the whole year. If the reports counted it, December would show 8250 -
  // 99000 = -90750 instead of 8250.
  bd.execute("UPDATE documentos SET solo_cierre_y_apertura = 'C' WHERE id_documento = 'FAC'");
  write_entry(bd, "FAC", "cierre", {2024, 12, 31}, {{"301001", 99000}, {"601001", -99000}});
  ASSERT_FALSE(bd.commit());
  const DataWindow& gastos = pedir<wr_saldos_grafica_gastos>({{"periodo_inicio", "2024-12"}, {"nivel", 3}});
  EXPECT_EQ(gastos.get(1, "movimiento_del_mes"), 8250);
  const DataWindow& sueldos =
      pedir<wr_grafica_una_cuenta_periodo>({enero, diciembre, {"cuenta_inicial", "601001"}});
  // One row for each month, so row 12 is December, the month of the closing entry.
  EXPECT_EQ(sueldos.row_count(), 12);
  EXPECT_EQ(sueldos.get(12, "saldo_del_mes"), 8250);
  const QString neto = pagina(pedir<wr_neto_mensual_de_cuentas_por_ano>(
      {{"cuenta_inicial", "601001"}, {"cuenta_final", "601001"}, diciembre}));
  EXPECT_TRUE(neto.contains(" 8,250.00") && !neto.contains("90,750.00"));
}

TEST_F(Analisis, la_grafica_dice_los_porcentajes_de_su_tabla) {
  Connection& bd = oficina.otra_estacion();
  // The credit of 5000 makes one expense negative for the month. The ASSERT below makes sure that
  // this row really exists and comes last, since the test would prove little without it.
  write_entry(bd, "PDA", "900", {2024, 5, 31}, {{"101002", 5000}, {"601002", -5000}});
  ASSERT_FALSE(bd.commit());
  const DataWindow& gastos = pedir<wr_saldos_grafica_gastos>({{"periodo_inicio", "2024-05"}, {"nivel", 3}});
  ASSERT_LT(gastos.get(gastos.row_count(), "movimiento_del_mes"), 0);
  const QString papel = pagina(gastos);
  // The percentage is taken from the table of the same report and formatted with two decimals,
  // then looked for at the end of a line on the page.
  EXPECT_TRUE(papel.contains(string(gastos.get(1, "compute_1"), "##0.00").text() + "%\n"));
}

TEST_F(Analisis, el_filtro_del_usuario_no_trae_titulos_a_la_grafica) {
  DataWindow& gastos = pedir<wr_saldos_grafica_gastos>({{"periodo_inicio", "2024-05"}, {"nivel", 2}});
  // The condition is set after the report has been filled, as a user would do it. The rows that
  // the report keeps out of the graph must stay out when this filter is applied, which leaves one
  // row.
  ASSERT_TRUE(gastos.set_filter("haber = 0"));
  gastos.filter();
  EXPECT_EQ(gastos.row_count(), 1);
}

TEST_F(Analisis, las_exportaciones_llevan_cada_linea_y_cada_documento) {
  // Both totals are counted straight from the tables. The join gives one row for each line of an
  // entry, so a document without lines counts in the first total but not in the second.
  const Value de_documentos = oficina.valor(
                  "SELECT COUNT(*) FROM documentos_contables WHERE idf_periodo_mensual STARTING WITH '2024'"),
              de_lineas = oficina.valor(
                  "SELECT COUNT(*) FROM documentos_contables JOIN detalles_de_diario "
                  "ON idf_documento_contable = id_documento_contable "
                  "WHERE idf_periodo_mensual STARTING WITH '2024'");
  const DataWindow& lineas = pedir<wr_exportacion_tablas_dinamicas>({enero, diciembre});
  EXPECT_EQ(lineas.row_count(), de_lineas);
  // The export writes the account 101002 with dashes. Doing so must not mark the rows as changed,
  // so modified_count() stays at 0.
  EXPECT_GT(lineas.find("cuenta", "1-01-002"), 0);
  EXPECT_EQ(lineas.modified_count(), 0);
  const DataWindow& documentos = pedir<wr_exportacion_tablasdinamicas_no_conta>({enero, diciembre});
  EXPECT_EQ(documentos.row_count(), de_documentos);
  // The statistics for the same year, asked for by dates and not by months, must reach the same
  // number of documents.
  EXPECT_EQ(pedir<wr_estadisticas_empresa>(
                {{"fecha_inicio", QDate(2024, 1, 1)}, {"fecha_final", QDate(2024, 12, 31)}})
                .get(1, "compute_1"),
            de_documentos);
}

TEST_F(Analisis, los_primeros_pasos_se_muestran_sin_preguntar) {
  // No answers are lined up here, because these two reports open without asking for anything.
  auto pasos = oficina.abrir<wr_checklist_detallado>(), resumen = oficina.abrir<wr_checklist_para_comenzar>();
  EXPECT_EQ(Pages(hoja(pasos)).count(), 3);
  EXPECT_EQ(Pages(hoja(resumen)).count(), 1);
  // Of the nine buttons only 8 and 9 can be used.
  for (int boton = 1; boton <= 9; ++boton)
    EXPECT_EQ(pasos->findChild<vo_botones*>("uo_botones")->boton(boton).isEnabled(), boton > 7);
}

TEST_F(Analisis, el_movimiento_neto_muestra_un_mes_en_cada_columna) {
  EXPECT_PAGE(pagina(pedir<wr_neto_mensual_de_cuentas_por_ano>(
                  {primera, {"cuenta_final", "301001"}, enero, {"periodo_final", "2024-03"}})),
              "movimiento_neto.txt");
}

TEST_F(Analisis, el_ultimo_dia_tambien_cuenta) {
  abrir_la_cuenta_bancaria();
  // Takes the date of the last sale before June, so that the range ends on a day that surely has a
  // document. If the report left out its final day, the last balance would differ from the one in
  // f_saldo_cuentabancaria_fecha().
  const QDate ultimo = Value(oficina.valor("SELECT MAX(fecha) FROM documentos_contables WHERE idf_documento "
                                           "= 'VEN' AND fecha < '2024-06-01'"))
                           .date();
  const DataWindow& mayo = pedir<wr_mov_cuentabancaria_periodo>(
      {{"fecha_inicio", QDate(2024, 5, 2)}, {"fecha_final", ultimo}, {"cuentabancaria", "BA"}});
  EXPECT_EQ(mayo.get(mayo.row_count(), "compute_5"), f_saldo_cuentabancaria_fecha("BA", ultimo));
}

TEST_F(Analisis, el_ultimo_dia_del_mayor) {
  // The same check for the ledger: the range ends on the last day before May on which 101002 has a
  // movement, so the last row must carry that date.
  const QDate ultimo =
      Value(
          oficina.valor(
              "SELECT MAX(fecha) FROM documentos_contables JOIN detalles_de_diario ON idf_documento_contable "
              "= id_documento_contable WHERE idf_cuenta_contable = '101002' AND fecha < '2024-05-01'"))
          .date();
  const DataWindow& dias = pedir<wr_movimiento_cuenta_contable_fechas>(
      {{"cuenta_inicial", "101002"}, {"fecha_inicio", QDate(2024, 2, 28)}, {"fecha_final", ultimo}});
  EXPECT_EQ(dias.get(dias.row_count(), "fecha"), ultimo);
}
