// Writes several lists in one transaction.
#include "common/salvar.h"

#include <algorithm>

#include "app/conexiones.h"
#include "runtime/database/faults.h"
#include "runtime/datawindow/store.h"

int salvar_listas(const std::vector<DataStore*>& listas, const std::function<bool()>& antes) {
  Connection& bd = conexionbd.of_bd();
  const auto fallar = [&] {
    const Text error = bd.sqlerrtext();
    bd.rollback();
    report_fault("Error de base de datos", error);
    return -1;
  };
  if (antes && !antes()) return fallar();
  // A list that can't be written has told why.
  if (!std::ranges::all_of(listas, [](DataStore* lista) { return lista->update() == 1; })) {
    bd.rollback();
    return -1;
  }
  bd.commit();
  if (bd.sqlcode() < 0) return fallar();
  for (DataStore* lista : listas) lista->clear_flags();
  return 1;
}
