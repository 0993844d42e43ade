// The company on which the user works: chosen in the frame, known to every window.
#include "app/conexiones.h"
#include "app/globales.h"
#include "app/opciones.h"
#include "common/mascaras.h"
#include "common/messagebox.h"
#include "common/notas.h"
#include "runtime/values/functions.h"
#include "ui/frame/w_ruzavoz_frame.h"

void w_ruzavoz_frame::ue_seleccionar_empresa() {
  const int empresas = wf_numerodeempresas();
  Text elegida = empresas > 0 ? open_window("ws_empresas", Text("")).text : Text("");
  if (elegida == "(NULL!ID)")
    elegida = "";
  else if (elegida == "")
    elegida = gs_id_empresa;  // closed without a choice: the company stays

  if (elegida != "") {
    if (wf_obtener_valores_empresa(elegida) == 1)
      f_opcion_usuario_guardar(gs_usuario, "EMPRESA", gs_id_empresa);
    else
      messagebox("ERROR", "No puedo recuperar los datos de la empresa");
  } else {
    if (empresas > 0) messagebox("Advertencia", "No se ha seleccionado empresa");
    gs_id_empresa = "";
    gs_mascara_para_dddw = "";
  }

  const Text programa = gs_nombre_programa + " (" + gs_version + " ) ";
  set_title(programa + (gs_id_empresa != "" ? gs_nombre_empresa : Text("")) + "  [" + gs_usuario + " ] ");
  for (Menu* menu : menus()) f_habilitar_menu(*menu);
  if (gs_id_empresa == "") return;

  if (ib_mostrar_notas_globales) f_mostrar_notas_globales();
  ib_mostrar_notas_globales = false;
  f_mostrar_notas_empresa(gs_id_empresa, gs_nombre_empresa);
}

int w_ruzavoz_frame::wf_numerodeempresas() {
  Connection& bd = conexionbd.of_bd();
  int empresas = 0;
  if (!bd.select("SELECT COUNT(*) FROM empresas").into(empresas)) messagebox("SQL Error", bd.sqlerrtext());
  return empresas;
}

int w_ruzavoz_frame::wf_obtener_valores_empresa(const Text& as_id) {
  // Years of older versions have their number only in their name. On the second connection, since other
  // windows may have unfinished work on the first.
  Connection& aparte = conexionalternabd.of_bd();
  aparte.execute(
      "UPDATE periodos_anuales SET ano_fiscal_legal = CAST(nombre_corto AS INTEGER) "
      "WHERE ano_fiscal_legal IS NULL AND nombre_corto SIMILAR TO '[0-9]{1,9}'");
  aparte.commit();

  if (!conexionbd.of_bd()
           .select("SELECT nombre_corto, nombre, nombre_largo, nit, mascara_de_cuenta, iso_pais "
                   "FROM empresas WHERE id_empresa = :id",
                   as_id)
           .into(gs_nombre_corto_empresa, gs_nombre_empresa, gs_nombre_largo_empresa, gs_nit_empresa,
                 gs_mascara_empresa, gs_iso_pais))
    return -1;
  gs_id_empresa = as_id;
  gs_nombre_corto_empresa = coalesce(gs_nombre_corto_empresa, "");
  gi_niveles_nomenclatura = f_calcular_niveles(gs_mascara_empresa);
  gs_mascara_para_dddw = replace(gs_mascara_empresa, "#", "@");
  return 1;
}
