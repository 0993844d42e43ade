// Looks for numbers in the documents of a company.
#include "journal/numero_de_documento.h"

#include "app/conexiones.h"
#include "common/documentos.h"
#include "runtime/database/patience.h"
#include "runtime/values/functions.h"

namespace {

// The documents of the company that have a number, beside the one that gets it as one of `este` type.
constexpr const char* con_el_numero = R"(
      FROM documentos_contables d JOIN documentos t ON t.id_documento = d.idf_documento || ''
     WHERE d.numero = :numero AND COALESCE(d.serie, '') = :serie AND t.idf_empresa = este.idf_empresa
       AND d.id_documento_contable <> :nuevo AND )";

// Those of the types that are numbered together.
constexpr const char* de_su_numeracion = R"(
       (t.id_documento = este.id_documento
        OR (t.forma_que_afecta_iva = este.forma_que_afecta_iva AND este.forma_que_afecta_iva <> '0')))";

// Those about which one is asked. The company's own invoices are unique, other numbers for each party, and
// what leaves the bank within its type, whoever gets it: a deposit slip may pay for several customers, and a
// debit note may have a cheque's number. The cheques of a type go on in the one that has taken its place.
constexpr const char* que_no_se_repiten = R"(
       (:propios = 'S' OR d.idf_nit = :nit
        OR ((t.id_documento = este.id_documento
             OR (t.activo = 'N' AND t.idf_cuentabancaria = este.idf_cuentabancaria AND t.signo_contable < 0
                 AND COALESCE(t.forma_que_afecta_iva, '0') = '0'))
            AND COALESCE(este.forma_que_afecta_iva, '0') = '0'
            AND este.idf_cuentabancaria IS NOT NULL AND este.signo_contable < 0)))";

}  // namespace

// ---- the next one

void NumeroDeDocumento::seguir_a(const Text& numero) {
  dado_ = null;
  guardados_[serie().text()].push_back(numero);
}

void NumeroDeDocumento::olvidar() {
  dado_ = null;
  guardados_.clear();
}

bool NumeroDeDocumento::fue_dado(const Text& numero) const {
  return documento_.get("id_documento_contable") + ":" + numero == dado_;
}

// Whoever deletes a document, here or elsewhere, enters it anew with its number. Each series goes on by
// itself.
Text NumeroDeDocumento::ultimo() {
  Connection& bd = conexionbd.of_bd();
  const Text tipo = documento_.get("idf_documento");
  for (std::vector<Text>& numeros = guardados_[serie().text()]; !numeros.empty(); numeros.pop_back()) {
    const Text ultimo = bd.select(
                              "SELECT FIRST 1 numero FROM documentos_contables WHERE numero = :numero "
                              "AND numero SIMILAR TO '[0-9]{1,18}' AND COALESCE(serie, '') = :serie "
                              "AND idf_documento || '' = :tipo",
                              numeros.back(), serie(), tipo)
                            .value_or(null);
    if (!ultimo.is_null() || bd.fault()) return ultimo;
  }
  return f_ultimo_numero_documento(tipo);
}

// An invoice and its credit note may have the same one, about which nobody is asked then.
Text NumeroDeDocumento::siguiente() {
  const Text anterior = ultimo();
  if (anterior.is_null()) return null;
  const Text id = documento_.get("id_documento_contable");
  const Text libre = conexionbd.of_bd()
                         .select(QString(R"(
                  EXECUTE BLOCK (numero VARCHAR(20) = :numero, serie VARCHAR(10) = :serie,
                                 nuevo VARCHAR(32) = :nuevo, tipo VARCHAR(32) = :tipo)
                        RETURNS (libre VARCHAR(20)) AS
                  BEGIN
                    WHILE (EXISTS (SELECT 1 FROM documentos este WHERE este.id_documento = :tipo
                                      AND EXISTS (SELECT 1)") +
                                     con_el_numero + de_su_numeracion + R"())) DO
                      numero = CAST(numero AS BIGINT) + 1;
                    libre = numero;
                    SUSPEND;
                  END)",
                                 integer(Number(anterior)) + 1, serie(), id, documento_.get("idf_documento"))
                         .value_or(null);
  dado_ = id + ":" + libre;
  return libre;
}

// ---- one that others have

bool NumeroDeDocumento::se_repite(const Text& numero) { return hay_otros(numero, ""); }

bool NumeroDeDocumento::esta_tomado() {
  if (es_el_guardado()) return false;
  bool esta_tomado = false;
  with_patience(conexionbd.of_bd(),
                [&] { esta_tomado = hay_otros(coalesce(documento_.get("numero"), ""), " WITH LOCK"); });
  return esta_tomado;
}

// Some types let the series and the party of a stored document be corrected.
bool NumeroDeDocumento::es_el_guardado() const {
  return documento_.esta_guardado() && documento_.sigue_igual("serie") &&
         (documento_.sigue_igual("nit") || documento_.es_de_ventas());
}

// Nobody has chosen the number that * gives: he is asked where those that are numbered with it have it, and
// nowhere else. The document itself may have been stored when the connection was lost. It isn't another one.
bool NumeroDeDocumento::hay_otros(const Text& numero, const char* bloqueo) {
  if (numero == "") return false;
  const Text id = documento_.get("id_documento_contable");
  const QString otros = QString("SELECT (SELECT LIST(DISTINCT d.id_documento_contable)") + con_el_numero +
                        "IIF(:es_dado = 'S', " + de_su_numeracion + ", " + que_no_se_repiten +
                        ")) FROM documentos este WHERE este.id_documento = :tipo" + bloqueo;
  const bool son_propios = documento_.es_de_ventas();
  const Text encontrados =
      conexionbd.of_bd()
          .select(otros, numero, serie(), id, fue_dado(numero) ? "S" : "N", son_propios ? "S" : "N",
                  documento_.get("nit"), documento_.get("idf_documento"))
          .value_or(null);
  encontrados_ = id + ":" + coalesce(encontrados, "");
  return !encontrados.is_null() && encontrados_ != permitidos_;
}

Text NumeroDeDocumento::serie() const { return coalesce(documento_.get("serie"), ""); }
