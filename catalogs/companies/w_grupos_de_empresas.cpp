// A group's form, and the list of its members.
#include "catalogs/companies/w_grupos_de_empresas.h"

#include "common/mascaras.h"

w_grupos_de_empresas::w_grupos_de_empresas()
    : w_base_1_entidad("Grupos de empresas", "dw_grupos_de_empresas", Filas::DeTodos) {
  tabpage_2.set_tip("Empresas miembro del grupo");
  wf_registrar_entidad("el grupo", "nombre");
  wf_campo_llave("id_grupo_de_empresas");
  wf_campo_protegido("mascara_de_cuenta");
  wf_agregar_lista({.dw = &dw_2, .filas = Filas::DeTodos, .de_la_fila = true, .fija = true});
  f_cargar_formatos_de_cuentas(dw_1.child("mascara_de_cuenta"));
}

// Lists the companies with the group's mask. A new group must be saved first, because until then its mask can
// change.
int w_grupos_de_empresas::dw_2_ue_recuperar() {
  const int fila = dw_1.row();
  if (fila > 0 && dw_1.status(fila) != RowStatus::New && dw_1.status(fila) != RowStatus::NewModified)
    return dw_2.retrieve(dw_1.get(fila, "id_grupo_de_empresas"), dw_1.get(fila, "mascara_de_cuenta"));
  dw_2.reset();
  return 0;
}

Fault w_grupos_de_empresas::wf_antes_de_salvar() {
  wf_completar_llaves(dw_2, "idf_grupo_de_empresas", dw_1.get(dw_1.row(), "id_grupo_de_empresas"));
  return {};
}
