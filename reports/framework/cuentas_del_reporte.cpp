// Fills the rows of accounts with amounts, and adds them up through the levels of the chart.
#include "reports/framework/cuentas_del_reporte.h"

#include <algorithm>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/cuentas.h"
#include "common/mascaras.h"
#include "reports/framework/encabezados.h"
#include "runtime/values/functions.h"

// Puts account balances into the rows of a DataStore and carries them up the chart of accounts.
// sumar() and sumar_a_todas() find or add a row for each balance. consolidar_a_nivel() then adds
// deep rows to their titles and notes each addition in sumadas_ as a pair of row numbers.
// reducir_a_nivel() uses these pairs and the columns in montos_ to tell what a title holds of its
// own, so no row may be moved or removed between the two calls. A separate function explains why a
// range of accounts has no entries.
Text por_que_no_hay_movimientos(const Text& cuenta_inicial, const Text& cuenta_final) {
  // The number of accounts in the range, and how many of them have entries or could have some.
  Number cuentas, con_movimientos;
  // COUNT skips nulls, so the second number leaves out only titles without entries. A failed query
  // also returns "", so no explanation is given without data to support it.
  if (!conexionbd.of_bd()
           .select("SELECT COUNT(*), COUNT(IIF(uso_de_la_cuenta <> 'T' OR EXISTS (SELECT 1 "
                   "FROM detalles_de_diario WHERE idf_cuenta_contable = id_cuenta_contable), 1, NULL)) "
                   "FROM cuentas_contables "
                   "WHERE idf_empresa = :empresa AND cuenta BETWEEN :inicial AND :final",
                   gs_id_empresa, cuenta_inicial, cuenta_final)
           .into(cuentas, con_movimientos) ||
      con_movimientos > 0)
    return "";
  if (cuentas > 0)
    return "Las cuentas título no tienen movimientos propios: están en las cuentas de operación que suman en "
           "ellas.";
  const Text inicial = f_cuenta_con_guiones(cuenta_inicial, gs_mascara_empresa),
             final = f_cuenta_con_guiones(cuenta_final, gs_mascara_empresa);
  return "No encuentro " +
         (inicial == final ? "la cuenta " + inicial : "cuentas entre la " + inicial + " y la " + final) + ".";
}

// ---- amounts into the rows

bool CuentasDelReporte::sumar(const char* columna, const Saldos& saldos) {
  if (!saldos) return false;
  // Amounts are added to what the column already holds, with null as 0: balances of 100 and 50 for
  // one row give 150. Calling this twice with the same balances therefore doubles them.
  for (const SaldoDeCuenta& s : *saldos)
    if (const int fila = fila_de(s); fila > 0)
      filas_.set(fila, columna, coalesce(filas_.get(fila, columna), 0) + s.saldo);
  return true;
}

// Finds an account's row by its key, because codes may repeat. A balance without a key, such as the period's
// profit, is found by code and class: an asset may have the same code, but belongs to another total.
int CuentasDelReporte::fila_de(const SaldoDeCuenta& saldo) const {
  if (filas_.definition().column_index("id_cuenta_contable") >= 0)
    if (const int suya = filas_.find("id_cuenta_contable", saldo.id_cuenta_contable); suya > 0) return suya;
  const bool es_utilidad = saldo.nombre == utilidad_sin_cuenta;
  const int primera = fila_con(saldo.cuenta, es_utilidad);
  if (filas_.definition().column_index("clasificacion") < 0) return primera;
  int fila = primera;
  while (fila > 0 && !(filas_.get(fila, "clasificacion") == saldo.clasificacion))
    fila = fila_con(saldo.cuenta, es_utilidad, fila + 1);
  // If no row with this code has the right class, the amount goes to the first one instead of
  // being dropped.
  return fila > 0 ? fila : primera;
}

int CuentasDelReporte::fila_con(const Text& cuenta, bool es_utilidad_sin_cuenta, int desde) const {
  const Name nombre = campo_del_nombre();
  int fila = filas_.find("cuenta", cuenta, desde);
  // Comparing the two booleans lets one loop serve both searches: it passes over rows of the other
  // kind.
  while (fila > 0 && (filas_.get(fila, nombre) == utilidad_sin_cuenta) != es_utilidad_sin_cuenta)
    fila = filas_.find("cuenta", cuenta, fila + 1);
  return fila;
}

Name CuentasDelReporte::campo_del_nombre() const {
  const bool es_corto = filas_.definition().column_index("nombre_de_cuenta") >= 0;
  return es_corto ? "nombre_de_cuenta" : "nombre_de_la_cuenta";
}

bool CuentasDelReporte::sumar_a_todas(const char* columna, const Saldos& saldos, const Campos& campos) {
  if (!saldos) return false;
  // This must come before the first agregar(), because it sets initial values, which only rows
  // inserted later receive.
  f_poner_encabezados(filas_);
  for (const SaldoDeCuenta& s : *saldos) {
    // The search is by code alone, so a second balance with the same code finds the row just added
    // and gets none of its own.
    if (fila_con(s.cuenta, s.nombre == utilidad_sin_cuenta) > 0) continue;
    const int fila = agregar(s.cuenta, s.nombre);
    for (const auto& [campo, valor] : Campos{{"uso_de_la_cuenta", s.uso_de_la_cuenta},
                                             {"nivel_de_la_cuenta", s.nivel_de_la_cuenta},
                                             {"clasificacion", s.clasificacion}})
      if (filas_.definition().column_index(campo) >= 0) filas_.set(fila, campo, valor);
    // Written last, so these values replace any set above for the same column.
    for (const auto& [campo, valor] : campos) filas_.set(fila, campo, valor);
  }
  return sumar(columna, saldos);
}

int CuentasDelReporte::agregar(const Text& cuenta, const Text& nombre) {
  const int fila = filas_.insert();
  filas_.set(fila, "cuenta", cuenta);
  filas_.set(fila, campo_del_nombre(), nombre);
  return fila;
}

// ---- up the levels

void CuentasDelReporte::clasificar_titulos(int desde, int hasta) {
  const std::map<Text, Number> clases = clases_de_los_titulos(gs_id_empresa);
  // Runs backwards because removing a row shifts the numbers of those after it.
  for (int fila = filas_.row_count(); fila > 0; --fila) {
    if (filas_.get(fila, "uso_de_la_cuenta") != "T") continue;
    if (const auto clase = clases.find(filas_.get(fila, "cuenta")); clase != clases.end())
      filas_.set(fila, "clasificacion", clase->second);
    const int clase = filas_.get(fila, "clasificacion");
    if (clase < desde || clase > hasta) filas_.remove(fila);
  }
}

// Works from the deepest level up, so a title is complete before it is itself added to the next
// one. With four levels and `nivel` 2, an amount at level 4 goes to level 3, and from there to
// level 2.
void CuentasDelReporte::consolidar_a_nivel(int nivel, const Montos& montos) {
  montos_ = montos;
  sumadas_.clear();
  f_poner_encabezados(filas_);
  for (int i = gi_niveles_nomenclatura; i > nivel; --i) {
    // row_count() is read again each time because titulo() may add rows. These have level i - 1,
    // so their turn comes in the next round.
    for (int fila = 1; fila <= filas_.row_count(); ++fila) {
      if (!(filas_.get(fila, "nivel_de_la_cuenta") == i)) continue;  // also skips rows without a level
      const Text cuenta = filas_.get(fila, "cuenta");
      const Text arriba = f_cuenta_consolidadora(gs_mascara_empresa, gi_niveles_nomenclatura, i, cuenta);
      // An account such as 1-01-000 has the same code as the title above it, so it moves up to the title's
      // level.
      if (arriba == cuenta) {
        filas_.set(fila, "nivel_de_la_cuenta", i - 1);
        continue;
      }
      const int titular = titulo(arriba, i - 1, fila);
      Cantidades suma = cantidades(titular);
      const Cantidades sumandos = cantidades(fila);
      for (std::size_t j = 0; j < suma.size(); ++j) suma[j] += sumandos[j];
      poner(titular, suma);
      sumadas_.emplace_back(fila, titular);
    }
  }
}

// Finds or adds the title for `hija`. The period's profit gets titles of its own under the same
// name, so it never mixes with an account that has the same code. A new title takes its class from
// the row below it.
int CuentasDelReporte::titulo(const Text& cuenta, int nivel, int hija) {
  const bool es_utilidad = filas_.get(hija, campo_del_nombre()) == utilidad_sin_cuenta;
  if (const int fila = fila_con(cuenta, es_utilidad); fila > 0) return fila;
  const Text nombre = es_utilidad ? utilidad_sin_cuenta : f_nombre_por_cuenta(gs_id_empresa, cuenta);
  const int fila = agregar(cuenta, nombre != "" ? nombre : gs_cuenta_titulo_no_creada);
  filas_.set(fila, "nivel_de_la_cuenta", nivel);
  filas_.set(fila, "clasificacion", filas_.get(hija, "clasificacion"));
  return fila;
}

CuentasDelReporte::Cantidades CuentasDelReporte::cantidades(int fila) const {
  const auto monto = [&](const char* columna) { return coalesce(filas_.get(fila, columna), 0); };
  // poner() relies on this order: the net first, the earlier balance last.
  if (montos_.empty()) return {monto("debe") - monto("haber"), monto("saldo_anterior")};
  Cantidades cantidades;
  for (const char* columna : montos_) cantidades.push_back(monto(columna));
  return cantidades;
}

void CuentasDelReporte::poner(int fila, const Cantidades& cantidades) {
  if (montos_.empty()) {
    const Value& neto = cantidades.front();
    // The net goes to one side only. A title with a debit of 100 that receives a credit of 130 has
    // a net of -30, shown as `debe` 0 and `haber` 30.
    filas_.set(fila, "debe", neto > 0 ? neto : Value(0));
    filas_.set(fila, "haber", neto > 0 ? Value(0) : abs(neto));
    filas_.set(fila, "saldo_anterior", cantidades.back());
  }
  for (std::size_t i = 0; i < montos_.size(); ++i) filas_.set(fila, montos_[i], cantidades[i]);
}

CuentasDelReporte::Cantidades CuentasDelReporte::propio(int fila, int nivel) const {
  Cantidades resto = cantidades(fila);
  for (const auto& [hija, titular] : sumadas_) {
    if (titular != fila || nivel_de(hija) > nivel) continue;
    const Cantidades restadas = cantidades(hija);
    for (std::size_t i = 0; i < resto.size(); ++i) resto[i] -= restadas[i];
  }
  return resto;
}

void CuentasDelReporte::reducir_a_nivel(int nivel) {
  // The count is taken before the loop, so the copies appended below aren't visited.
  const int filas = filas_.row_count();
  for (int fila = 1; fila <= filas; ++fila) {
    if (!(filas_.get(fila, "nivel_de_la_cuenta") < nivel)) continue;
    const Cantidades resto = propio(fila, nivel);
    if (std::ranges::all_of(resto, [](const Value& cantidad) { return cantidad == 0; })) continue;
    // The copy goes to the end, which keeps the row numbers in sumadas_ valid for the next titles.
    // For example, a title with 100, of which 70 came from rows at `nivel`, gets an extra row with
    // 30, so that level still totals 100.
    filas_.copy_rows(fila, fila, filas_, filas_.row_count() + 1);
    filas_.set(filas_.row_count(), "nivel_de_la_cuenta", nivel);
    poner(filas_.row_count(), resto);
  }
  for (int fila = filas_.row_count(); fila > 0; --fila)
    if (filas_.get(fila, "nivel_de_la_cuenta") > nivel) filas_.remove(fila);
  // The removals have shifted the rows, so the recorded numbers no longer apply.
  sumadas_.clear();
}

// Call it after reducir_a_nivel(), which still needs the titles above `nivel` and their row
// numbers.
void CuentasDelReporte::quitar_niveles_superiores(int nivel) {
  for (int fila = filas_.row_count(); fila > 0; --fila)
    if (filas_.get(fila, "nivel_de_la_cuenta") < nivel) filas_.remove(fila);
}
