// Tells by their numbers which types of a bank account write from one chequebook.
#include "journal/chequera.h"

#include "app/conexiones.h"
#include "common/documentos.h"
#include "common/documentos_repetidos.h"
#include "runtime/values/functions.h"

QString condicion::pagan_del_mismo_banco() {
  return R"(
       (t.idf_cuentabancaria = otro.idf_cuentabancaria AND t.signo_contable < 0 AND otro.signo_contable < 0
        AND COALESCE(t.forma_que_afecta_iva, '0') = '0' AND COALESCE(otro.forma_que_afecta_iva, '0') = '0'))";
}

QString condicion::comparten_chequera() {
  return "(" + pagan_del_mismo_banco() +
         " AND '0' NOT IN (COALESCE(t.usa_librado, '0'), COALESCE(otro.usa_librado, '0')))";
}

// What the hundred numbers up to `hasta` tell of two types, from where both have begun. Each is a row `n`,
// with 1 for the types that have it, and how many `t` has in all.
static QString los_cercanos(const char* dicen, const char* hasta = ":hasta") {
  return QString(R"(
       (WITH RECURSIVE
          cercanos AS (SELECT CAST(%3 AS BIGINT) n, 1 cuantos FROM rdb$database
                        UNION ALL SELECT n - 1, cuantos + 1 FROM cercanos WHERE cuantos < 100),
          usados AS (SELECT n, MAX(IIF(d.idf_documento = t.id_documento, 1, 0)) uno,
                            MAX(IIF(d.idf_documento = otro.id_documento, 1, 0)) el_otro
                       FROM cercanos JOIN documentos_contables d ON %1 = :serie || n
                      WHERE d.idf_documento || '' IN (t.id_documento, otro.id_documento) GROUP BY n),
          ambos AS (SELECT n, uno, el_otro, SUM(uno) OVER () de_uno,
                           MAXVALUE(MIN(IIF(uno = 1, n, NULL)) OVER (),
                                    MIN(IIF(el_otro = 1, n, NULL)) OVER ()) desde
                      FROM usados)
        SELECT %2 FROM ambos WHERE n >= desde))")
      .arg(condicion::numero_comparable("d"), dicen, hasta);
}

// Whether they take turns, as in one chequebook: few are in both, such as a cheque for two payments.
// Transfers are numbered apart. Null where nothing tells: only one of them has any there, or the last five
// are all its own.
static QString se_turnan() {
  return los_cercanos(
      "IIF(MINVALUE(SUM(uno), SUM(el_otro)) = 0 AND COUNT(*) >= 5, NULL, "
      "2 * SUM(uno * el_otro) < MAXVALUE(1, MINVALUE(SUM(uno), SUM(el_otro))))");
}

// A type that was copied from another company may still name its bank.
static QString los_otros(const QString& con) {
  return " FROM documentos otro JOIN documentos t ON t.idf_empresa = otro.idf_empresa "
         "AND t.id_documento <> otro.id_documento AND " +
         con + " WHERE otro.id_documento = :tipo AND ";
}

Text numerados_aparte(const Text& tipo, const Text& serie, const Number& hasta) {
  return conexionbd.of_bd()
      .select("SELECT COALESCE(',' || LIST(t.id_documento) || ',', '')" +
                  los_otros(condicion::pagan_del_mismo_banco()) + "NOT " + se_turnan(),
              tipo, hasta, serie)
      .value_or(null);
}

// Another type may have begun the next chequebook, or the only one. A new type that finds several can't know
// which is its own, and a single number there may have been a transfer's by mistake.
Text ultimo_de_la_chequera(const Text& tipo, const Text& serie, const Text& propio) {
  Connection& bd = conexionbd.of_bd();
  Text ultimo = propio, otro;
  Number cercanos;
  auto otros = bd.cursor("SELECT t.id_documento, " + los_cercanos("MAX(de_uno)", ":despues") +
                             los_otros(condicion::comparten_chequera()) +
                             "(CAST(:propio AS BIGINT) IS NULL OR " + se_turnan() + ")",
                         Number(propio) + 50, serie, tipo, propio, Number(propio) + 1);
  while (otros.fetch(otro, cercanos)) {
    const Number suyo = f_ultimo_numero_documento(otro);
    if (bd.fault() || (propio.is_null() && abs(suyo - Number(ultimo)) > 100)) return null;
    if (cercanos == 1 && suyo - Number(propio) > 100) continue;
    if (ultimo.is_null() || suyo > Number(ultimo)) ultimo = suyo;
  }
  return bd.fault() ? Text(null) : ultimo;
}
