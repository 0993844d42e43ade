// The trial balance agrees with the journal for every month, level and order of closing.
#include "common/saldos.h"
#include "reports/statements/wr_balance_de_saldos.h"
#include "runtime/values/functions.h"
#include "tests/reports/reportes.h"

namespace {

// Compares the printed balance with sums taken straight from the journal, while `cerrar()` changes
// which months have stored balances. The figures must not depend on that.
class BalanceDeSaldos : public Reportes {
 protected:
  // Pads the month to two digits, so 3 gives "2024-03". The queries compare these keys as text
  // with `<` and `<=`, which follows the calendar only because of the padding.
  static QString mes(int numero) { return QString("2024-%1").arg(numero, 2, 10, QChar('0')); }

  // Stores the balances of a month, as its closing does.
  void cerrar(int numero) {
    Connection& bd = oficina.otra_estacion();
    // Stores running balances: each sum takes in all entries up to the month, not only its own. An
    // account without entries so far gets no row. Nothing is deleted first, so a month should be
    // closed only once.
    bd.execute(R"(
      INSERT INTO saldos_mensuales (idf_periodo_mensual, idf_cuenta_contable, saldo)
      SELECT CAST(:mes AS VARCHAR(32)), c.id_cuenta_contable, SUM(d.cantidad)
        FROM detalles_de_diario d
        JOIN documentos_contables dc ON dc.id_documento_contable = d.idf_documento_contable
        JOIN cuentas_contables c     ON c.id_cuenta_contable = d.idf_cuenta_contable
       WHERE dc.idf_periodo_mensual <= :mes
       GROUP BY 1, 2)",
               mes(numero));
    bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual = :mes",
               mes(numero));
    // The balances and the closed mark are committed together.
    bd.commit();
    ASSERT_EQ(bd.sqlcode(), 0) << bd.sqlerrtext().text().toStdString();
  }

  // Returns the amounts in the journal, added up by the first `digitos` digits of the account codes.
  std::map<QString, QStringList> del_diario(int numero, int digitos) {
    // Cuts each code to its first digits and fills it up with zeros, which gives the code of its
    // title: with 3 digits, 110001 counts under 110000. Negative amounts are credits and change
    // their sign, so debits and credits both come out positive.
    std::map<QString, QStringList> cuentas;
    Text cuenta;
    Number anterior, debe, haber;
    for (auto c = oficina.otra_estacion().cursor(QString(R"(
           SELECT RPAD(LEFT(c.cuenta, %1), 6, '0'),
                  SUM(IIF(dc.idf_periodo_mensual < :mes, d.cantidad, 0)),
                  SUM(IIF(dc.idf_periodo_mensual = :mes AND d.cantidad > 0, d.cantidad, 0)),
                  SUM(IIF(dc.idf_periodo_mensual = :mes AND d.cantidad < 0, -d.cantidad, 0))
             FROM detalles_de_diario d
             JOIN documentos_contables dc ON dc.id_documento_contable = d.idf_documento_contable
             JOIN cuentas_contables c     ON c.id_cuenta_contable = d.idf_cuenta_contable
            WHERE dc.idf_periodo_mensual <= :mes
            GROUP BY 1)")
                                                     .arg(digitos),
                                                 mes(numero));
         c.fetch(cuenta, anterior, debe, haber);)
      cuentas[cuenta.text()] = montos({anterior, debe, haber, anterior + debe - haber});
    return cuentas;
  }
  static QStringList montos(std::initializer_list<Value> montos) {
    // Formats amounts with two decimals, so that both sides are compared as text. Callers must
    // pass the previous balance, debits, credits and balance in this order.
    QStringList textos;
    for (const Value& monto : montos) textos << string(monto, "0.00").text();
    return textos;
  }

  void comparar(const DataWindow& balance, int numero, int nivel) {
    std::map<QString, QStringList> impreso;
    for (int fila = 1; fila <= balance.row_count(); ++fila)
      if (balance.get(fila, "nivel_de_la_cuenta") == nivel)
        impreso[balance.get(fila, "cuenta").text()] =
            montos({balance.get(fila, "saldo_anterior"), balance.get(fila, "debe"),
                    balance.get(fila, "haber"), balance.get(fila, "saldo")});
    // The report also lists accounts that were never used, for which the journal query has no
    // group. Conversely, a journal group may add up to zero. Rows with four zeros are therefore
    // dropped on both sides.
    std::erase_if(impreso, [](const auto& cuenta) { return cuenta.second == QStringList(4, "0.00"); });
    // The mask #-##-### gives level 1 one digit, level 2 three and level 3 all six.
    auto esperado = del_diario(numero, nivel == 1 ? 1 : nivel == 2 ? 3 : 6);
    std::erase_if(esperado, [](const auto& cuenta) { return cuenta.second == QStringList(4, "0.00"); });
    EXPECT_EQ(impreso, esperado);
  }
};

}  // namespace

TEST_F(BalanceDeSaldos, concuerda_con_el_diario_en_todo_mes_nivel_y_orden_de_cierre) {
  // The closings accumulate, because no month is opened again. After the third step months 1, 2
  // and 5 are closed while 3 and 4 are still open, and the last step closes the rest.
  const std::vector<int> cierres[] = {{}, {1, 2}, {5}, {3, 4, 12}, {6, 7, 8, 9, 10, 11}};
  for (const auto& cerrados : cierres) {
    for (const int numero : cerrados) cerrar(numero);
    for (int numero = 1; numero <= 12; ++numero)
      for (const int nivel : {3, 2}) {
        SCOPED_TRACE(QString("month %1, level %2").arg(numero).arg(nivel).toStdString());
        const DataWindow& balance =
            pedir<wr_balance_de_saldos>({{"periodo_inicio", mes(numero)}, {"nivel", nivel}});
        // A report at level 3 also contains the titles of levels 2 and 1, so each of them is
        // checked against its own sum.
        for (int arriba = nivel; arriba >= 1; --arriba) comparar(balance, numero, arriba);
        // A failed ASSERT in `cerrar()` only leaves that function. This check ends the test then,
        // and also keeps one wrong balance from being reported for all later months.
        if (HasFailure()) return;
      }
  }
}

TEST_F(BalanceDeSaldos, se_imprime_con_sus_titulos_y_totales) {
  contestar({{"periodo_inicio", "Mayo"}, {"folio", "7"}});
  EXPECT_PAGE(pagina(hoja(oficina.abrir<wr_balance_de_saldos>())), "balance_de_saldos.txt");
}

TEST_F(BalanceDeSaldos, sin_cuentas_en_cero_quedan_los_titulos) {
  // The handler must be in place before the window opens, because opening it brings up the dialog.
  oficina.en_el_dialogo([](Ventana& dialogo) {
    EXPECT_EQ(dialogo.celda("nivel"), "Nivel 3");
    dialogo.clic("ceros").pulsar("Ejecutar el reporte");
  });
  auto balance = oficina.abrir<wr_balance_de_saldos>();
  const DataWindow& filas = hoja(balance);
  EXPECT_EQ(filas.find("cuenta", "301002"), 0);  // an account that was never used
  // Rows count from 1 and `find` gives 0 when there is no match, so a positive number means that
  // the account is listed.
  EXPECT_GT(filas.find("cuenta", "301001"), 0);
  EXPECT_GT(filas.find("cuenta", "300000"), 0);
}

TEST_F(BalanceDeSaldos, lo_filtrado_por_el_usuario_no_falta_en_los_totales) {
  contestar({{"periodo_inicio", "Mayo"}});
  auto balance = oficina.abrir<wr_balance_de_saldos>();
  DataWindow& filas = hoja(balance);
  const int todas = filas.row_count();
  // The codes are compared as text: "200000" is greater than "2", but "101001" isn't, so the
  // accounts that begin with 1 are hidden.
  filas.set_filter("cuenta > '2'");
  filas.filter();
  const Value pasivo = filas.get(filas.find("cuenta", "200000"), "saldo");
  const int filtradas = filas.row_count();

  contestar({});
  // Retrieves again while the filter is set. The hidden rows must still be there, and the title
  // 200000 must keep its balance instead of receiving the amounts twice.
  trigger(*balance.operator->(), "ue_recuperar");
  EXPECT_EQ(filas.row_count(), filtradas);
  EXPECT_EQ(filas.row_count() + filas.filtered_count(), todas);
  EXPECT_EQ(filas.get(filas.find("cuenta", "200000"), "saldo"), pasivo);
}

TEST_F(BalanceDeSaldos, sin_saldos_anteriores_no_muestra_nada) {
  // The table must be gone before the window opens, so that its retrieval fails and ends with a
  // message and no rows.
  oficina.otra_estacion().execute("DROP TABLE saldos_mensuales");
  oficina.otra_estacion().commit();
  contestar({{"periodo_inicio", "Mayo"}});
  EXPECT_EQ(oficina.abrir<wr_balance_de_saldos>().filas(), 0);
  EXPECT_EQ(oficina.mensaje().titulo, "Error de base de datos");
}
