// Retrieves the document to print.
#include "reports/books/wr_documento_contable.h"

#include "common/mascaras.h"
#include "runtime/values/functions.h"

int wr_documento_contable::dw_1_ue_recuperar() {
  const Text id_documento = message().text;
  // The document may belong to another company, whose account codes have another mask.
  dw_1.column("cuenta").set_mask(mascara_de_un_documento(id_documento));
  const int filas = dw_1.retrieve(id_documento);
  is_detalle_del_nombre = coalesce(dw_1.get(1, "empresas_nombre") + ", " + dw_1.get(1, "nombre_mes") + " #" +
                                       dw_1.get(1, "secuencia_mes_fiscal"),
                                   "");
  return filas;
}
