// Checks the ledger accounts of bank accounts, and updates the document types that use them.
#include "catalogs/banks/w_cuentasbancarias.h"

#include "app/conexiones.h"
#include "common/mascaras.h"
#include "common/messagebox.h"
#include "common/salvar.h"
#include "common/usos.h"
#include "runtime/database/retry.h"

// Edits bank accounts, and keeps the document types in step when one of them moves to another
// ledger account. The base class calls the overrides. wf_confirmar only reads and asks, and
// wf_antes_de_salvar then does the update it announced. Both take the old ledger account from the
// row's original value and the new one from its current value, so they must run while the row
// still holds both.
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

// Warns if two bank accounts share a ledger account, because their reconciliations wouldn't balance. Also
// says which document types move to the new ledger account: otherwise the ledger wouldn't match the
// reconciliation.
bool w_cuentasbancarias::wf_confirmar() {
  const Name contable = "idf_cuenta_contable";
  QStringList avisos;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const Value nueva = dw_1.get(fila, contable);
    const bool es_nuevo = dw_1.status(fila) == RowStatus::NewModified;
    // A new row is checked as soon as it has a ledger account, an existing one only if that
    // account has changed.
    if (nueva.is_null() || (!es_nuevo && !wf_cambio(fila, contable))) continue;
    const Text nombre = wf_nombre_de_fila(listas().front(), fila);
    // The search also finds the row itself, which is skipped. If rows 1 and 2 both change to the
    // same account, each warns about the other.
    for (const int otra : dw_1.find_all(contable, nueva))
      if (otra != fila)
        avisos << "\"" + wf_nombre_de_fila(listas().front(), otra).text() +
                      "\" ya tiene la cuenta contable de \"" + nombre.text() +
                      "\": sus conciliaciones no cuadrarían.";
    // No stored document type can refer to a bank account that isn't saved yet.
    if (es_nuevo) continue;
    Connection& bd = conexionbd.of_bd();
    // Only types that still post to the old account count. If the bank account moves from ledger
    // account 10 to 20, a type on 10 is listed and one on 12 is not. Without matches the list is
    // null, which adds no notice.
    const Text tipos =
        bd.select(
              "SELECT LIST('\"' || COALESCE(nombre, abreviatura) || '\"', ', ') FROM documentos "
              "WHERE idf_cuentabancaria = :banco AND idf_cuenta_contable_docto = :cuenta",
              dw_1.get(fila, "id_cuentabancaria"), dw_1.original(fila, contable))
            .value_or(null);
    if (deshacer_si_fallo(bd.fault())) return false;
    if (!tipos.is_null())
      avisos << "El total de estos tipos de documentos pasa con \"" + nombre.text() +
                    "\" a su nueva cuenta contable: " + tipos.text() + ".";
  }
  return avisos.isEmpty() || confirmar_lo_inusual("Confirmación", Text(avisos.join("\r\n\r\n")) +
                                                                      "\r\n\r\n¿Desea salvar el cambio?");
}

Fault w_cuentasbancarias::wf_antes_de_salvar() {
  const Name contable = "idf_cuenta_contable";
  Connection& bd = conexionbd.of_bd();
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    // If the ledger account was cleared, the document types keep the old one.
    if (!wf_cambio(fila, contable) || dw_1.get(fila, contable).is_null()) continue;
    // The condition on the bank account matters when two of them swap ledger accounts 10 and 20:
    // the second update would otherwise move back the types that the first had just moved.
    retry_while_locked(bd, [&] {
      (void)bd.execute(
          "UPDATE documentos SET idf_cuenta_contable_docto = :nueva "
          "WHERE idf_cuentabancaria = :banco AND idf_cuenta_contable_docto = :anterior",
          dw_1.get(fila, contable), dw_1.get(fila, "id_cuentabancaria"), dw_1.original(fila, contable));
    });
    if (Fault fallo = bd.fault()) return fallo;
  }
  return {};
}
