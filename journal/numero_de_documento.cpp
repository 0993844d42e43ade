// Looks for numbers in the documents of a company.
#include "journal/numero_de_documento.h"

#include <QRegularExpression>

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"
#include "common/documentos_repetidos.h"
#include "journal/chequera.h"
#include "runtime/database/patience.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

namespace {

// The types that are numbered together.
const QString de_su_numeracion = QString(R"(
       (t.id_documento = otro.id_documento OR %1
        OR (t.forma_que_afecta_iva = otro.forma_que_afecta_iva AND otro.forma_que_afecta_iva <> '0')))")
                                     .arg(condicion::comparten_chequera());

// The documents of the company that have a number, beside the one that gets it as one of `otro` type. Its
// series may stand apart or with it: E 8000 is "E-8000", but 1 15 isn't 115.
QString con_el_numero() {
  return QString(R"(
      FROM documentos_contables d JOIN documentos t ON t.id_documento = d.idf_documento || ''
     WHERE %1 IN (:numero, :de_otro_modo) AND t.idf_empresa = otro.idf_empresa
       AND (%1 = :numero OR d.serie <> '' OR d.numero SIMILAR TO '%[^0-9]%')
       AND d.id_documento_contable <> :nuevo AND POSITION(',' || t.id_documento || ',' IN :aparte) = 0 AND )")
      .arg(condicion::numero_comparable("d"));
}

// Those about which one is asked. The company's own invoices are unique, other numbers for each party, and
// what leaves the bank within its type or chequebook, whoever gets it: a deposit slip may pay for several
// customers, and a debit note may have a cheque's number. The cheques of a type go on in the one that has
// taken its place. What was reversed is entered anew.
QString que_no_se_repiten() {
  return condicion::puede_ser_el_mismo() + " AND d.idf_documento_anulacion IS NULL AND ((" +
         Definition::piece("es_de_ventas otro") + " AND " + Definition::piece("es_de_ventas t") +
         ") OR d.idf_nit = :nit OR " + condicion::comparten_chequera() + " OR (" +
         condicion::pagan_del_mismo_banco() + " AND (t.id_documento = otro.id_documento OR t.activo = 'N')))";
}

// The series that stands before a number, or apart from it, is written the other way.
Text de_otro_modo(const Text& serie, const Text& numero) {
  if (serie != "") return numero_comparable("", serie + "-" + numero);
  static const QRegularExpression con_su_serie("^(.*\\D)(\\d+)$");
  const auto partes = con_su_serie.match(numero.text());
  return partes.hasMatch() ? numero_comparable(partes.captured(1), partes.captured(2)) : Text(null);
}

bool es_de_digitos(const Text& numero) { return match(numero, "^[0-9]+$").is_true() && len(numero) <= 18; }

}  // namespace

// ---- the next one

// Nothing follows a number with letters, or none.
void NumeroDeDocumento::seguir_a(const Text& numero) {
  dado_ = null;
  if (es_de_digitos(numero)) guardados_[en_su_serie("").text()].push_back(numero);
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
  for (std::vector<Text>& numeros = guardados_[en_su_serie("").text()]; !numeros.empty();
       numeros.pop_back()) {
    const bool sigue_ahi =
        bd.select("SELECT FIRST 1 1 FROM documentos_contables d WHERE " + condicion::numero_comparable("d") +
                      " = :numero AND d.idf_documento || '' = :tipo",
                  en_su_serie(numeros.back()), tipo)
            .value_or(0) == 1;
    if (sigue_ahi) return numeros.back();
    if (bd.fault()) return null;
  }
  const Text propio = f_ultimo_numero_documento(tipo);
  if (bd.fault()) return null;
  return es_de_un_banco() ? ultimo_de_la_chequera(tipo, en_su_serie(""), propio) : propio;
}

// Nothing else has a chequebook, and each key in the header would wait for one more answer.
bool NumeroDeDocumento::es_de_un_banco() const { return !documento_.del_tipo("cuenta_bancaria").is_null(); }

Text NumeroDeDocumento::los_de_aparte(const Number& hasta) const {
  return es_de_un_banco() ? numerados_aparte(documento_.get("idf_documento"), en_su_serie(""), hasta) : "";
}

// An invoice and its credit note may have the same one, about which nobody is asked then.
Text NumeroDeDocumento::siguiente() {
  const Text anterior = ultimo();
  if (anterior.is_null()) return null;
  const Text aparte = los_de_aparte(Number(anterior) + 1);
  if (aparte.is_null()) return null;
  const QString primero_libre = QString(R"(
      EXECUTE BLOCK (ultimo BIGINT = :ultimo, serie VARCHAR(40) = :serie, junta VARCHAR(40) = :junta,
                     nuevo VARCHAR(32) = :nuevo, tipo VARCHAR(32) = :tipo, aparte VARCHAR(8000) = :aparte)
            RETURNS (libre BIGINT) AS
        DECLARE numero VARCHAR(60);
        DECLARE de_otro_modo VARCHAR(60);
        DECLARE esta_tomado BOOLEAN = TRUE;
      BEGIN
        libre = ultimo;
        WHILE (esta_tomado) DO
        BEGIN
          libre = libre + 1;
          numero = serie || libre;
          de_otro_modo = junta || libre;
          esta_tomado = EXISTS (SELECT 1 FROM documentos otro
                                 WHERE otro.id_documento = :tipo AND EXISTS (SELECT 1 %1 %2));
        END
        SUSPEND;
      END)")
                                    .arg(con_el_numero(), de_su_numeracion);
  const Text id = documento_.get("id_documento_contable"), serie = coalesce(documento_.get("serie"), "");
  const Text libre = conexionbd.of_bd()
                         .select(primero_libre, anterior, en_su_serie(""), numero_comparable("", serie + "-"),
                                 id, documento_.get("idf_documento"), aparte)
                         .value_or(null);
  if (!libre.is_null()) dado_ = id + ":" + libre;  // after a fault it keeps the one that it was given
  return libre;
}

// ---- one that others have

bool NumeroDeDocumento::es_ninguno(const Text& numero) {
  static const QRegularExpression ninguno("^(s\\W*n\\W*|[0\\W]*)$",
                                          QRegularExpression::CaseInsensitiveOption);
  return numero.text().contains(ninguno);
}

// Types that are numbered together wait at the first one of them.
bool NumeroDeDocumento::esta_tomado() {
  const Text numero = coalesce(documento_.get("numero"), "");
  if (es_ninguno(numero) || es_el_guardado()) return false;
  Connection& bd = conexionbd.of_bd();
  with_patience(bd, [&] {
    bd.select(QString("SELECT id_documento FROM documentos WHERE id_documento = "
                      "(SELECT MIN(t.id_documento) FROM documentos otro "
                      "JOIN documentos t ON t.idf_empresa = otro.idf_empresa "
                      "WHERE otro.id_documento = :tipo AND ") +
                  de_su_numeracion + ") WITH LOCK",
              documento_.get("idf_documento"));
  });
  return !bd.fault() && se_repite(numero);
}

// Some types let the series and the party of a stored document be corrected.
bool NumeroDeDocumento::es_el_guardado() const {
  return documento_.esta_guardado() && documento_.sigue_igual("serie") &&
         (documento_.sigue_igual("nit") || documento_.es_de_ventas());
}

// Nobody has chosen the number that * gives: he is asked where those that are numbered with it have it, and
// nowhere else. The document itself may have been stored when the connection was lost. It isn't another one.
bool NumeroDeDocumento::se_repite(const Text& numero) {
  if (es_ninguno(numero)) return false;
  const Text aparte = los_de_aparte(es_de_digitos(numero) ? Number(numero) : Number(null));
  if (aparte.is_null()) return false;
  const QString otros = "SELECT (SELECT LIST(DISTINCT d.id_documento_contable)" + con_el_numero() +
                        "IIF(:es_dado = 'S', " + de_su_numeracion + ", " + que_no_se_repiten() +
                        ")) FROM documentos otro WHERE otro.id_documento = :tipo";
  const Text id = documento_.get("id_documento_contable"), serie = coalesce(documento_.get("serie"), "");
  const Text encontrados =
      conexionbd.of_bd()
          .select(otros, en_su_serie(numero), de_otro_modo(serie, numero), id, aparte,
                  fue_dado(numero) ? "S" : "N", documento_.get("nit"), documento_.get("idf_documento"))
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
