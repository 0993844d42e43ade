// The groups into which the company sorts its document types.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_origenes_de_documentos : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_origenes_de_documentos() : w_base_1_entidad("Grupos de documentos", "dw_origenes_de_documentos") {
    wf_registrar_entidad("el origen de documentos", "nombre", "nombre_corto");
    wf_campo_llave("id_origen_de_documento");
    wf_campo_protegido("nombre_corto");
  }
};
