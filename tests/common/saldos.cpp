// Compares balances with sums taken directly from the journal.
#include "common/saldos.h"

#include <map>

#include "common/cierres.h"
#include "common/cuentas_bancarias.h"
#include "common/periodos.h"
#include "tests/common/libros.h"

namespace {

using Cuentas = std::map<QString, QString>;  // account codes and their balances

// Checks the balance functions against sums made from the journal itself, with any set of months
// closed. The fixture closes a month by storing what directos adds up, and then compares the start
// and end of each month with the journal, using leer to bring both into the same kind of map. The
// tests after these use Libros directly and add documents of their own, to check the balances of
// banks, customers and suppliers, the profit and the opening cash. They write and read through the
// same connection, so each step sees the rows of the steps before it.
class Cierres : public Libros {
 protected:
  // These must stay in order of time, because comprobar_todos carries each month's result to the
  // next. They are also in order as texts, which the comparison of keys in directos needs.
  static constexpr const char* meses[] = {"2024-01", "2024-02", "2024-03", "2024-04", "2024-05",
                                          "2024-06", "2024-07", "2024-08", "2024-09", "2024-10",
                                          "2024-11", "2024-12", "2024-13", "2025-01", "2025-02"};

  // Adds up the journal from its beginning to the end of the month, whatever is closed. The key of
  // the other company's month, otro-01, sorts after those of the first company and so drops out.
  // Its account is excluded by name, because an entry of the first company uses it. An account
  // whose lines cancel out stays in the map with 0, so the functions under test must list it too.
  Cuentas directos(const Text& mes) {
    Cuentas saldos;
    Text cuenta;
    Number saldo;
    for (auto c =
             bd.cursor("SELECT d.idf_cuenta_contable, SUM(d.cantidad) FROM detalles_de_diario d "
                       "JOIN documentos_contables dc ON dc.id_documento_contable = d.idf_documento_contable "
                       "WHERE dc.idf_periodo_mensual <= :mes AND d.idf_cuenta_contable <> 'otra' GROUP BY 1",
                       mes);
         c.fetch(cuenta, saldo);)
      saldos[cuenta.text()] = saldo.text();
    return saldos;
  }

  // A failed query becomes an entry named error, so it can't pass for a month without balances.
  // The key is the account's code, while directos uses its id. The two can be compared because
  // they are equal in the first company.
  static Cuentas leer(const Saldos& saldos) {
    Cuentas cuentas;
    if (!saldos) return {{"error", ""}};
    for (const SaldoDeCuenta& s : *saldos) cuentas[s.cuenta.text()] = s.saldo.text();
    return cuentas;
  }

  // Stores the balance accumulated up to the month, not its movement, and then marks the month as
  // closed. Earlier months may still be open, and nothing is committed here.
  void cerrar(const Text& mes) {
    for (const auto& [cuenta, saldo] : directos(mes))
      insert(bd, "saldos_mensuales",
             {{"idf_periodo_mensual", mes}, {"idf_cuenta_contable", cuenta}, {"saldo", saldo}});
    bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual = :mes", mes);
  }

  void comprobar_todos(const char* cerrado) {
    // Starts empty because nothing precedes the first month. Later it holds the end of the month
    // before, which must be the start of the next, so it is compared before it is replaced.
    Cuentas anteriores;
    for (const char* mes : meses) {
      EXPECT_EQ(leer(saldos_al_inicio_del_mes(mes)), anteriores) << mes << " after closing " << cerrado;
      anteriores = directos(mes);
      EXPECT_EQ(leer(saldos_al_fin_del_mes(mes)), anteriores) << mes << " after closing " << cerrado;
    }
  }
};

}  // namespace

TEST_F(Cierres, los_saldos_son_los_del_diario_en_cualquier_orden) {
  comprobar_todos("nothing");
  // The order leaves open months before closed ones. After the first step, May has stored balances
  // while January to April are open; they are all closed once March is, in the sixth step. All
  // fifteen months are closed in the end.
  for (const char* mes :
       {"2024-05", "2024-01", "2024-02", "2024-13", "2024-04", "2024-03", "2025-01", "2024-06", "2024-12",
        "2024-11", "2024-10", "2024-07", "2024-08", "2024-09", "2025-02"}) {
    cerrar(mes);
    comprobar_todos(mes);
  }
}

// Reports read a snapshot of the books, in which a quicker query may add up the balances. This depends on the
// number of documents in each month, which is set here.
TEST_F(Cierres, los_reportes_ven_los_mismos_saldos) {
  bd.execute("UPDATE periodos_mensuales SET sq_doctos_en_periodo = 10");
  for (const char* mes : {"2024-02", "2024-01", "2024-12"}) {
    cerrar(mes);
    // The closing has to be committed before the snapshot begins, or the snapshot might not
    // contain it.
    bd.commit();
    // Lives until the end of the loop's body, so the comparison runs inside it and the next
    // closing is written after it has ended.
    const Connection::Snapshot un_momento(bd);
    comprobar_todos(mes);
  }
}

TEST_F(Cierres, solo_cuentan_los_saldos_guardados_sin_meses_abiertos_antes) {
  cerrar("2024-01");
  // February stays open between the two closed months.
  cerrar("2024-03");
  const Cuentas abril = directos("2024-04");
  // The wrong balances of March must not reach April, because a month before March is open. A sum
  // that started from them would differ from the journal.
  bd.execute("UPDATE saldos_mensuales SET saldo = 1 WHERE idf_periodo_mensual = '2024-03'");
  EXPECT_EQ(leer(saldos_al_fin_del_mes("2024-04")), abril);

  // January has no open month before it, so its stored balances do count. A null one reads as 0,
  // and April starts from it and gives 0 as well.
  bd.execute(
      "UPDATE saldos_mensuales SET saldo = NULL "
      "WHERE idf_periodo_mensual = '2024-01' AND idf_cuenta_contable = '102001'");
  EXPECT_EQ(leer(saldos_al_fin_del_mes("2024-01"))["102001"], "0");
  EXPECT_EQ(leer(saldos_al_fin_del_mes("2024-04"))["102001"], "0");
}

TEST_F(Cierres, los_saldos_llevan_lo_que_se_sabe_de_la_cuenta) {
  // The second and third arguments are the first and last account wanted, so equal ones ask for a
  // single account.
  const Saldos ventas = saldos_al_fin_del_mes("2024-02", "401001", "401001");
  ASSERT_TRUE(ventas && ventas->size() == 1);
  const SaldoDeCuenta& s = ventas->front();
  EXPECT_EQ(s.id_cuenta_contable, "401001");
  EXPECT_EQ(s.clasificacion, 4);
  EXPECT_EQ(s.signo, -1);
  EXPECT_EQ(s.nivel_de_la_cuenta, 3);

  // Without a type, an account falls into class 1.
  bd.execute("UPDATE cuentas_contables SET idf_tipo_de_cuenta = NULL");
  const Saldos sin_tipos = saldos_al_fin_del_mes("2024-02");
  ASSERT_TRUE(sin_tipos);
  for (const SaldoDeCuenta& sin_tipo : *sin_tipos) EXPECT_EQ(sin_tipo.clasificacion, 1);

  // Both limits belong to the range: 101002, 101003 and 101004.
  EXPECT_EQ(leer(saldos_al_fin_del_mes("2024-12", "101002", "101004")).size(), 3u);
  // The other company has its 77 but not the 5 that an entry of the first company booked on the
  // same account.
  EXPECT_EQ(leer(saldos_al_fin_del_mes("otro-01")), (Cuentas{{"101001", "77"}}));
  // An empty month gives an empty list and not a failure, which leer would show as an entry.
  EXPECT_TRUE(leer(saldos_al_fin_del_mes("")).empty());

  // This has to be last. Without a connection the result holds no value, and the user gets a
  // message.
  conexionbd.of_desconectar();
  EXPECT_FALSE(saldos_al_fin_del_mes("2024-02"));
  EXPECT_EQ(oficina.mensaje().titulo, "Error de base de datos");
}

TEST_F(Cierres, el_movimiento_de_un_mes_y_de_su_ano_no_depende_de_los_cierres) {
  cerrar("2024-12");
  // An account that isn't in the list reads as an empty text, which differs from a balance of 0.
  const auto ventas = [](const Saldos& saldos) { return leer(saldos)["401001"]; };
  const Number diciembre = f_utilidad_periodo("0000000001", "2024-12", "2024-12");
  EXPECT_EQ(ventas(movimiento_del_mes("2024-13")), "350000");
  // The 350000 comes from the closing entry alone, so without closing entries the account isn't
  // listed at all.
  EXPECT_EQ(ventas(movimiento_del_mes("2024-13", AsientosDeCierre::NoCuentan)), "");
  // The books begin in 2024, so the movement of the year before its closing month is the whole
  // balance at the end of December.
  EXPECT_EQ(ventas(movimiento_del_ano_antes_del_mes("2024-13")), ventas(saldos_al_fin_del_mes("2024-12")));
  // The first month of a year has nothing before it in that year, although 2024 has balances.
  EXPECT_TRUE(leer(movimiento_del_ano_antes_del_mes("2025-01")).empty());
  EXPECT_TRUE(leer(movimiento_del_mes("no")).empty());

  // Accounts of classes above 3 are replaced by their total in the profit account. The sum stays
  // 0, as debits are positive and credits negative, and the profit of December appears as a credit
  // in 301003, the last row.
  const Saldos balance = con_la_utilidad_en_su_cuenta(movimiento_del_mes("2024-12"));
  ASSERT_TRUE(balance);
  Number total = 0;
  for (const SaldoDeCuenta& s : *balance) {
    EXPECT_LE(s.clasificacion, 3);
    total += s.saldo;
  }
  EXPECT_EQ(total, 0);
  EXPECT_EQ(balance->back().cuenta, "301003");
  EXPECT_EQ(balance->back().saldo, -diciembre);
}

TEST_F(Libros, una_cuenta_suma_sus_asientos_hasta_un_mes) {
  // Between the two keys lies just the closing month, whose entry books 350000 on this account.
  EXPECT_EQ(f_saldo_cta_contable_periodo_mensual("401001", 202413) -
                f_saldo_cta_contable_periodo_mensual("401001", 202412),
            350000);
  // Before the first entry the balance is 0, not null.
  EXPECT_TRUE(f_saldo_cta_contable_periodo_mensual("101001", 202312).same_as(0));
}

TEST_F(Libros, el_banco_suma_lo_que_pagan_los_documentos_que_lo_mueven) {
  insert(bd, "cuentasbancarias",
         {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}, {"cuentabancaria", "001"}});
  for (const auto& [tipo, signo] : {std::pair("DEP", 1), std::pair("CHQ", -1)})
    insert(bd, "documentos",
           {{"id_documento", tipo},
            {"idf_empresa", "0000000001"},
            {"idf_cuentabancaria", "B"},
            {"signo_contable", signo},
            {"idf_cuenta_contable_isr_credito", "201003"},
            {"signo_isr_credito", signo == 1 ? 0 : -1}});
  // The deposit adds its full 100, because its type gives the withheld tax a sign of 0. The cheque
  // takes out 32 - 2 = 30, because its type credits the tax to another account. This leaves 70.
  write_entry(bd, "DEP", "1", QDate(2024, 3, 10), {}, {{"valor", 100}, {"retencion_isr", 5}});
  write_entry(bd, "CHQ", "1", QDate(2024, 4, 20), {}, {{"valor", 32}, {"retencion_isr", 2}});

  EXPECT_EQ(f_cuentabancaria("B"), "001");
  EXPECT_EQ(f_saldo_cuentabancaria_periodomensual("B", 202403), 100);
  EXPECT_EQ(f_saldo_cuentabancaria_periodomensual("B", Text("2024-04")), 70);
  // By month, a balance before the first movement is null, as for an unknown month. By date, it is
  // 0.
  EXPECT_TRUE(f_saldo_cuentabancaria_periodomensual("B", 202402).is_null());
  EXPECT_TRUE(f_saldo_cuentabancaria_periodomensual("B", Text("no")).is_null());
  EXPECT_EQ(f_saldo_cuentabancaria_fecha("B", QDate(2024, 4, 20)), 70);
  // The given day is included: the cheque of the 20th doesn't count on the 19th.
  EXPECT_EQ(f_saldo_cuentabancaria_fecha("B", QDate(2024, 4, 19)), 100);
  EXPECT_TRUE(f_saldo_cuentabancaria_fecha("B", QDate(2024, 3, 9)).same_as(0));
}

// Withheld tax lowers what is owed if the entries book it on one account, but not if they book it nowhere, or
// as both a debit and a credit.
TEST_F(Libros, clientes_y_proveedores_deben_lo_que_no_se_retuvo) {
  // Here cuenta and signo hold column names, so each row chooses whether its type describes the
  // tax as a debit or as a credit. A sign of 0 or a null account books no tax, and the full value
  // is owed.
  const struct {
    const char *tipo, *cuenta, *signo;
    Value isr;
    int en_el_lado, cxc, cxp, valor, retencion;
  } documentos[] = {
      {"FV", "idf_cuenta_contable_isr", "signo_isr", "101003", 1, 1, 0, 1000, 50},
      {"NCV", "idf_cuenta_contable_isr_credito", "signo_isr_credito", "101003", -1, -1, 0, 200, 10},
      {"NDV", "idf_cuenta_contable_isr", "signo_isr", "101003", 0, 1, 0, 7, 3},
      {"FP", "idf_cuenta_contable_isr_credito", "signo_isr_credito", "201003", -1, 0, 1, 500, 25},
      {"FPE", "idf_cuenta_contable_isr_credito", "signo_isr_credito", null, -1, 0, 1, 60, 4}};
  for (const auto& d : documentos) {
    insert(bd, "documentos",
           {{"id_documento", d.tipo},
            {"idf_empresa", "0000000001"},
            {"signo_cxc", d.cxc},
            {"signo_cxp", d.cxp},
            {d.cuenta, d.isr},
            {d.signo, d.en_el_lado}});
    write_entry(bd, d.tipo, "1", QDate(2024, 3, 10), {},
                {{"idf_nit", "CF-1"}, {"valor", d.valor}, {"retencion_isr", d.retencion}});
  }
  // Both types book the withheld tax as a debit and as a credit. With FVI, neither is on the account of the
  // total, so the customer owes the full 30. With FVP, the credit is, so he owes only 28.
  for (const auto& [tipo, del_total] : {std::pair("FVI", "101003"), {"FVP", "201003"}}) {
    insert(bd, "documentos",
           {{"id_documento", tipo},
            {"idf_empresa", "0000000001"},
            {"signo_contable", 1},
            {"signo_cxc", 1},
            {"idf_cuenta_contable_docto", del_total},
            {"idf_cuenta_contable_isr", "201003"},
            {"signo_isr", -1},
            {"idf_cuenta_contable_isr_credito", "601002"},
            {"signo_isr_credito", 1}});
    write_entry(bd, tipo, "1", QDate(2024, 3, 10), {},
                {{"idf_nit", "CF-1"}, {"valor", 30}, {"retencion_isr", 2}});
  }
  const Text empresa = "0000000001";
  // The terms are FV 1000 - 50, NCV -(200 - 10), NDV 7 in full, FVI 30 and FVP 28, together 825.
  // Suppliers are owed 500 - 25 for FP and 60 in full for FPE.
  EXPECT_EQ(f_saldo_anterior_cxc(empresa, "CF-1", QDate(2024, 3, 11)), 950 - 190 + 7 + 30 + 28);
  EXPECT_EQ(f_saldo_anterior_cxp(empresa, "CF-1", QDate(2024, 3, 11)), 475 + 60);
  // The balance is the one before the given day, so documents of that same day don't count.
  EXPECT_TRUE(f_saldo_anterior_cxc(empresa, "CF-1", QDate(2024, 3, 10)).same_as(0));
  EXPECT_TRUE(f_saldo_anterior_cxc("otra", "CF-1", QDate(2024, 3, 11)).same_as(0));
}

// A payment books its total on the bank's account. What a customer owes, or a supplier is owed, falls by the
// amount paid plus the tax withheld from it.
TEST_F(Libros, un_pago_salda_tambien_lo_que_se_retiene_con_el) {
  // In the first three cases the 1000 already contains the 50 withheld. In the last two the tax is
  // credited to the customer's account 101003 in addition to the 1000, so the debt falls by 1050.
  const struct {
    const char *tipo, *total, *complemento;
    int lado, cxc, cxp;
    const char *isr, *isr_al_haber;
    int salda;
  } casos[] = {{"PAGO", "101002", "201001", -1, 0, -1, nullptr, "201003", 1000},
               {"RECIBO", "101002", "101003", 1, -1, 0, "101004", nullptr, 1000},
               {"SIN COMPLEMENTO", "101002", nullptr, 1, -1, 0, "101004", nullptr, 1000},
               // The withheld tax has a line of its own on the customer's account, beside the payment.
               {"NETO", "101002", "101003", 1, -1, 0, "101004", "101003", 1050},
               {"EN SU CUENTA", "101003", "101002", -1, -1, 0, "101004", "101003", 1050}};
  // Turns a missing account into a null column.
  const auto cuenta = [](const char* codigo) { return codigo ? Value(codigo) : null; };
  Number saldo;
  for (const auto& c : casos) {
    insert(bd, "documentos",
           {{"id_documento", c.tipo},
            {"idf_empresa", "0000000001"},
            {"signo_contable", c.lado},
            {"signo_cxc", c.cxc},
            {"signo_cxp", c.cxp},
            {"idf_cuenta_contable_docto", c.total},
            {"idf_cuenta_contable_complemento", cuenta(c.complemento)},
            {"idf_cuenta_contable_isr", cuenta(c.isr)},
            {"signo_isr", 1},
            {"idf_cuenta_contable_isr_credito", cuenta(c.isr_al_haber)},
            {"signo_isr_credito", -1}});
    write_entry(bd, c.tipo, "1", QDate(2024, 3, 10), {},
                {{"idf_nit", "CF-1"}, {"valor", 1000}, {"retencion_isr", 50}});
    // The documents of earlier cases remain, so the expected balance runs on: -1000, -2000, -3000,
    // -4050 and -5100. Each type moves either customers or suppliers, so the sum of both balances
    // shows its effect.
    saldo -= c.salda;
    EXPECT_EQ(f_saldo_anterior_cxc("0000000001", "CF-1", QDate(2024, 3, 11)) +
                  f_saldo_anterior_cxp("0000000001", "CF-1", QDate(2024, 3, 11)),
              saldo)
        << c.tipo;
  }
}

TEST_F(Libros, la_utilidad_sale_de_las_cuentas_de_resultados) {
  const Text empresa = "0000000001";
  EXPECT_EQ(f_utilidad_periodo(empresa, "2025-01", "2025-02"), -250);
  // The closing month lies between these two and moves 350000 out of sales, but closing entries
  // don't change the profit. The range differs from December by the loss of 250 in January.
  EXPECT_EQ(f_utilidad_periodo(empresa, "2024-12", "2025-01") + 250,
            f_utilidad_periodo(empresa, "2024-12", "2024-12"));
  EXPECT_GT(f_utilidad_periodo(empresa, "2024-12", "2024-12"), 0);
  // A range that ends before it starts gives 0, and so does an unknown month.
  EXPECT_EQ(f_utilidad_periodo(empresa, "2025-01", "2024-12"), 0);
  EXPECT_EQ(f_utilidad_periodo(empresa, "no", "2024-12"), 0);
}

TEST_F(Libros, el_efectivo_inicial_es_el_del_mes_anterior_mas_lo_que_suman_las_aperturas) {
  // The code E marks the two accounts that count as cash in this test.
  bd.execute(
      "UPDATE cuentas_contables SET es_cuenta_de_isr = 'E' WHERE id_cuenta_contable IN ('101001', '101002')");
  const auto efectivo = [](const char* inicio, const char* final) {
    return f_saldo_inicial_efectivo("0000000001", inicio, final);
  };
  const Number en_febrero = 200000 - 8250 - 3500;
  // January has no month before it, so its opening cash comes from the opening entry within the
  // range.
  EXPECT_EQ(efectivo("2024-01", "2024-01"), 200000);
  EXPECT_EQ(efectivo("2024-02", "2024-04"), en_febrero);
  write_entry(bd, "APE", "2", QDate(2024, 3, 1), {{"101001", 50}, {"301001", -50}});
  // The new opening entry is in March, so it counts when the range reaches March and not when it
  // ends in February.
  EXPECT_EQ(efectivo("2024-02", "2024-02"), en_febrero);
  EXPECT_EQ(efectivo("2024-02", "2024-04"), en_febrero + 50);

  // Each month closes all accounts. The last closing doesn't count, because the balance sheet leaves it out.
  for (const char* mes : {"2024-02", "2024-03", "2024-04"})
    write_entry(bd, "CIE", mes, QDate(2024, 1, 1), {{"101001", -50}, {"301001", 50}},
                {{"idf_periodo_mensual", mes}});
  // Of the three closings, February's and March's take 50 each and April's is left out, which
  // gives 188250 + 50 - 100 = 188200.
  EXPECT_EQ(efectivo("2024-02", "2024-04"), en_febrero + 50 - 2 * 50);

  // A closing entry that is reversed in a later month opens the accounts again, like the opening entry that
  // is deleted here.
  bd.execute("DELETE FROM documentos_contables WHERE id_documento_contable = 'APE-2'");
  // This entry puts back the 50 of February's closing and so takes the place of the deleted
  // opening entry, which keeps the result at 188200.
  write_entry(bd, "CIE", "R", QDate(2024, 3, 1), {{"101001", 50}, {"301001", -50}},
              {{"estado_del_documento", "3"}, {"idf_documento_anulacion", "CIE-2024-02"}});
  EXPECT_EQ(efectivo("2024-02", "2024-04"), en_febrero + 50 - 2 * 50);
}
