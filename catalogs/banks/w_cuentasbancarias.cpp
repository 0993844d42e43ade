// What a bank account depends on, and what depends on it.
#include "catalogs/banks/w_cuentasbancarias.h"

#include "common/mascaras.h"
#include "common/usos.h"

w_cuentasbancarias::w_cuentasbancarias() : w_base_1_entidad("Cuentas bancarias", "dw_cuentasbancarias") {
  wf_registrar_entidad("la cuenta bancaria", "nombre", "cuentabancaria");
  wf_campo_llave("id_cuentabancaria");
  wf_campo_protegido("cuentabancaria");
  wf_campos_con_historia(
      {{{"idf_cuenta_contable"}, R"(
          SELECT d.id_documento_contable FROM documentos t
            JOIN documentos_contables d ON d.idf_documento = t.id_documento
           WHERE t.idf_cuentabancaria = :id_cuentabancaria)"}},
      "Una cuenta bancaria nueva, con sus propios tipos de documento, los deja como están.");
  dw_1.before_deletion = [](const Value& id) { return revisar_que_nadie_lo_use("cuentasbancarias", id); };
}

void w_cuentasbancarias::wf_llenar_listas() {
  dw_1.fill_optional_list("idf_cuenta_contable", empresa.id(), f_mascara_para_string(empresa.mascara()),
                          empresa.niveles());
}
