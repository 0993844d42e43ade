// The company's branches. An inactive branch gets no new documents, but reports still offer it if it has old
// ones.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_sucursales : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_sucursales() : w_base_1_entidad("Sucursales", "dw_sucursales") {
    ii_help_topic_id = 4;
    wf_registrar_entidad("la sucursal", "nombre", "sucursal");
    wf_campo_llave("id_sucursal");
    wf_campo_protegido("sucursal");
  }

 private:
  bool wf_confirmar() override;
  Fault wf_antes_de_salvar() override;
  Fault wf_despues_de_salvar() override;  // refuses a code that two active branches share
};
