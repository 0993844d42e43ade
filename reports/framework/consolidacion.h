// The accounts of a statement: their balances at the beginning, and their way up the levels of the chart.
#pragma once

#include <utility>
#include <vector>

#include "runtime/datawindow/store.h"

// Adds to `saldo_anterior` of every account what it held before the month; accounts without a row get one.
// False after an error, which the user has been told.
bool f_poner_saldos_anteriores(DataStore& filas, const Text& id_periodo_mensual);

// Adds the amounts of every account to the account above it, level by level, and then shows the statement
// down to one level. The rows have `cuenta`, `nivel_de_la_cuenta`, `clasificacion` and a column with the
// account's name.
class Consolidacion {
 public:
  Consolidacion(DataStore& filas, std::vector<const char*> montos, const char* nombre = "nombre_de_la_cuenta")
      : filas_(filas), montos_(std::move(montos)), nombre_(nombre) {}

  // Every row deeper than the level enters the one above it. Titles that the statement lacks are added.
  void consolidar_a_nivel(int nivel);
  // Takes away what is deeper. What an account above the level holds of its own keeps a row at the level, so
  // that the totals, which count one level only, are complete. Before anything else changes the order of the
  // rows.
  void reducir_a_nivel(int nivel);
  void eliminar_niveles_inferiores(int nivel);  // takes away what stands above

 private:
  int titulo(const Text& cuenta, int nivel, int hija);
  std::vector<Value> propio(int fila, int nivel) const;  // beyond what rows down to that level added
  int nivel_de(int fila) const { return filas_.get(fila, "nivel_de_la_cuenta"); }

  DataStore& filas_;
  std::vector<const char*> montos_;
  const char* nombre_;
  std::vector<std::pair<int, int>> sumadas_;  // row, and the row that took its amounts
};
