// The accounts of a statement on their way up the levels of the chart.
#include "reports/framework/consolidacion.h"

#include <algorithm>

#include "app/globales.h"
#include "common/cuentas.h"
#include "common/mascaras.h"
#include "common/saldos.h"
#include "runtime/values/functions.h"

namespace {

// A row for an account that the statement lacks, with the headings that all rows carry.
int agregar_cuenta(DataStore& filas, int modelo, const std::vector<const char*>& montos) {
  // An empty statement has no model row to copy, so the caller gets a newly inserted row without
  // copied headings.
  if (filas.row_count() == 0) return filas.insert();
  filas.copy_rows(modelo, modelo, filas, filas.row_count() + 1);
  const int nueva = filas.row_count();
  // The copy also brings the model's amounts, which belong to another account and would be counted
  // twice.
  for (const char* monto : montos) filas.set(nueva, monto, 0);
  filas.set(nueva, "uso_de_la_cuenta", null);
  return nueva;
}

}  // namespace

bool f_poner_saldos_anteriores(DataStore& filas, const Text& id_periodo_mensual) {
  const Saldos saldos = saldos_al_inicio_del_mes(id_periodo_mensual);
  if (!saldos) return false;
  for (const SaldoDeCuenta& cuenta : *saldos) {
    int fila = filas.find("cuenta", cuenta.cuenta);
    if (fila == 0) {
      // Row 1 serves only as a source of headings; the account's own data replaces the copied
      // values below.
      fila = agregar_cuenta(filas, 1, {"debe", "haber", "saldo_anterior"});
      filas.set(fila, "cuenta", cuenta.cuenta);
      filas.set(fila, "nombre_de_la_cuenta", cuenta.nombre);
      filas.set(fila, "uso_de_la_cuenta", cuenta.uso_de_la_cuenta);
      filas.set(fila, "nivel_de_la_cuenta", cuenta.nivel_de_la_cuenta);
      filas.set(fila, "clasificacion", cuenta.clasificacion);
    }
    // Adds to what the row already holds, with null counted as 0, since a null would make the sum
    // null.
    filas.set(fila, "saldo_anterior", coalesce(filas.get(fila, "saldo_anterior"), 0) + cuenta.saldo);
  }
  return true;
}

// Works from the deepest level upwards, so an account has received everything from below before
// its own total moves on. With 4 levels and `nivel` 2, level 4 enters level 3, then level 3 enters
// level 2. Titles added on the way are appended with level i - 1, so this pass skips them and the
// next one takes them up.
void Consolidacion::consolidar_a_nivel(int nivel) {
  sumadas_.clear();
  for (int i = gi_niveles_nomenclatura; i > nivel; --i) {
    for (int fila = 1; fila <= filas_.row_count(); ++fila) {
      if (!(filas_.get(fila, "nivel_de_la_cuenta") == i)) continue;  // nor one without a level
      const Text cuenta = filas_.get(fila, "cuenta");
      const Text arriba = f_cuenta_consolidadora(gs_mascara_empresa, gi_niveles_nomenclatura, i, cuenta);
      if (arriba == cuenta) {  // a code with an empty group has no title of its own at this level
        // The row is only relabelled and joins the next pass; adding it to itself would double its
        // amounts.
        filas_.set(fila, "nivel_de_la_cuenta", i - 1);
        continue;
      }
      const int titular = titulo(arriba, i - 1, fila);
      for (const char* monto : montos_)
        filas_.set(titular, monto,
                   coalesce(filas_.get(titular, monto), 0) + coalesce(filas_.get(fila, monto), 0));
      // Remembers who fed whom by row number, so that propio() can later subtract it. These
      // numbers hold only while no row is removed or moved.
      sumadas_.emplace_back(fila, titular);
    }
  }
}

int Consolidacion::titulo(const Text& cuenta, int nivel, int hija) {
  if (const int fila = filas_.find("cuenta", cuenta); fila > 0) return fila;
  // The new title copies the child's row, so it inherits the child's other columns, while its
  // amounts start at 0.
  const int fila = agregar_cuenta(filas_, hija, montos_);
  const Text nombre = f_nombre_por_cuenta(gs_id_empresa, cuenta);
  filas_.set(fila, "cuenta", cuenta);
  filas_.set(fila, nombre_, nombre != "" ? nombre : gs_cuenta_titulo_no_creada);
  filas_.set(fila, "nivel_de_la_cuenta", nivel);
  return fila;
}

// Starts from the row's total and subtracts the children that stay visible. A title with 150, of
// which 50 came from a child at level 2, has 100 left for `nivel` 2. Deeper children aren't
// subtracted: their rows will be removed, so their amounts must stay in the remainder.
std::vector<Value> Consolidacion::propio(int fila, int nivel) const {
  std::vector<Value> resto;
  for (const char* monto : montos_) resto.push_back(coalesce(filas_.get(fila, monto), 0));
  for (const auto& [hija, titular] : sumadas_) {
    if (titular != fila || nivel_de(hija) > nivel) continue;
    for (std::size_t i = 0; i < montos_.size(); ++i) resto[i] -= coalesce(filas_.get(hija, montos_[i]), 0);
  }
  return resto;
}

void Consolidacion::reducir_a_nivel(int nivel) {
  // The count is fixed beforehand, so the rows appended in the loop aren't visited.
  const int filas = filas_.row_count();
  for (int fila = 1; fila <= filas; ++fila) {
    if (!(filas_.get(fila, "nivel_de_la_cuenta") < nivel)) continue;
    const std::vector<Value> resto = propio(fila, nivel);
    if (std::all_of(resto.begin(), resto.end(), [](const Value& monto) { return monto == 0; })) continue;
    // The remainder row keeps the account's code and name. No amounts need clearing, because each
    // one is overwritten below.
    const int nueva = agregar_cuenta(filas_, fila, {});
    filas_.set(nueva, "nivel_de_la_cuenta", nivel);
    for (std::size_t i = 0; i < montos_.size(); ++i) filas_.set(nueva, montos_[i], resto[i]);
  }
  // Removal comes after all remainders are worked out, since propio() reads the deeper rows. Going
  // backwards keeps the numbers of the rows still to be checked.
  for (int fila = filas_.row_count(); fila > 0; --fila)
    if (filas_.get(fila, "nivel_de_la_cuenta") > nivel) filas_.remove(fila);
  // The removals have shifted the rows, so the stored numbers no longer point to the right ones.
  sumadas_.clear();
}

// Call this after reducir_a_nivel(), which needs the upper rows to find their remainders and the
// row numbers in `sumadas_` unshifted.
void Consolidacion::eliminar_niveles_inferiores(int nivel) {
  for (int fila = filas_.row_count(); fila > 0; --fila)
    if (filas_.get(fila, "nivel_de_la_cuenta") < nivel) filas_.remove(fila);
}
