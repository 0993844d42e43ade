// Accounts and account types, read from the main connection.
#include "common/cuentas.h"

#include <set>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/mascaras.h"
#include "common/messagebox.h"
#include "runtime/values/functions.h"

namespace {

// "1-01-001 Caja"
Text cuenta_en_palabras(const Text& id) {
  // These stay "" if the account isn't found. COALESCE keeps a null name or mask out of the
  // message.
  Text cuenta = "", nombre = "", mascara = "";
  conexionbd.of_bd()
      .select(
          "SELECT cuenta, COALESCE(c.nombre, ''), COALESCE(mascara_de_cuenta, '') FROM cuentas_contables c "
          "JOIN empresas ON id_empresa = idf_empresa WHERE id_cuenta_contable = :id",
          id)
      .into(cuenta, nombre, mascara);
  return f_cuenta_con_guiones(cuenta, mascara) + " " + nombre;
}

}  // namespace

// Goes through the tables in order and stops at the first one that refers to the account. So the
// user sees at most one message: an account with both journal lines and balances is reported for
// its journal lines only.
bool f_cuenta_tiene_dependencias(const Text& as_id_cuenta, const Text& as_modo_verboso) {
  struct {
    const char *tabla, *mensaje;
  } const referencias[] = {
      {"detalles_de_diario", "Hay asientos de diario que hacen referencia a la cuenta."},
      {"saldos_mensuales", "Hay saldos que hacen referencia a la cuenta."},
  };
  Connection& bd = conexionbd.of_bd();
  for (const auto& [tabla, mensaje] : referencias) {
    // A table name can't be a query parameter, so it is put into the text; it comes only from the
    // list above. FIRST 1 ends the search at the first row, since one reference is enough.
    const QString consulta =
        QString("SELECT FIRST 1 1 FROM %1 WHERE idf_cuenta_contable = :cuenta").arg(tabla);
    // Must start at 0 for each table, because a query without rows leaves it as it is, and 0 is
    // what tells "no reference" below.
    Number referencia = 0;
    bd.select(consulta, as_id_cuenta).into(referencia);
    // If the check fails, the account counts as used, so that it isn't deleted.
    const Fault error = bd.fault();
    if (!error && referencia == 0) continue;
    if (as_modo_verboso == "S") {
      if (error)
        messagebox("Error", error.text());
      else
        messagebox("Posible error",
                   "\"" + cuenta_en_palabras(as_id_cuenta) + "\" no se puede borrar.\r\n\r\n" + mensaje,
                   icon::StopSign);
    }
    return true;
  }
  return false;
}

// Reads all accounts to be completed before it writes any, then updates them in one batch. A level
// of 0 counts as missing, like null. The condition on the mask also drops null masks, since a
// comparison with null is never true in SQL.
Fault completar_niveles() {
  Connection& bd = conexionbd.of_bd();
  std::vector<Value> niveles;
  Text id, cuenta, mascara;
  for (auto c = bd.cursor("SELECT id_cuenta_contable, cuenta, mascara_de_cuenta FROM cuentas_contables "
                          "JOIN empresas ON id_empresa = idf_empresa "
                          "WHERE COALESCE(nivel_de_la_cuenta, 0) = 0 AND mascara_de_cuenta <> ''");
       c.fetch(id, cuenta, mascara);) {
    // The first character is the use and the rest is the level: "T2" is split into "T" and "2".
    const Text uso_y_nivel = f_clasificar_uso_de_cuenta(cuenta, mascara);
    // The list is flat, three values for each account, in the order of the parameters :uso, :nivel
    // and :id in the update below. Changing one order without the other would store values in the
    // wrong columns.
    niveles.insert(niveles.end(), {left(uso_y_nivel, 1), mid(uso_y_nivel, 2), id});
  }
  // After a failed read the list may be incomplete, so nothing is updated. If there is nothing to
  // complete, this returns the empty fault, which means success.
  if (Fault fallo = bd.fault(); fallo || niveles.empty()) return fallo;
  const int puestos = bd.execute_all(
      "UPDATE cuentas_contables SET uso_de_la_cuenta = :uso, nivel_de_la_cuenta = :nivel "
      "WHERE id_cuenta_contable = :id",
      niveles);
  return puestos < 0 ? bd.fault() : Fault();
}

// Lets a sorted map choose. The key is "0" for an account of use "O" and "1" for anything else,
// followed by the code: an account 3020 gets "03020" and a title 3010 gets "13010", so the account
// wins in spite of its higher code. If two keys are equal, emplace keeps the one that came first
// in the chart.
CuentaDelCatalogo cuenta_de_utilidad(const std::vector<CuentaDelCatalogo>& catalogo) {
  std::map<Text, CuentaDelCatalogo> en_orden;
  for (const CuentaDelCatalogo& una : catalogo)
    if (una.tipo == gs_clasificacion_cuenta_utilidad)
      en_orden.emplace((una.uso == "O" ? "0" : "1") + coalesce(una.cuenta, ""), una);
  return en_orden.empty() ? CuentaDelCatalogo() : en_orden.begin()->second;
}

// Leaves the choice to cuenta_de_utilidad(), so that a stored chart and one in memory follow the
// same rule. Only the three fields which that rule needs are read; `id` and `nombre` stay unset.
Text f_cuenta_utilidad(const Text& as_empresa) {
  std::vector<CuentaDelCatalogo> catalogo;
  CuentaDelCatalogo una;
  for (auto c = conexionbd.of_bd().cursor(
           "SELECT idf_tipo_de_cuenta, uso_de_la_cuenta, cuenta FROM cuentas_contables "
           "WHERE idf_empresa = :empresa AND idf_tipo_de_cuenta = :tipo",
           as_empresa, gs_clasificacion_cuenta_utilidad);
       c.fetch(una.tipo, una.uso, una.cuenta);)
    catalogo.push_back(una);
  const Text cuenta = cuenta_de_utilidad(catalogo).cuenta;
  return cuenta == "" ? null : cuenta;
}

Text f_nombre_por_cuenta(const Text& as_empresa, const Text& as_cuenta) {
  // A null company or code gives null, unlike an account that isn't found, which gives "".
  if (as_empresa.is_null() || as_cuenta.is_null()) return null;
  // Appending '' turns the sort key into an expression, so the database can't walk an index on the
  // key to get the order, and is left to search by company and code. The lowest key stands for the
  // account made first.
  return conexionbd.of_bd()
      .select(
          "SELECT FIRST 1 nombre FROM cuentas_contables "
          "WHERE idf_empresa = :empresa AND cuenta = :cuenta ORDER BY id_cuenta_contable || ''",
          as_empresa, as_cuenta)
      .value_or("");
}

Text f_id_por_cuenta(const Text& as_id_empresa, const Text& as_cuenta, Text* nombre) {
  Text id = "", suyo = "";
  conexionbd.of_bd()
      .select(
          "SELECT FIRST 1 id_cuenta_contable, nombre FROM cuentas_contables "
          "WHERE idf_empresa = :empresa AND cuenta = :cuenta ORDER BY id_cuenta_contable || ''",
          as_id_empresa, as_cuenta)
      .into(id, suyo);
  // Set even if no account was found: the caller's variable then becomes "" and doesn't keep an
  // older name.
  if (nombre) *nombre = suyo;
  return id;
}

Text f_cuenta(const Text& as_id_cuenta_contable) {
  return conexionbd.of_bd()
      .select("SELECT cuenta FROM cuentas_contables WHERE id_cuenta_contable = :id", as_id_cuenta_contable)
      .value_or("");
}

Text f_nombre_cuenta_contable(const Text& as_id_cuenta_contable) {
  return conexionbd.of_bd()
      .select("SELECT nombre FROM cuentas_contables WHERE id_cuenta_contable = :id", as_id_cuenta_contable)
      .value_or("");
}

// Classes 4, 5 and 6 count. An account that doesn't exist or has no known type yields no row,
// hence 0 and false.
bool es_de_resultados(const Text& id_cuenta_contable) {
  return conexionbd.of_bd()
             .select(
                 "SELECT t.clasificacion FROM cuentas_contables c "
                 "JOIN tipos_de_cuenta t ON t.id_tipo_de_cuenta = c.idf_tipo_de_cuenta "
                 "WHERE c.id_cuenta_contable = :id",
                 id_cuenta_contable)
             .value_or(0) > 3;
}

Text f_primera_cuenta(const Text& as_id_empresa) {
  return conexionbd.of_bd()
      .select("SELECT FIRST 1 cuenta FROM cuentas_contables WHERE idf_empresa = :empresa ORDER BY cuenta",
              as_id_empresa)
      .value_or("");
}

Text f_ultima_cuenta(const Text& as_id_empresa) {
  return conexionbd.of_bd()
      .select(
          "SELECT FIRST 1 cuenta FROM cuentas_contables WHERE idf_empresa = :empresa ORDER BY cuenta DESC",
          as_id_empresa)
      .value_or("");
}

Number f_clasificacion_de_un_tipo_de_cuenta(const Text& as_id_tipo_de_cuenta) {
  return conexionbd.of_bd()
      .select("SELECT clasificacion FROM tipos_de_cuenta WHERE id_tipo_de_cuenta = :tipo",
              as_id_tipo_de_cuenta)
      .value_or(0);
}

std::map<Text, Number> clases_de_los_titulos(const Text& as_empresa) {
  std::map<Text, Number> clases;
  std::map<Text, std::set<Number>> debajo;
  Text cuenta, uso, mascara;
  Number clase;
  // The sort puts titles last, so that `debajo` is complete when the first title arrives; in
  // another order titles would be judged by only some of their accounts. A missing type counts as
  // class 1, and classes above 6 count as 6.
  for (auto c = conexionbd.of_bd().cursor(R"(
           SELECT c.cuenta, c.uso_de_la_cuenta, e.mascara_de_cuenta,
                  MINVALUE(COALESCE(t.clasificacion, 1), 6)
             FROM cuentas_contables c
             JOIN empresas e             ON e.id_empresa = c.idf_empresa
             LEFT JOIN tipos_de_cuenta t ON t.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
            WHERE c.idf_empresa = :empresa AND c.cuenta IS NOT NULL
            ORDER BY IIF(c.uso_de_la_cuenta = 'T', 1, 0))",
                                          as_empresa);
       c.fetch(cuenta, uso, mascara, clase);) {
    if (uso == "T") {
      const std::set<Number>& suyas = debajo[cuenta];
      // A title of class 1 above accounts of classes 4 and 5 gets 4, the lowest in the sorted set.
      // If one of those accounts had class 1, or there were none, it would keep 1.
      clases[cuenta] = suyas.empty() || suyas.contains(clase) ? clase : *suyas.begin();
      continue;
    }
    const int niveles = f_calcular_niveles(mascara);
    // Enters the account's class under the codes that consolidate it. With a mask of three levels
    // the loop runs for levels 3 and 2; with a single level it doesn't run.
    for (int nivel = niveles; nivel > 1; --nivel)
      debajo[f_cuenta_consolidadora(mascara, niveles, nivel, cuenta)].insert(clase);
  }
  return clases;
}
