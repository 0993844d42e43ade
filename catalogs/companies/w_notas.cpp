// Reads the general notes and those of the current company.
#include "catalogs/companies/w_notas.h"

#include "runtime/values/functions.h"

w_notas::w_notas() : w_base_1_entidad("Notas", "d_notas", Filas::DeTodos) {
  ii_help_topic_id = 72;
  set_icon("notas16x16.ico");
  tabpage_1.set_text("Notas generales");
  tabpage_1.set_tip("Notas generales");
  tabpage_2.set_tip("Notas asociadas a la empresa actual");
  wf_registrar_entidad("la nota", "titulo");
  wf_campo_llave("id_nota");
  wf_agregar_lista({.dw = &dw_2, .llave = "id_nota", .entidad = "la nota", .nombre = "titulo"});
}

// The second list shows the notes of the current company.
int w_notas::dw_1_ue_recuperar() {
  wf_tomar_la_empresa_actual();
  tabpage_2.set_shown(empresa.id() != "");
  return dw_2.retrieve(empresa.id()) < 0 ? -1 : dw_1.retrieve();
}

// In questions, a note without a title is named by the beginning of its text.
Text w_notas::wf_nombre_de_fila(const Lista& lista, int fila) const {
  constexpr int principio = 60;
  const DataWindow& dw = *lista.dw;
  const bool se_escribe = dw.is_typing() && dw.column_name() == "texto";
  const Text texto = se_escribe ? dw.edit_text() : Text(coalesce(dw.get(fila, "texto"), ""));
  const bool tiene_titulo = coalesce(dw.get(fila, "titulo"), "") != "";
  return tiene_titulo || texto == "" ? w_base_1_entidad::wf_nombre_de_fila(lista, fila)
                                     : left(texto, principio);
}
