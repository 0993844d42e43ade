// Bank accounts, read from the main connection.
#include "common/cuentas_bancarias.h"

#include "app/conexiones.h"
#include "common/periodos.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

// Looks up a bank account's code, name and ledger account by its key, and adds up its balance from
// the documents. The balance functions share one query and differ in what they compare with the
// limit: the number of the month or the document's date. A month given by its id is first turned
// into its number.
Text f_cuentabancaria(const Text& as_id_cuentabancaria) {
  return conexionbd.of_bd()
      .select("SELECT cuentabancaria FROM cuentasbancarias WHERE id_cuentabancaria = :cuenta",
              as_id_cuentabancaria)
      .value_or("");
}

Text f_nombre_cuentabancaria(const Text& as_id_cuentabancaria) {
  return conexionbd.of_bd()
      .select("SELECT nombre FROM cuentasbancarias WHERE id_cuentabancaria = :cuenta", as_id_cuentabancaria)
      .value_or("");
}

Text f_cuenta_contable_de_cta_bancaria(const Text& as_id_cuentabancaria) {
  return conexionbd.of_bd()
      .select("SELECT idf_cuenta_contable FROM cuentasbancarias WHERE id_cuentabancaria = :cuenta",
              as_id_cuentabancaria)
      .value_or("");
}

// Adds up the stored amounts of all documents, including annulled ones and reversals.
static Number saldo_hasta(const QString& limite, const Text& as_id_cuentabancaria, const Value& hasta) {
  // Each amount is multiplied by its sign: 500 with sign 1 and 200 with sign -1 give 300. The join
  // on the company leaves out documents whose period belongs to a different company than the bank
  // account.
  const QString consulta = QString(R"(
      SELECT SUM(dc.importe * dc.signo_contable)
        FROM cuentasbancarias b
        JOIN (%1) dc              ON dc.idf_cuentabancaria = b.id_cuentabancaria
        JOIN periodos_mensuales m ON m.id_periodo_mensual = dc.idf_periodo_mensual
        JOIN periodos_anuales a   ON a.id_periodo_anual = m.idf_periodo_anual AND a.idf_empresa = b.idf_empresa
       WHERE b.id_cuentabancaria = :cuenta AND %2 <= :hasta)")
                               .arg(Definition::named("d_importes")->select, limite);
  // SUM over no documents still returns one row, which holds null, so value_or(0) doesn't apply
  // and the null reaches the caller.
  return conexionbd.of_bd().select(consulta, as_id_cuentabancaria, hasta).value_or(0);
}

Number f_saldo_cuentabancaria_periodomensual(const Text& as_id_cuentabancaria,
                                             const Number& al_numero_periodo_mensual) {
  return saldo_hasta(Definition::piece("clave_del_mes a m"), as_id_cuentabancaria, al_numero_periodo_mensual);
}

Number f_saldo_cuentabancaria_periodomensual(const Text& as_id_cuentabancaria,
                                             const Text& as_id_periodomensual) {
  return f_saldo_cuentabancaria_periodomensual(as_id_cuentabancaria,
                                               f_clave_numerica_periodo_mensual(as_id_periodomensual));
}

Number f_saldo_cuentabancaria_fecha(const Text& as_id_cuentabancaria, const Date& adate_fecha) {
  // Turns the null of an account without documents into 0. The limit is the document's own date,
  // whatever month it was entered in.
  return coalesce(saldo_hasta("dc.fecha", as_id_cuentabancaria, adate_fecha), 0);
}
