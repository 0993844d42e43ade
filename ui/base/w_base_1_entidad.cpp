// Adds, deletes and saves rows, and asks before changes are lost.
#include "ui/base/w_base_1_entidad.h"

#include "app/llaves.h"
#include "common/salvar.h"
#include "common/ventanas.h"
#include "runtime/values/functions.h"
#include "runtime/window/help.h"

w_base_1_entidad::w_base_1_entidad(const Text& titulo, const char* definicion, Filas filas)
    : w_base_lista(titulo, definicion, filas), listas_{&dw_1} {}

void w_base_1_entidad::wf_registrar_entidad(const Text& as_entidad, const Name& as_campo_nombre) {
  is_entidad = as_entidad;
  is_camponombreentidad = as_campo_nombre;
}

void w_base_1_entidad::wf_campo_protegido(const Name& as_campo) {
  const int color = coalesce(dw_1.column(as_campo)->background.fixed, rgb(255, 255, 255));
  dw_1.column(as_campo)
      .set_protect("if(isrownew(),0,1)")
      .set_background(QString("if(isrownew(),%1,%2)").arg(color).arg(gl_fondo));
}

void w_base_1_entidad::wf_agregar_lista(DataWindow& adw) {
  wf_preparar(adw);
  setTabOrder(&dw_1, &adw);
  listas_.push_back(&adw);
}

// ---- rows

void w_base_1_entidad::ue_boton_insertar() {
  if (wf_empresa_actual()) dw_1_ue_insertar();
}

void w_base_1_entidad::dw_1_ue_insertar() {
  if (dw_1.accept() < 0) return;
  dw_1.column(is_campo_llave).set_initial(f_crea_llave());
  dw_1.column("idf_empresa").set_initial(empresa.id());
  ir_a(dw_1.insert());
  if (!dw_1.set_column(is_primeracolumna)) dw_1.first_field();
  dw_1.take_focus();
}

Text w_base_1_entidad::wf_nombre_de_fila(int fila) const {
  if (is_camponombreentidad.is_empty()) return "";
  return coalesce(dw_1.get(fila, is_camponombreentidad),
                  "(no hay descripcion en el campo " + Text(is_camponombreentidad.folded()) + ")");
}

void w_base_1_entidad::dw_1_ue_eliminar() {
  const int fila = dw_1.row();
  if (fila == 0) return;
  const Text pregunta = " '" + wf_nombre_de_fila(fila) + "'\r\n\r\n¿Está seguro que desea hacerlo?";
  if (messagebox("Borrar " + is_entidad, pregunta, icon::StopSign, button::SiNo) == 1) dw_1.remove(fila);
}

void w_base_1_entidad::ir_a(int fila) {
  if (fila < 1 || fila > dw_1.row_count() || !dw_1.set_row(fila)) return;
  dw_1.scroll_to_row(fila);
}

// ---- saving and closing

int w_base_1_entidad::dw_1_ue_salvar() {
  if (!wf_empresa_actual()) return -1;
  for (DataWindow* lista : listas_)
    if (lista->accept() < 0) return -1;
  return salvar_listas({listas_.begin(), listas_.end()}, [this] { return wf_antes_de_salvar(); });
}

int w_base_1_entidad::on_closequery() {
  if (dw_1.accept() < 0) return 1;
  if (dw_1.modified_count() + dw_1.deleted_count() == 0) return 0;
  return messagebox("Ha modificado los datos y no los guardó", "¿Está seguro que desea perder los cambios?",
                    icon::StopSign, button::SiNo, 2) != 1;
}

void w_base_1_entidad::ue_boton_help() { show_help(ii_help_topic_id); }

void w_base_1_entidad::on_doubleclicked() { mostrar_clase(*this); }
