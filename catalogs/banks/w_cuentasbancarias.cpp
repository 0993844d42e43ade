// What a bank account depends on, and what depends on it.
#include "catalogs/banks/w_cuentasbancarias.h"

#include "app/conexiones.h"
#include "common/mascaras.h"

namespace {

// Without its account, the documents of a type would be missing from every report of the bank.
Fault revisar_que_nadie_la_use(const Value& id_cuentabancaria) {
  Connection& bd = conexionbd.of_bd();
  Text tipo;
  bd.select("SELECT FIRST 1 nombre FROM documentos WHERE idf_cuentabancaria = :cuenta", id_cuentabancaria)
      .into(tipo);
  if (Fault fallo = bd.fault()) return fallo;
  if (bd.sqlcode() == 100) return {};
  return "La cuenta bancaria no se puede eliminar: la usa el tipo de documento \"" + tipo + "\".";
}

}  // namespace

w_cuentasbancarias::w_cuentasbancarias() : w_base_1_entidad("Cuentas bancarias", "dw_cuentasbancarias") {
  wf_registrar_entidad("la cuenta bancaria", "nombre");
  wf_campo_llave("id_cuentabancaria");
  wf_campo_protegido("cuentabancaria");
  wf_campos_con_historia(
      {{{"idf_cuenta_contable"}, R"(
          SELECT d.id_documento_contable FROM documentos t
            JOIN documentos_contables d ON d.idf_documento = t.id_documento
           WHERE t.idf_cuentabancaria = :id_cuentabancaria)"}},
      "Una cuenta bancaria nueva, con sus propios tipos de documento, los deja como están.");
  dw_1.before_deletion = revisar_que_nadie_la_use;
}

void w_cuentasbancarias::wf_llenar_listas() {
  dw_1.fill_optional_list("idf_cuenta_contable", empresa.id(), f_mascara_para_string(empresa.mascara()),
                          empresa.niveles());
}
