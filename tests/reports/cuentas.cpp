// Adding accounts up into their title accounts, and cutting the chart off at a level.
#include "app/conexiones.h"
#include "app/globales.h"
#include "reports/framework/cuentas_del_reporte.h"
#include "runtime/values/functions.h"
#include "tests/reports/reportes.h"

namespace {

// The order of these names is also the order of the amounts in the texts that `llenar()` reads and
// `texto()` writes.
const std::vector<const char*> montos = {"debe", "haber", "saldo_anterior"};

// Writes the rows of a report as short texts, so that each case shows the accounts before and
// after the consolidation.
class Cuentas : public testing::Test {
 protected:
  // "110001 3 100 0 50" is an account, its level, debits, credits and previous balance.
  static void llenar(DataStore& filas, const char* texto) {
    filas.set_definition("dwr_balance_de_saldos");
    filas.set_transaction(conexionbd.of_bd());
    for (const QString& linea : QString(texto).split('|', Qt::SkipEmptyParts)) {
      const QStringList partes = linea.split(' ', Qt::SkipEmptyParts);
      const int fila = filas.insert();
      filas.set(fila, "cuenta", partes[0]);
      filas.set(fila, "nivel_de_la_cuenta", partes[1].toInt());
      // Every row gets the same value, so `texto()` can tell whether the title rows added later
      // received it too.
      filas.set(fila, "nit", "1234567-9");
      // The amounts start at the third part, after the code and the level, so a line needs five
      // parts. A "-" leaves the column null, which is not the same as setting 0.
      for (std::size_t i = 0; i < montos.size(); ++i)
        if (partes[int(i) + 2] != "-") filas.set(fila, montos[i], partes[int(i) + 2].toInt());
    }
  }
  static QString texto(DataStore& filas) {
    // Sorts the store itself, so row numbers taken before this call may no longer fit. A code that
    // occurs at two levels comes out with the lower level number first.
    filas.sort();
    QStringList lineas;
    for (int fila = 1; fila <= filas.row_count(); ++fila) {
      QStringList partes{filas.get(fila, "cuenta").text(), filas.get(fila, "nivel_de_la_cuenta").text()};
      for (const char* monto : montos) partes << string(filas.get(fila, monto), "0").text();
      lineas << partes.join(' ');
      EXPECT_EQ(filas.get(fila, "nit"), "1234567-9");  // each row needs it, for the page heading
    }
    return lineas.join(" | ");
  }

  Oficina oficina;  // the account codes have the mask #-##-###
};

}  // namespace

TEST_F(Cuentas, suben_hasta_su_titulo_y_se_cortan_en_un_nivel) {
  // In the first case the debits are 100 + 0 and the credits 0 + 130, and both reach the titles
  // without being netted to 30. In the fourth, 110000 holds 7 of its own plus 5 from below, so it
  // shows 12 at level 2 and its own 7 once more at level 3. Account 100005 has zeros in its middle
  // group, so its title at level 2 has the same code as the one at level 1.
  const struct {
    const char *caso, *filas;
    // Only the cut uses this level. The amounts are always added up to level 1.
    int nivel;
    const char* quedan;
  } casos[] = {
      {"amounts stay gross", "110001 3 100 0 50 | 110002 3 0 130 20 | 110000 2 0 0 0 | 100000 1 0 0 0", 2,
       "100000 1 100 130 70 | 110000 2 100 130 70"},
      {"missing titles are added", "110001 3 1 0 0 | 120005 3 2 0 0", 3,
       "100000 1 3 0 0 | 110000 2 1 0 0 | 110001 3 1 0 0 | 120000 2 2 0 0 | 120005 3 2 0 0"},
      {"null is nothing", "110001 3 - 5 - | 110000 2 - - -", 2, "100000 1 0 5 0 | 110000 2 0 5 0"},
      {"what a title holds of its own shows at the level", "110001 3 5 0 0 | 110000 2 7 0 0", 3,
       "100000 1 12 0 0 | 110000 2 12 0 0 | 110000 3 7 0 0 | 110001 3 5 0 0"},
      {"an account without a group in the middle", "100005 3 5 0 0 | 110001 3 1 0 0 | 100000 1 0 0 0", 2,
       "100000 1 6 0 0 | 100000 2 5 0 0 | 110000 2 1 0 0"},
      {"the same without its title", "100005 3 5 0 0 | 110001 3 1 0 0", 2,
       "100000 1 6 0 0 | 100000 2 5 0 0 | 110000 2 1 0 0"},
  };
  for (const auto& [caso, filas, nivel, quedan] : casos) {
    SCOPED_TRACE(caso);
    DataStore cuentas;
    llenar(cuentas, filas);
    CuentasDelReporte consolidacion(cuentas);
    // Adding up comes before the cut, so that the titles already hold the amounts of the rows that
    // the cut takes away.
    consolidacion.consolidar_a_nivel(1, montos);
    consolidacion.reducir_a_nivel(nivel);
    EXPECT_EQ(texto(cuentas), QString(quedan));
  }
}

TEST_F(Cuentas, de_un_solo_nivel_quedan_sus_sumas) {
  DataStore cuentas;
  llenar(cuentas, "110001 3 4 0 0 | 110002 3 0 1 0 | 110000 2 0 0 0 | 100000 1 0 0 0");
  CuentasDelReporte consolidacion(cuentas);
  consolidacion.consolidar_a_nivel(2, montos);
  consolidacion.reducir_a_nivel(2);
  // Removes the row 100000, which is above level 2. Without this call it would stay beside 110000.
  consolidacion.quitar_niveles_superiores(2);
  EXPECT_EQ(texto(cuentas), "110000 2 4 1 0");
}

TEST_F(Cuentas, sin_columnas_sube_el_neto_a_su_lado) {
  // In the second case 100 - 130 leaves 30 on the credit side. In the third, 110001 has a net
  // credit of 6 and 110000 a net debit of 6, which cancel out. Nothing is added into 120000, so it
  // keeps its 10 and 4, while 100000 receives only their difference of 6.
  const struct {
    const char *filas, *quedan;
  } casos[] = {
      {"110001 3 100 0 50 | 110002 3 0 30 20 | 110000 2 0 0 0", "100000 1 70 0 70 | 110000 2 70 0 70"},
      {"110001 3 100 0 50 | 110002 3 0 130 20 | 110000 2 0 0 0", "100000 1 0 30 70 | 110000 2 0 30 70"},
      {"110001 3 3 9 0 | 110000 2 10 4 0 | 120000 2 10 4 0",
       "100000 1 6 0 0 | 110000 2 0 0 0 | 120000 2 10 4 0"},
  };
  for (const auto& [filas, quedan] : casos) {
    DataStore cuentas;
    llenar(cuentas, filas);
    CuentasDelReporte consolidacion(cuentas);
    // An empty list of columns asks for the net of debits and credits, instead of a separate sum
    // for each column.
    consolidacion.consolidar_a_nivel(1, {});
    consolidacion.reducir_a_nivel(2);
    EXPECT_EQ(texto(cuentas), QString(quedan));
  }
}

TEST_F(Cuentas, una_cuenta_sin_fila_recibe_una_con_los_encabezados_y_nada_de_otra) {
  std::vector<SaldoDeCuenta> saldos(2);
  saldos[0].cuenta = "110001";
  saldos[0].saldo = 5;
  saldos[1].cuenta = "120005";
  saldos[1].nombre = "Nueva";
  saldos[1].saldo = -3;
  for (const bool todas : {false, true}) {
    DataStore cuentas;
    // Two rows have the same account. The balance of 5 may go only to the first, which becomes 1 +
    // 5 = 6, or the total would count it twice.
    llenar(cuentas, "110001 3 7 0 1 | 110001 3 8 0 0");
    cuentas.set(1, "uso_de_la_cuenta", "O");
    cuentas.set_argument("arg_nivel_solicitado", 3);
    CuentasDelReporte reporte(cuentas);
    EXPECT_TRUE(todas ? reporte.sumar_a_todas("saldo_anterior", saldos, {})
                      : reporte.sumar("saldo_anterior", saldos));
    EXPECT_EQ(cuentas.get(1, "saldo_anterior"), 6);
    EXPECT_EQ(cuentas.get(2, "saldo_anterior"), 0);
    // `sumar()` leaves out 120005, which has no row, while `sumar_a_todas()` appends one. This is
    // an ASSERT because the checks below read row 3.
    ASSERT_EQ(cuentas.row_count(), todas ? 3 : 2);
    if (!todas) continue;
    EXPECT_EQ(cuentas.get(3, "saldo_anterior"), -3);
    EXPECT_EQ(cuentas.get(3, "nombre_de_la_cuenta"), "Nueva");
    EXPECT_EQ(cuentas.get(3, "nit"), "1234567-9");
    EXPECT_EQ(cuentas.get(3, "nivel_solicitado"), 3);
    // The new row takes over heading values such as `nit`, but not the debits of 7 or 8 from the
    // other account.
    EXPECT_TRUE(cuentas.get(3, "debe").is_null());
  }
  DataStore cuentas;
  // Without a list of balances `sumar()` reports failure, here even on a store that has no
  // definition.
  EXPECT_FALSE(CuentasDelReporte(cuentas).sumar("saldo_anterior", std::nullopt));
}

TEST_F(Cuentas, un_titulo_agregado_lleva_el_nombre_de_la_nomenclatura) {
  DataStore cuentas;
  llenar(cuentas, "101001 3 1 0 0 | 999001 3 1 0 0");
  // Adds the missing titles 101000 and 999000. The first takes its name from the chart of
  // accounts, while the second isn't in the chart and gets the substitute text. The rows outlive
  // the temporary object because they belong to `cuentas`.
  CuentasDelReporte(cuentas).consolidar_a_nivel(1, montos);
  EXPECT_EQ(cuentas.get(cuentas.find("cuenta", "101000"), "nombre_de_la_cuenta"), "Activo corriente");
  EXPECT_EQ(cuentas.get(cuentas.find("cuenta", "999000"), "nombre_de_la_cuenta"), gs_cuenta_titulo_no_creada);
}
