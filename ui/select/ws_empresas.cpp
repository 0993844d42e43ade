// Lists companies, for the start of the program and for commands that need another company.
#include "ui/select/ws_empresas.h"

#include "app/opciones.h"
#include "runtime/window/help.h"

ws_empresas_activas_e_inactivas::ws_empresas_activas_e_inactivas(const char* lista)
    : ws_basica("Empresas a las que tiene acceso el usuario " + gs_usuario, lista, {"id_empresa", "nombre"},
                "id_empresa") {}

void ws_empresas_activas_e_inactivas::ue_ayuda() { show_help(0); }

int ws_empresas_activas_e_inactivas::wf_recuperar(const Text& parametro) {
  const int filas = dw_1.retrieve(gs_usuario);
  ib_escapeactivado = parametro == "ESCAPE";
  if (!ib_escapeactivado) dw_1.insert(1);
  return filas;
}

void ws_empresas_activas_e_inactivas::wf_cambiar_retorno(int fila) {
  ws_basica::wf_cambiar_retorno(fila);
  if (fila > 0 && stringretorno.is_null()) stringretorno = "(NULL!ID)";
}

int ws_empresas::wf_primera_eleccion() {
  // At the start, proposes the user's last choice. It is stored in the database, so that it is known at every
  // workstation.
  const Text anterior =
      gs_id_empresa != "" ? gs_id_empresa : f_opcion_usuario_recuperar(gs_usuario, "EMPRESA");
  const int ultima = dw_1.find("id_empresa", anterior);
  if (ultima > 0) return ultima;
  // If the last choice is no longer offered, no other company takes its place: who presses Enter without
  // looking would enter his documents there.
  const bool hay_una_sola = anterior == "" && dw_1.row_count() == 2 && dw_1.get(1, "id_empresa").is_null();
  return hay_una_sola ? 2 : ws_basica::wf_primera_eleccion();
}
