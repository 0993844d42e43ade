// The list of connection profiles.
#include "start/w_seleccion_de_perfil.h"

#include "start/perfiles.h"

// Fills a list with the profiles from the file that is named on opening, highlights the current
// row, and closes with that row's id when the user accepts or double-clicks.
w_seleccion_de_perfil::w_seleccion_de_perfil()
    : w_dialogo_de_inicio("", 2336, 840, Centred, "ds_perfiles_de_conexion_pequena", {786, 128, 1463, 460},
                          1883, 616) {}

void w_seleccion_de_perfil::wf_recuperar(const Text& parametro) {
  for (const PerfilDeConexion& perfil : perfiles_de_conexion(parametro)) {
    const int fila = dw_1.insert();
    dw_1.set(fila, "perfil", perfil.id);
    dw_1.set(fila, "nombre", perfil.nombre);
  }
  dw_1.set_row(1);
  dw_1.take_focus();
}

void w_seleccion_de_perfil::dw_1_rowfocuschanged(int currentrow) {
  dw_1.select(0, false);
  dw_1.select(currentrow, true);
}

void w_seleccion_de_perfil::pb_aceptar_clicked() {
  // With an empty list nothing happens, and the dialog stays open.
  if (dw_1.row() > 0) close_with(dw_1.get(dw_1.row(), "perfil"));
}
