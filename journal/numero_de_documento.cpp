// Looks for numbers in the documents of a company.
#include "journal/numero_de_documento.h"

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"
#include "runtime/database/patience.h"
#include "runtime/values/functions.h"

namespace {

// The documents that have a number which `este` type of document shares with them. The company's own invoices
// are unique, other numbers for each party, and what leaves the bank within its type, whoever gets it: a
// deposit slip may pay for several customers, and a debit note may have a cheque's number.
constexpr const char* con_el_numero = R"(
      FROM documentos_contables d JOIN documentos t ON t.id_documento = d.idf_documento || ''
     WHERE d.numero = :numero AND COALESCE(d.serie, '') = :serie AND t.idf_empresa = este.idf_empresa
       AND d.id_documento_contable <> :nuevo
       AND (:propios = 'S' OR d.idf_nit = :nit
            OR (t.id_documento = este.id_documento AND COALESCE(este.forma_que_afecta_iva, '0') = '0'
                AND este.idf_cuentabancaria IS NOT NULL AND este.signo_contable < 0)))";

}  // namespace

// ---- the next one

void NumeroDeDocumento::seguir_a(const Text& numero) {
  siguiente_ = is_number(numero) ? Text(integer(Number(numero)) + 1) : Text(null);
}

void NumeroDeDocumento::liberar(const Text& numero) {
  if (is_number(numero) && integer(Number(numero)) + 1 == Number(siguiente_))
    siguiente_ = integer(Number(numero));
}

// An invoice and its credit note may have the same one, about which nobody is asked then.
Text NumeroDeDocumento::siguiente() {
  if (siguiente_.is_null()) seguir_a(f_ultimo_numero_documento(documento_.get(1, "idf_documento")));
  if (siguiente_.is_null()) return null;
  const Text libre = buscar(QString(R"(
      EXECUTE BLOCK (numero VARCHAR(20) = :numero, serie VARCHAR(10) = :serie, nuevo VARCHAR(32) = :nuevo,
                     propios VARCHAR(1) = :propios, nit VARCHAR(20) = :nit, tipo VARCHAR(32) = :tipo)
            RETURNS (libre VARCHAR(20)) AS
      BEGIN
        WHILE (EXISTS (SELECT 1 FROM documentos este WHERE este.id_documento = :tipo AND EXISTS (SELECT 1)") +
                                con_el_numero + R"(
                          AND t.forma_que_afecta_iva = este.forma_que_afecta_iva))) DO
          numero = CAST(numero AS BIGINT) + 1;
        libre = numero;
        SUSPEND;
      END)",
                            siguiente_);
  if (libre == "") return null;
  siguiente_ = libre;
  if (se_repite(libre)) permitir();
  return libre;
}

// ---- one that others have

bool NumeroDeDocumento::se_repite(const Text& numero) { return hay_otros(numero, ""); }

bool NumeroDeDocumento::esta_tomado() {
  if (es_el_guardado()) return false;
  bool esta_tomado = false;
  with_patience(conexionbd.of_bd(),
                [&] { esta_tomado = hay_otros(coalesce(documento_.get(1, "numero"), ""), " WITH LOCK"); });
  return esta_tomado;
}

// Some types let the series and the party of a stored document be corrected.
bool NumeroDeDocumento::es_el_guardado() const {
  const auto sigue = [this](const char* campo) {
    return documento_.get(1, campo).same_as(documento_.original(1, campo));
  };
  return !is_new(documento_.status(1)) && sigue("serie") &&
         (sigue("nit") || forma::es_de_ventas(tipo_.get(1, "forma_que_afecta_iva")));
}

bool NumeroDeDocumento::hay_otros(const Text& numero, const char* bloqueo) {
  if (numero == "") return false;
  const Text otros = buscar(QString("SELECT (SELECT LIST(DISTINCT d.id_documento_contable)") + con_el_numero +
                                ") FROM documentos este WHERE este.id_documento = :tipo" + bloqueo,
                            numero);
  encontrados_ = documento_.get(1, "id_documento_contable") + ":" + otros;
  return otros != "" && encontrados_ != permitidos_;
}

// The document itself may have been stored when the connection was lost. It isn't another one.
Text NumeroDeDocumento::buscar(const QString& sql, const Text& numero) const {
  const Text propios = forma::es_de_ventas(tipo_.get(1, "forma_que_afecta_iva")) ? "S" : "N";
  return coalesce(conexionbd.of_bd()
                      .select(sql, numero, coalesce(documento_.get(1, "serie"), ""),
                              documento_.get(1, "id_documento_contable"), propios, documento_.get(1, "nit"),
                              documento_.get(1, "idf_documento"))
                      .value_or(""),
                  "");
}
