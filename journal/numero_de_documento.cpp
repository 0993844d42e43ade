// Looks for numbers in the documents of a company.
#include "journal/numero_de_documento.h"

#include <QRegularExpression>

#include "app/conexiones.h"
#include "common/documentos.h"
#include "common/documentos_repetidos.h"
#include "runtime/database/retry.h"
#include "runtime/values/functions.h"

namespace {

// An SQL condition: whether a type and `otro`, the type of the new document, write cheques on the same bank
// account. It also compares the company, because the table has an index only for that.
QString emite_cheques_del_mismo_banco(const char* tipo) {
  return QString(
             "(%1.idf_empresa = otro.idf_empresa AND %1.idf_cuentabancaria = otro.idf_cuentabancaria "
             "AND MAXVALUE(%1.signo_contable, otro.signo_contable) < 0 "
             "AND '0' NOT IN (%1.usa_librado, otro.usa_librado) "
             "AND '00' = COALESCE(%1.forma_que_afecta_iva, '0') || COALESCE(otro.forma_que_afecta_iva, '0'))")
      .arg(tipo);
}

// An SQL condition: whether several types that write cheques on the same bank account have documents with
// this number.
QString lo_tienen_varios(const char* numero) {
  return QString(R"(
        1 < (SELECT COUNT(DISTINCT cheque.idf_documento) FROM documentos suyo
               JOIN documentos_contables cheque ON cheque.idf_documento = suyo.id_documento
                                               AND %1 = suyo.id_documento || ' ' || %2
              WHERE %3))")
      .arg(condicion::tipo_y_numero("cheque"), numero, emite_cheques_del_mismo_banco("suyo"));
}

// Returns the FROM and WHERE of a query for other documents with this number. `tipos` is an SQL condition
// that chooses the document types to search: it compares a type `t` with `otro`, the type of the new
// document.
QString con_el_numero(const char* numero, const char* de_otro_modo, const QString& tipos) {
  return QString(R"(
      FROM documentos otro
      JOIN documentos t           ON t.idf_empresa = otro.idf_empresa
      JOIN documentos_contables d ON %1
     WHERE d.id_documento_contable <> :nuevo AND otro.id_documento = :tipo AND %2)")
      .arg(condicion::tiene_ese_numero("d", "t.id_documento", numero, de_otro_modo), tipos);
}

// The other spelling of the same number: "A-15" without a series for the series "A" and the number 15, and
// the reverse.
Text de_otro_modo(const Text& serie, const Text& numero) {
  if (serie != "") return numero_comparable("", serie + "-" + numero);
  static const QRegularExpression con_su_serie("^(.*\\D)(\\d+)$");
  const auto partes = con_su_serie.match(numero.text());
  return partes.hasMatch() ? numero_comparable(partes.captured(1), partes.captured(2)) : Text(null);
}

// Whether the number consists of digits and isn't 0, so that the next number can be counted from it.
bool es_un_numero(const Text& numero) {
  return match(numero, "^[0-9]*[1-9][0-9]*$").is_true() && len(numero) <= 18;
}

}  // namespace

// ---- the next number

void NumeroDeDocumento::seguir_a(const Text& numero) {
  dado_ = null;  // once a document is stored, the program never replaces its number
  if (es_un_numero(numero)) ultimo() = numero;
}

bool NumeroDeDocumento::fue_dado(const Text& numero) const {
  return documento_.get("id_documento_contable") + ":" + numero == dado_;
}

// Searches only documents of types that are numbered together. An invoice and its credit note, for example,
// may have the same number, and the user isn't asked about it.
Text NumeroDeDocumento::siguiente() {
  const Text tipo = documento_.get("idf_documento"), serie = coalesce(documento_.get("serie"), "");
  const Text desde = ultimo() != "" ? ultimo() : Text(f_ultimo_numero_documento(tipo, serie));
  if (!es_un_numero(desde)) return null;
  const QString primero_libre =
      QString(R"(
      EXECUTE BLOCK (desde BIGINT = :desde, serie VARCHAR(40) = :serie, junta VARCHAR(40) = :junta,
                     nuevo VARCHAR(32) = :nuevo, tipo VARCHAR(32) = :tipo)
            RETURNS (libre BIGINT) AS
      BEGIN
        libre = desde;
        WHILE (EXISTS (SELECT 1 %1)) DO libre = libre + 1;
        SUSPEND;
      END)")
          .arg(con_el_numero(":serie || :libre", ":junta || :libre", condicion::se_numeran_juntos));
  const Text id = documento_.get("id_documento_contable");
  const Text libre =
      conexionbd.of_bd()
          .select(primero_libre, desde, en_su_serie(""), numero_comparable("", serie + "-"), id, tipo)
          .value_or(null);
  if (!libre.is_null()) dado_ = id + ":" + libre;  // if the read fails, the number given before stays valid
  return libre;
}

// ---- numbers that other documents have

bool NumeroDeDocumento::es_ninguno(const Text& numero) {
  static const QRegularExpression ninguno("^(s\\W*n\\W*|[0\\W]*)$",
                                          QRegularExpression::CaseInsensitiveOption);
  return numero.text().contains(ninguno);
}

// Locks one row of the table `documentos`, so that two workstations can't store the same number at once.
// Types that share their numbers or may share a chequebook lock the same row: that of the first type.
bool NumeroDeDocumento::esta_tomado() {
  const Text numero = coalesce(documento_.get("numero"), "");
  if (es_ninguno(numero) || conserva_su_numero()) return false;
  Connection& bd = conexionbd.of_bd();
  retry_while_locked(bd, [&] {
    bd.select(QString("SELECT id_documento FROM documentos WHERE id_documento = "
                      "(SELECT MIN(t.id_documento) FROM documentos otro "
                      "JOIN documentos t ON t.idf_empresa = otro.idf_empresa "
                      "WHERE otro.id_documento = :tipo AND (%1 OR %2)) WITH LOCK")
                  .arg(condicion::se_numeran_juntos, emite_cheques_del_mismo_banco("t")),
              documento_.get("idf_documento"));
  });
  return !bd.fault() && se_repite(numero);
}

// Whether the document is already stored with this number, so that no check is needed. But if the user has
// changed the series, the number needs a check. The same is true for the NIT if the customer or supplier
// numbers these documents.
bool NumeroDeDocumento::conserva_su_numero() const {
  return documento_.esta_guardado() && documento_.sigue_igual("serie") &&
         (documento_.sigue_igual("nit") || lo_da_la_empresa());
}

// Whether the company itself numbers these documents, so that each number may be used only once. True for
// sales, and for payments from the company's banks. False for deposits: one deposit slip may contain the
// payments of several customers, and is then entered once for each of them, with the same number.
bool NumeroDeDocumento::lo_da_la_empresa() const {
  const bool sale_del_banco =
      !documento_.del_tipo("cuenta_bancaria").is_null() && documento_.del_tipo("signo_contable") == -1;
  return documento_.es_de_ventas() || (sale_del_banco && !documento_.lleva_iva());
}

// Reversed documents don't count, because they are entered again with the same number. Neither does this
// document itself, which may have been stored although the connection was lost.
bool NumeroDeDocumento::se_repite(const Text& numero) {
  if (es_ninguno(numero)) return false;
  const QString otros =
      "SELECT LIST(DISTINCT d.id_documento_contable)" +
      con_el_numero(":numero", ":de_otro_modo",
                    QString("(%1 OR (%2 AND NOT (%3 AND %4)))")
                        .arg(condicion::se_numeran_juntos, emite_cheques_del_mismo_banco("t"),
                             lo_tienen_varios(":anterior"), lo_tienen_varios(":el_de_antes"))) +
      " AND d.idf_documento_anulacion IS NULL AND (d.idf_nit = :nit OR :es_unico = 'S')";
  const Text id = documento_.get("id_documento_contable"), serie = coalesce(documento_.get("serie"), "");
  const Text es_unico = fue_dado(numero) || lo_da_la_empresa() ? "S" : "N";
  const Number este = es_un_numero(numero) ? Number(numero) : Number(null);
  const Text encontrados = conexionbd.of_bd()
                               .select(otros, en_su_serie(numero), de_otro_modo(serie, numero), id,
                                       documento_.get("idf_documento"), en_su_serie(este - 1),
                                       en_su_serie(este - 2), documento_.get("nit"), es_unico)
                               .value_or(null);
  encontrados_ = id + ":" + coalesce(encontrados, "");
  return !encontrados.is_null() && encontrados_ != permitidos_;
}

Text NumeroDeDocumento::cuales() const {
  const QStringList ids = encontrados_.text().section(u':', 1).split(u',');
  const Text uno = documento_en_palabras(ids.front());
  return ids.size() == 1 ? uno : Text(uno + " y " + Text(int(ids.size()) - 1) + " más");
}

Text NumeroDeDocumento::en_su_serie(const Text& numero) const {
  return numero_comparable(documento_.get("serie"), numero);
}
