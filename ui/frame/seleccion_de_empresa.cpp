// Lets the user choose the current company, and shows it.
#include "app/conexiones.h"
#include "app/globales.h"
#include "app/opciones.h"
#include "common/empresa_actual.h"
#include "common/messagebox.h"
#include "common/notas.h"
#include "runtime/values/functions.h"
#include "ui/frame/w_ruzavoz_frame.h"
#include "ui/select/ws_empresas.h"

// Turns the user's choice into an open company, a closed one or no change, and then shows the
// notes. The selection window answers with an id, with "(NULL!ID)" for no company, or with an
// empty text if nothing was chosen. An id goes to abrir_empresa, and an empty result to
// cerrar_empresa.
void w_ruzavoz_frame::ue_seleccionar_empresa() {
  const int empresas = wf_numerodeempresas();
  Text elegida = empresas > 0 ? open_window<ws_empresas>("").text : Text("");
  if (elegida == "(NULL!ID)")
    elegida = "";
  else if (elegida == "")
    elegida = gs_id_empresa;  // closed without a choice: the company stays

  // Still empty here if nothing was chosen and no company was open before.
  if (elegida != "") {
    if (const Fault fallo = abrir_empresa(elegida)) {
      messagebox("ERROR", fallo.text());
      ue_cambio_de_empresa();  // the title shows which company is open: the former one or none
    } else
      f_opcion_usuario_guardar(gs_usuario, "EMPRESA", gs_id_empresa);
  } else {
    cerrar_empresa();
    // Without any company in the table there was nothing to choose, so no warning is shown.
    if (empresas > 0)
      messagebox("Advertencia", Text("No se ha seleccionado empresa") +
                                    (wf_sin_acceso() ? "\r\n\r\n" + wf_siguiente_paso() : ""));
  }

  if (gs_id_empresa == "") return;

  if (ib_mostrar_notas_globales) f_mostrar_notas_globales();
  // Cleared only after a company is open, so the global notes wait for the first one and then
  // appear once per frame.
  ib_mostrar_notas_globales = false;
  f_mostrar_notas_empresa(gs_id_empresa, gs_nombre_empresa);
}

void w_ruzavoz_frame::ue_forzar_datos_empresa() {
  if (gs_id_empresa == "") return;
  if (const Fault fallo = abrir_empresa(gs_id_empresa)) messagebox("ERROR", fallo.text());
}

void w_ruzavoz_frame::ue_cambio_de_empresa() {
  set_title(gs_nombre_programa + " (" + gs_version + " ) " + gs_nombre_empresa + "  [" + gs_usuario + " ] ");
  for (Menu* menu : menus()) f_habilitar_menu(*menu);
  // Posted, so the hint is worked out after the current event has finished.
  post(*this, "ue_siguiente_paso");
}

int w_ruzavoz_frame::wf_numerodeempresas() {
  Connection& bd = conexionbd.of_bd();
  int empresas = 0;
  if (!bd.select("SELECT COUNT(*) FROM empresas").into(empresas)) messagebox("SQL Error", bd.sqlerrtext());
  return empresas;
}
