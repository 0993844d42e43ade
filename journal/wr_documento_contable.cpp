// Which document is printed.
#include "journal/wr_documento_contable.h"

#include "common/mascaras.h"

int wr_documento_contable::dw_1_ue_recuperar() {
  const Text id_documento = message().text;
  // The user may have gone on to another company.
  dw_1.column("cuenta").set_mask(mascara_de_un_documento(id_documento));
  return dw_1.retrieve(id_documento);
}
