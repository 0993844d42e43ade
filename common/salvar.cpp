// Writes several lists in one transaction.
#include "common/salvar.h"

#include <algorithm>

#include "app/conexiones.h"
#include "common/messagebox.h"
#include "runtime/database/faults.h"
#include "runtime/datawindow/store.h"

namespace {

// Commits. If the connection breaks meanwhile, the program doesn't know whether the changes were stored. So
// the user may let it ask the database.
Fault confirmar(Connection& bd) {
  Fault fallo = bd.commit();
  while (bd.is_in_doubt() &&
         messagebox("Error de base de datos",
                    fallo.text() +
                        "\r\n\r\n¿Desea averiguarlo ahora?\r\n\r\n"
                        "(Si contesta \"No\", revise si quedaron guardados antes de salvar otra vez)",
                    icon::Question, button::SiNo) == 1)
    fallo = bd.commit();
  return fallo;
}

}  // namespace

bool deshacer_si_fallo(const Fault& fallo) {
  if (!fallo) return false;
  Connection& bd = conexionbd.of_bd();
  const bool ya_lo_sabe = bd.is_in_doubt();
  const Text titulo = bd.fault()            ? "Error de base de datos"
                      : fallo.title() != "" ? fallo.title()
                                            : Text("Restricción del sistema");
  bd.rollback();  // first, so that no row stays locked while the user reads the message
  if (!ya_lo_sabe) report_fault(titulo, fallo.text());
  return true;
}

int salvar_listas(const std::vector<DataStore*>& listas, const std::function<Fault()>& antes,
                  const std::function<Fault()>& despues) {
  Connection& bd = conexionbd.of_bd();
  if (antes && deshacer_si_fallo(antes())) return -1;
  // A list that can't be written has already shown why.
  if (!std::ranges::all_of(listas, [](DataStore* lista) { return lista->update() == 1; })) {
    bd.rollback();
    return -1;
  }
  if (despues && deshacer_si_fallo(despues())) return -1;
  if (deshacer_si_fallo(confirmar(bd))) return -1;
  for (DataStore* lista : listas) lista->clear_flags();
  return 1;
}
