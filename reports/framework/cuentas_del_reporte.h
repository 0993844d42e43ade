// Fills in the amounts of the accounts in a statement or ledger, and adds them up to the titles of the chart.
// The rows need the columns `cuenta` and `nombre_de_la_cuenta` or `nombre_de_cuenta`. To be added up, they
// also need `nivel_de_la_cuenta` and `clasificacion`. `id_cuenta_contable` is needed if several accounts may
// have the same code.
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
  using Montos = std::vector<const char*>;                    // the columns that contain amounts
  using Campos = std::vector<std::pair<const char*, Value>>;  // columns, and what to write there

  explicit CuentasDelReporte(DataStore& filas) : filas_(filas) {}

  // Add each account's balance to `columna` of its row. If an account has no row, sumar() skips it, but
  // sumar_a_todas() adds a row with the values in `campos`. Return false if the balances couldn't be read.
  [[nodiscard]] bool sumar(const char* columna, const Saldos& saldos);
  [[nodiscard]] bool sumar_a_todas(const char* columna, const Saldos& saldos, const Campos& campos);

  // Gives titles the class of the accounts below them, because titles may have any type. Removes titles of
  // other classes than `desde` to `hasta`, such as 1 to 3 for a balance sheet. Call it before
  // consolidar_a_nivel(), or better before any amounts are filled in.
  void clasificar_titulos(int desde, int hasta);

  // Adds the amounts of rows deeper than `nivel` to the titles above them, and adds missing titles. If
  // `montos` is empty, adds up `saldo_anterior` and the net of `debe` and `haber`, which a title shows as a
  // debit or as a credit.
  void consolidar_a_nivel(int nivel, const Montos& montos);
  // Removes rows deeper than `nivel`. Totals then add up only the rows at `nivel`, so a title above that has
  // entries of its own gets an extra row at `nivel`. Call it before the order of the rows changes.
  void reducir_a_nivel(int nivel);
  void quitar_niveles_superiores(int nivel);

 private:
  using Cantidades = std::vector<Value>;

  // Returns the first row with this code from row `desde` on. `es_utilidad_sin_cuenta` looks for the row of
  // the period's profit if no account shows the profit. Otherwise this row is skipped, because an account may
  // have the same code.
  int fila_con(const Text& cuenta, bool es_utilidad_sin_cuenta, int desde = 1) const;
  Name campo_del_nombre() const;
  int fila_de(const SaldoDeCuenta& saldo) const;
  int agregar(const Text& cuenta, const Text& nombre);
  int titulo(const Text& cuenta, int nivel, int hija);
  Cantidades cantidades(int fila) const;
  void poner(int fila, const Cantidades& cantidades);
  // Returns a row's amounts without those that consolidar_a_nivel() has added from rows at `nivel` or above:
  // these rows stay in the report, and would count twice.
  Cantidades propio(int fila, int nivel) const;
  int nivel_de(int fila) const { return filas_.get(fila, "nivel_de_la_cuenta"); }

  DataStore& filas_;
  // The columns that consolidar_a_nivel() added up; empty if it added up the net of debit and credit.
  Montos montos_;
  // Each row that consolidar_a_nivel() has added to a title, and the title's row.
  std::vector<std::pair<int, int>> sumadas_;
};
