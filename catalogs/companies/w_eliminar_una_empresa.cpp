// Asks, deletes the company, and asks again before it commits.
#include "catalogs/companies/w_eliminar_una_empresa.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "catalogs/companies/eliminar_empresa.h"
#include "common/messagebox.h"
#include "common/salvar.h"
#include "common/ventanas.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"
#include "ui/select/ws_empresas.h"

// Leads the user from choosing a company to deleting it, with row 1 of dw_1 as the shared state.
// The row inserted here must exist before wf_empresa fills it, and wf_eliminar later reads the id
// and the NIT from it. The deletion stays in an open transaction until the last question is
// answered, so each way out before the save has to roll back.
void w_eliminar_una_empresa::dw_1_constructor() {
  dw_1.set_scroll_bars(false);
  dw_1.set_colour(gl_fondo);
  dw_1.insert();
}

void w_eliminar_una_empresa::on_open() {
  pb_cerrar.set_cancel();
  if (wf_empresa() < 0) {
    close_window();
    return;
  }
  dw_1.take_focus();
  dw_1.set_column("validacion");
}

int w_eliminar_una_empresa::dw_1_ue_tecla(int key) {
  if (key != Key::Enter) return 0;
  dw_1.next_field();
  return 1;
}

void w_eliminar_una_empresa::pb_1_clicked() {
  // After a refusal or a fault the window stays open, so the user can correct the NIT or try
  // again.
  if (wf_eliminar() == 1) close_window();
}

int w_eliminar_una_empresa::wf_empresa() {
  const Text id = open_window<ws_empresas_activas_e_inactivas>("ESCAPE").text;
  if (id == "") return -1;
  if (id == gs_id_empresa) {
    messagebox("Alerta", "El sistema no permite borrar la empresa activa, que es [" + gs_id_empresa +
                             "]. Elija antes otra, o ninguna, en Operación > Cambiar empresa.");
    return -1;
  }
  Connection& bd = conexionbd.of_bd();
  Text nombre, nit;
  const bool existe =
      bd.select("SELECT nombre, nit FROM empresas WHERE id_empresa = :empresa", id).into(nombre, nit);
  // The company may have vanished since the list was shown. Row 1 is written only after this
  // check, so a failed choice leaves the former company in the form.
  if (deshacer_si_fallo(bd.fault()) || deshacer_si_fallo(existe ? "" : "La empresa ya no existe.")) return -1;
  dw_1.set(1, "id_empresa", id);
  dw_1.set(1, "nombre_de_la_empresa", nombre);
  dw_1.set(1, "nit", nit);
  return 1;
}

int w_eliminar_una_empresa::wf_eliminar() {
  if (dw_1.accept() < 0) return -1;
  const Text id = dw_1.get(1, "id_empresa");
  // Case doesn't matter but punctuation does: "1234-k" matches "1234-K", "1234K" doesn't. Null
  // counts as empty text.
  if (upper(coalesce(dw_1.get(1, "validacion"), "")) != upper(coalesce(dw_1.get(1, "nit"), ""))) {
    messagebox(
        "Alerta",
        "La validación no ha funcionado.  El NIT ingresado no corresponde al de la empresa que pretende "
        "eliminar");
    return -1;
  }
  const Text cual = "[" + id + "] \"" + coalesce(dw_1.get(1, "nombre_de_la_empresa"), "") + "\"";
  if (messagebox("Pregunta del sistema", "¿Está seguro que desea borrar la empresa " + cual + "?",
                 icon::StopSign, button::SiNo, 2) != 1)
    return -1;

  Connection& bd = conexionbd.of_bd();
  if (const Fault fallo = eliminar_datos_de_empresa(id)) {
    // Restores the tables already emptied, and does so before the message, so that no locks are
    // held while it waits for the user.
    bd.rollback();
    messagebox("Error de base de datos", fallo.text());
    return -1;
  }
  // The rows are already deleted but not committed. The company's months stay locked for other
  // workstations while this question is open.
  if (messagebox("Confirmación", "Se han eliminado los datos  de " + cual + ". ¿Desea confirmar el proceso?",
                 icon::Exclamation, button::SiNo, 2) != 1) {
    bd.rollback();
    messagebox("Mensaje", "Proceso abortado por el usuario");
    return -1;
  }
  // There are no lists to save: the call is needed to commit the deletion. The notice to other
  // windows follows it, because until then the company could still come back.
  if (salvar_listas({}) < 0) return -1;
  avisar_de_la_empresa(id);
  messagebox("Mensaje del sistema", "Se han eliminado completamente los datos de la empresa " + cual);
  return 1;
}
