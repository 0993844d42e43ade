// Fills the rows of accounts in a statement or ledger with amounts, and adds these up through the levels of
// the chart. The rows need the columns `cuenta` and `nombre_de_la_cuenta` or `nombre_de_cuenta`; for adding
// up also `nivel_de_la_cuenta` and `clasificacion`. If each row is a single account, they also have
// `id_cuenta_contable`.
#pragma once

#include <utility>
#include <vector>

#include "common/saldos.h"
#include "runtime/datawindow/store.h"

// Explains why a range of accounts can't have entries: there are no such accounts, or only titles. "" if they
// could have some.
Text por_que_no_hay_movimientos(const Text& cuenta_inicial, const Text& cuenta_final);

class CuentasDelReporte {
 public:
  using Montos = std::vector<const char*>;                    // names of columns
  using Campos = std::vector<std::pair<const char*, Value>>;  // columns and their values

  explicit CuentasDelReporte(DataStore& filas) : filas_(filas) {}

  // Add each account's balance to `columna` of its row. The row is found by the account's key or, without
  // such a row, by its code, preferably in the same class. If there is no row at all, sumar() skips the
  // account, and sumar_a_todas() adds a row, in which it fills in `campos` and the values for the page
  // heading. Return false if the balances couldn't be read.
  [[nodiscard]] bool sumar(const char* columna, const Saldos& saldos);
  [[nodiscard]] bool sumar_a_todas(const char* columna, const Saldos& saldos, const Campos& campos);

  // Gives titles the class of the accounts below them, and removes titles of other classes than those from
  // `desde` to `hasta`. Call it before adding amounts to the rows, or at least before consolidar_a_nivel().
  void clasificar_titulos(int desde, int hasta);

  // Adds the amounts of all rows deeper than `nivel` to the titles above them, level by level, and adds
  // missing titles. Without `montos`, it adds up `saldo_anterior` and the net of `debe` and `haber`; a title
  // gets this net in one of those two columns.
  void consolidar_a_nivel(int nivel, const Montos& montos);
  // Removes rows deeper than `nivel`. If an account above that level has amounts of its own, it gets an extra
  // row at `nivel` for them, because totals count the rows of only one level. Call it before the order of the
  // rows changes.
  void reducir_a_nivel(int nivel);
  void quitar_niveles_superiores(int nivel);

 private:
  using Cantidades = std::vector<Value>;

  // Returns the first row with this code from row `desde` on. If the chart has no account for the profit, the
  // report adds rows for the profit, and an account may have the same code as such a row. So
  // `es_utilidad_sin_cuenta` tells which of the two is wanted: true for the profit, false for the account.
  int fila_con(const Text& cuenta, bool es_utilidad_sin_cuenta, int desde = 1) const;
  Name campo_del_nombre() const;
  int fila_de(const SaldoDeCuenta& saldo) const;
  int agregar(const Text& cuenta, const Text& nombre);
  int titulo(const Text& cuenta, int nivel, int hija);
  Cantidades cantidades(int fila) const;
  void poner(int fila, const Cantidades& cantidades);
  // The amounts of the account itself, without those that consolidar_a_nivel() has added to its row from rows
  // at `nivel` or above.
  Cantidades propio(int fila, int nivel) const;
  int nivel_de(int fila) const { return filas_.get(fila, "nivel_de_la_cuenta"); }

  DataStore& filas_;
  // The columns that consolidar_a_nivel() added up; empty if it added up the net of debit and credit.
  Montos montos_;
  // Each row that consolidar_a_nivel() has added to a title, and the title's row.
  std::vector<std::pair<int, int>> sumadas_;
};
