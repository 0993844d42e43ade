// Adds up the accounts of an income statement.
#include "reports/statements/w_resultados.h"

#include "runtime/values/functions.h"

// Turns accounts with journal signs into a finished income statement. The order matters: classify
// the titles, total each class, add the accounts up to their titles, cut the deep rows and only
// then change the sign of the income rows.
void w_resultados::wf_presentar(int nivel, const Montos& montos) {
  static constexpr int ingresos = 4, gastos = 6;
  static constexpr const char* clases[] = {"ventas_", "costos_", "gastos_"};
  wf_clasificar_titulos(ingresos, gastos);
  for (const char* columna : montos) {
    // Positions 0, 1 and 2 stand for classes 4, 5 and 6, so by now each row needs a class in that
    // range.
    std::array<Value, std::size(clases)> sumas{0, 0, 0};
    for (int fila = 1; fila <= dw_1.row_count(); ++fila)
      sumas[std::size_t(int(dw_1.get(fila, "clasificacion")) - ingresos)] += dw_1.get(fila, columna);
    // Income is a credit, negative in the journal: -500 goes to the definition as 500.
    sumas.front() = -sumas.front();
    for (std::size_t i = 0; i < sumas.size(); ++i) dw_1.set_argument(clases[i] + Text(columna), sumas[i]);
  }
  // After the totals, because the titles now repeat the amounts of their accounts and would be
  // counted again.
  wf_consolidar_a_nivel(1, montos);
  wf_reducir_a_nivel(nivel);
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    if (dw_1.get(fila, "clasificacion") == ingresos)
      for (const char* columna : montos) dw_1.set(fila, columna, -dw_1.get(fila, columna));
}
