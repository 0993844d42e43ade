// The accounts of a statement or a ledger: amounts on their way into the rows, and from there up the levels
// of the chart. The rows have `cuenta`, `nombre_de_la_cuenta` or `nombre_de_cuenta`, and for the roll-up
// `nivel_de_la_cuenta` and `clasificacion`; where each is one account, also its `id_cuenta_contable`.
#pragma once

#include <utility>
#include <vector>

#include "common/saldos.h"
#include "runtime/datawindow/store.h"

// Why there are no entries on an account, or on any between two: nobody knows them, or they are titles. ""
// when they merely had none.
Text por_que_no_hay_movimientos(const Text& cuenta_inicial, const Text& cuenta_final);

class CuentasDelReporte {
 public:
  using Montos = std::vector<const char*>;                    // columns
  using Campos = std::vector<std::pair<const char*, Value>>;  // columns and what they get

  explicit CuentasDelReporte(DataStore& filas) : filas_(filas) {}

  // Adds to a column what each account has, on its row: that of its key, else the first one of its code, of
  // its class if there is one. Codes without a row are left out, or get one with the headings of the report
  // and `campos`. False when there are no balances, after an error.
  [[nodiscard]] bool sumar(const char* columna, const Saldos& saldos);
  [[nodiscard]] bool sumar_a_todas(const char* columna, const Saldos& saldos, const Campos& campos);

  // Gives titles the class of what is below them, and takes away those of other classes than the report's.
  // Before the amounts of accounts are added to their rows, or at least before the roll-up.
  void clasificar_titulos(int desde, int hasta);

  // Adds every row deeper than the level to the account above it, each column for itself; titles that the
  // report lacks are added. Without columns the net of `debe` and `haber` goes to its side, and
  // `saldo_anterior` beside it.
  void consolidar_a_nivel(int nivel, const Montos& montos);
  // Takes away what is deeper. What an account above the level holds of its own keeps a row at the level, so
  // that the totals, which count one level only, are complete. Before anything else changes the order of the
  // rows.
  void reducir_a_nivel(int nivel);
  void eliminar_niveles_inferiores(int nivel);  // takes away what stands above

 private:
  using Cantidades = std::vector<Value>;

  // The first row of that code from one on; where the chart has no account for the profit, its own rows and
  // those of the chart don't know each other.
  int fila_con(const Text& cuenta, bool es_utilidad_sin_cuenta, int desde = 1) const;
  Name campo_del_nombre() const;
  int fila_de(const SaldoDeCuenta& saldo) const;
  int agregar(const Text& cuenta, const Text& nombre);
  int titulo(const Text& cuenta, int nivel, int hija);
  Cantidades cantidades(int fila) const;
  void poner(int fila, const Cantidades& cantidades);
  Cantidades propio(int fila, int nivel) const;  // beyond what rows down to that level added
  int nivel_de(int fila) const { return filas_.get(fila, "nivel_de_la_cuenta"); }

  DataStore& filas_;
  Montos montos_;                             // of the last roll-up; none for a net one
  std::vector<std::pair<int, int>> sumadas_;  // row, and the row that took its amounts
};
