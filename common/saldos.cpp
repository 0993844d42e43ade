// Adds up balances on the main connection.
#include "common/saldos.h"

#include <algorithm>
#include <set>

#include "app/conexiones.h"
#include "common/periodos.h"
#include "runtime/database/faults.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

namespace {

// Which stored balances and which entries are added up.
struct Origen {
  Text ultimo_cerrado;         // the sum begins with the stored balances of this closed month
  Text empresa, desde, hasta;  // the sum also contains the entries from month `desde` to `hasta`
  Number documentos;           // roughly how many documents are added up
  AsientosDeCierre cierres = AsientosDeCierre::Cuentan;
};

Origen origen(const std::vector<MesFiscal>& meses) {
  Origen origen;
  for (const MesFiscal& mes : meses) {
    origen.empresa = mes.idf_empresa;
    if (mes.cerrado && origen.desde == "") {
      origen.ultimo_cerrado = mes.id_periodo_mensual;
      continue;
    }
    if (origen.desde == "") origen.desde = mes.lugar;
    origen.hasta = mes.lugar;
    origen.documentos += mes.documentos;
  }
  return origen;
}

// A query for the journal lines of the months from `desde` to `hasta`. Its last column is 1 for each line.
constexpr const char* de_los_meses = R"(
                  SELECT d.idf_cuenta_contable, d.cantidad, 1
                    FROM periodos_anuales a
                    JOIN periodos_mensuales m    ON m.idf_periodo_anual = a.id_periodo_anual
                    JOIN documentos_contables dc ON dc.idf_periodo_mensual = m.id_periodo_mensual
                    JOIN detalles_de_diario d    ON d.idf_documento_contable = dc.id_documento_contable
                   WHERE a.idf_empresa = :empresa
                     AND %1 BETWEEN :desde AND :hasta)";

// A query that gives the same sums as `de_los_meses`: all journal lines, minus those of other months, of
// other companies and of no month. Subtracted lines have -1 in the last column. If this column adds up to 0,
// an account has no lines in these months, and `consulta` leaves it out.
constexpr const char* de_todos_menos_los_otros = R"(
                  SELECT idf_cuenta_contable, cantidad, 1 FROM detalles_de_diario
                   WHERE idf_documento_contable IS NOT NULL PLAN (detalles_de_diario NATURAL)
                   UNION ALL
                  SELECT d.idf_cuenta_contable, -d.cantidad, -1
                    FROM periodos_mensuales m
                    JOIN documentos_contables dc ON dc.idf_periodo_mensual = m.id_periodo_mensual
                    JOIN detalles_de_diario d    ON d.idf_documento_contable = dc.id_documento_contable
                   WHERE NOT EXISTS (SELECT 1 FROM periodos_anuales a
                                      WHERE a.id_periodo_anual = m.idf_periodo_anual
                                        AND a.idf_empresa = :empresa
                                        AND %1 BETWEEN :desde AND :hasta)
                   UNION ALL
                  SELECT d.idf_cuenta_contable, -d.cantidad, -1
                    FROM documentos_contables dc
                    JOIN detalles_de_diario d    ON d.idf_documento_contable = dc.id_documento_contable
                   WHERE dc.idf_periodo_mensual IS NULL)";

// Returns the quicker of two queries. `de_los_meses` looks up the entries of each document, which takes about
// 8 µs per document. If the months contain most documents, it is quicker to read all entries and subtract
// those of the other months. But this needs a snapshot: otherwise a document that is saved meanwhile might be
// added and not subtracted.
QString asientos(const Origen& origen) {
  Connection& bd = conexionbd.of_bd();
  if (origen.cierres == AsientosDeCierre::NoCuentan)
    return de_los_meses + (" AND " + Definition::piece("no_es_de_cierre dc"));
  if (!bd.reads_snapshot()) return de_los_meses;
  // The number of all documents: the sum of the months' counters. Books from an archive may lack these
  // counters. Then the number comes from the index statistics, which hold it as a fraction: 0.001 for 1000
  // documents.
  const Value todos = bd.select(R"(
      SELECT MAXVALUE(COALESCE((SELECT SUM(sq_doctos_en_periodo) FROM periodos_mensuales), 0),
                      COALESCE(1 / NULLIF(rdb$statistics, 0), 0))
        FROM rdb$indices WHERE rdb$relation_name = 'DOCUMENTOS_CONTABLES' AND rdb$unique_flag = 1)")
                          .value_or(0);
  return origen.documentos * 5 > todos * 3 ? de_todos_menos_los_otros : de_los_meses;
}

// The query for the balances of the accounts; %1 is one of the two queries above. Account types from archives
// may have a class above 6 (expenses): they count as expenses, too.
constexpr const char* consulta = R"(
  SELECT c.id_cuenta_contable, c.cuenta, c.nombre, c.uso_de_la_cuenta, c.nivel_de_la_cuenta,
         c.es_cuenta_de_isr, c.idf_sucursal, MINVALUE(COALESCE(t.clasificacion, 1), 6), COALESCE(t.signo, 1),
         COALESCE(s.saldo, 0), IIF(%2, 'S', 'N')
    FROM (SELECT cuenta, SUM(saldo) saldo
            FROM (SELECT idf_cuenta_contable cuenta, saldo, 1 veces
                    FROM saldos_mensuales
                   WHERE idf_periodo_mensual = :ultimo_cerrado
                   UNION ALL %1)
           GROUP BY cuenta
          HAVING SUM(veces) > 0) s
    JOIN cuentas_contables c    ON c.id_cuenta_contable = s.cuenta AND c.idf_empresa = :empresa
    LEFT JOIN tipos_de_cuenta t ON t.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
   ORDER BY c.cuenta)";

// Corrects the classes of titles, which depend on the accounts below them. Usually `saldos` contains no
// titles, because few of them have entries of their own.
void clasificar_titulos(const Text& empresa, std::vector<SaldoDeCuenta>& saldos) {
  const auto es_titulo = [](const SaldoDeCuenta& s) { return s.uso_de_la_cuenta == "T"; };
  if (std::ranges::none_of(saldos, es_titulo)) return;
  const std::map<Text, Number> clases = clases_de_los_titulos(empresa);
  for (SaldoDeCuenta& s : saldos)
    if (const auto clase = clases.find(s.cuenta); es_titulo(s) && clase != clases.end())
      s.clasificacion = clase->second;
}

Fault leer(const Origen& de, std::vector<SaldoDeCuenta>& saldos, const Text& cuenta_inicial = null,
           const Text& cuenta_final = null) {
  Connection& bd = conexionbd.of_bd();
  saldos.clear();
  if (Fault fallo = bd.fault()) return fallo;
  if (de.empresa == "") return {};
  const QString sql =
      QString(consulta).arg(asientos(de).arg(sql_posicion_del_mes()), Definition::piece("es_efectivo c"));
  if (Fault fallo = bd.fault()) return fallo;
  SaldoDeCuenta s;
  for (auto c = bd.cursor(sql, de.ultimo_cerrado, de.empresa, de.desde, de.hasta);
       c.fetch(s.id_cuenta_contable, s.cuenta, s.nombre, s.uso_de_la_cuenta, s.nivel_de_la_cuenta,
               s.es_cuenta_de_isr, s.idf_sucursal, s.clasificacion, s.signo, s.saldo, s.es_efectivo);) {
    const bool fuera = s.cuenta < cuenta_inicial || s.cuenta > cuenta_final;  // a null limit excludes nothing
    if (!fuera) saldos.push_back(s);
  }
  clasificar_titulos(de.empresa, saldos);
  return bd.fault();
}

Origen antes_del_mes(const Text& id_periodo_mensual) {
  std::vector<MesFiscal> meses = meses_hasta(id_periodo_mensual);
  if (!meses.empty()) meses.pop_back();
  return origen(meses);
}

Saldos sumar(const Origen& de, const Text& cuenta_inicial = null, const Text& cuenta_final = null) {
  std::vector<SaldoDeCuenta> saldos;
  const Fault fallo = leer(de, saldos, cuenta_inicial, cuenta_final);
  if (!fallo) return saldos;
  report_fault("Error de base de datos", fallo.text());
  return std::nullopt;
}

// Unlike `origen()`, this takes the entries of all given months, even of closed ones, and no stored balances.
Origen movimiento(const std::vector<MesFiscal>& meses, AsientosDeCierre cierres) {
  Origen de;
  de.cierres = cierres;
  for (const MesFiscal& mes : meses) {
    if (de.desde == "") de.desde = mes.lugar;
    de.empresa = mes.idf_empresa;
    de.hasta = mes.lugar;
    de.documentos += mes.documentos;
  }
  return de;
}

std::vector<MesFiscal> del_ano_hasta(const Text& id_periodo_mensual) {
  std::vector<MesFiscal> meses = meses_hasta(id_periodo_mensual);
  if (meses.empty()) return meses;
  const Text ano = meses.back().ano;
  std::erase_if(meses, [&](const MesFiscal& mes) { return mes.ano != ano; });
  return meses;
}

Origen solo_el_mes(const Text& id_periodo_mensual, AsientosDeCierre cierres) {
  std::vector<MesFiscal> meses = meses_hasta(id_periodo_mensual);
  if (meses.size() > 1) meses.erase(meses.begin(), meses.end() - 1);
  return movimiento(meses, cierres);
}

}  // namespace

Saldos saldos_al_fin_del_mes(const Text& id_periodo_mensual, const Text& cuenta_inicial,
                             const Text& cuenta_final) {
  return sumar(origen(meses_hasta(id_periodo_mensual)), cuenta_inicial, cuenta_final);
}

Saldos saldos_al_inicio_del_mes(const Text& id_periodo_mensual, const Text& cuenta_inicial,
                                const Text& cuenta_final) {
  return sumar(antes_del_mes(id_periodo_mensual), cuenta_inicial, cuenta_final);
}

Saldos con_las_cuentas_sin_saldo(Saldos saldos, const Text& cuenta_inicial, const Text& cuenta_final) {
  if (!saldos) return saldos;
  std::set<Text> conocidas;
  for (const SaldoDeCuenta& s : *saldos) conocidas.insert(s.id_cuenta_contable);
  SaldoDeCuenta s;
  for (auto c = conexionbd.of_bd().cursor(QString(R"(
           SELECT id_cuenta_contable, cuenta, nombre, uso_de_la_cuenta, nivel_de_la_cuenta, IIF(%1, 'S', 'N')
             FROM cuentas_contables c
            WHERE idf_empresa = :empresa AND uso_de_la_cuenta = 'O'
              AND cuenta BETWEEN COALESCE(:inicial, cuenta) AND COALESCE(:final, cuenta))")
                                              .arg(Definition::piece("es_efectivo c")),
                                          gs_id_empresa, cuenta_inicial, cuenta_final);
       c.fetch(s.id_cuenta_contable, s.cuenta, s.nombre, s.uso_de_la_cuenta, s.nivel_de_la_cuenta,
               s.es_efectivo);)
    if (!conocidas.contains(s.id_cuenta_contable)) saldos->push_back(s);
  return saldos;
}

Text ultimo_mes_con_saldos(const Text& id_periodo_mensual) {
  return origen(meses_hasta(id_periodo_mensual)).ultimo_cerrado;
}

Saldos movimiento_del_mes(const Text& id_periodo_mensual, AsientosDeCierre cierres) {
  return sumar(solo_el_mes(id_periodo_mensual, cierres));
}

Saldos movimiento_del_ano_antes_del_mes(const Text& id_periodo_mensual, AsientosDeCierre cierres) {
  std::vector<MesFiscal> meses = del_ano_hasta(id_periodo_mensual);
  if (!meses.empty()) meses.pop_back();
  return sumar(movimiento(meses, cierres));
}

Fault leer_saldos_al_fin_del_mes(const Text& id_periodo_mensual, std::vector<SaldoDeCuenta>& saldos) {
  return leer(origen(meses_hasta(id_periodo_mensual)), saldos);
}

Fault leer_saldos_al_inicio_del_mes(const Text& id_periodo_mensual, std::vector<SaldoDeCuenta>& saldos) {
  return leer(antes_del_mes(id_periodo_mensual), saldos);
}

Fault leer_movimiento_del_mes(const Text& id_periodo_mensual, std::vector<SaldoDeCuenta>& movimiento) {
  return leer(solo_el_mes(id_periodo_mensual, AsientosDeCierre::Cuentan), movimiento);
}

Saldos con_la_utilidad_en_su_cuenta(Saldos saldos, const Text& cuenta) {
  if (!saldos) return saldos;
  SaldoDeCuenta utilidad;
  utilidad.cuenta = cuenta;
  utilidad.nombre = utilidad.cuenta.is_null() ? utilidad_sin_cuenta : "Utilidad del período";
  utilidad.uso_de_la_cuenta = "O";
  utilidad.nivel_de_la_cuenta = gi_niveles_nomenclatura;
  utilidad.clasificacion = 3;
  if (utilidad.cuenta.is_null()) utilidad.cuenta = QString(gs_mascara_empresa.text().count('#'), '9');
  for (const SaldoDeCuenta& s : *saldos)
    if (s.clasificacion > 3) utilidad.saldo += s.saldo;
  std::erase_if(*saldos, [](const SaldoDeCuenta& s) { return s.clasificacion > 3; });
  saldos->push_back(utilidad);
  return saldos;
}

Number f_saldo_cta_contable_periodo_mensual(const Text& as_id_cuenta_contable,
                                            const Number& al_periodo_serializado) {
  const Value saldo = conexionbd.of_bd()
                          .select(QString(R"(
      SELECT SUM(d.cantidad)
        FROM detalles_de_diario d
        JOIN documentos_contables dc ON dc.id_documento_contable = d.idf_documento_contable
        JOIN periodos_mensuales m    ON m.id_periodo_mensual = dc.idf_periodo_mensual
        JOIN periodos_anuales a      ON a.id_periodo_anual = m.idf_periodo_anual
       WHERE d.idf_cuenta_contable = :cuenta AND %1 <= :mes)")
                                      .arg(Definition::piece("clave_del_mes a m")),
                                  as_id_cuenta_contable, al_periodo_serializado)
                          .value_or(0);
  return coalesce(saldo, 0);
}

static Number saldo_anterior(const char* lado, const Text& empresa, const Text& nit, const Date& fecha) {
  const QString consulta =
      QString(
          "SELECT SUM(signo_%1 * importe_%1) FROM (%2) "
          "WHERE idf_nit = :nit AND fecha < :fecha AND idf_empresa = :empresa AND signo_%1 <> 0")
          .arg(lado, Definition::named("d_importes")->select);
  return coalesce(conexionbd.of_bd().select(consulta, nit, fecha, empresa).value_or(0), 0);
}

Number f_saldo_anterior_cxc(const Text& as_empresa, const Text& nit, const Date& adate_fecha) {
  return saldo_anterior("cxc", as_empresa, nit, adate_fecha);
}

Number f_saldo_anterior_cxp(const Text& as_empresa, const Text& as_nit, const Date& adate_fecha) {
  return saldo_anterior("cxp", as_empresa, as_nit, adate_fecha);
}

Number f_utilidad_periodo(const Text& as_id_empresa, const Text& as_id_periodo_inicio,
                          const Text& as_id_periodo_final) {
  const Number inicio = f_clave_numerica_periodo_mensual(as_id_periodo_inicio);
  if (inicio == 0) return 0;  // there is no such month; counting from 0 would include all months
  const Value saldo =
      conexionbd.of_bd()
          .select(QString(R"(
      SELECT SUM(s.cantidad)
        FROM (SELECT d.idf_cuenta_contable, SUM(d.cantidad) cantidad
                FROM periodos_anuales a
                JOIN periodos_mensuales m    ON m.idf_periodo_anual = a.id_periodo_anual
                JOIN documentos_contables dc ON dc.idf_periodo_mensual = m.id_periodo_mensual
                JOIN documentos td           ON td.id_documento = dc.idf_documento || ''
                JOIN detalles_de_diario d    ON d.idf_documento_contable = dc.id_documento_contable
               WHERE a.idf_empresa = :empresa
                 AND %1 BETWEEN :inicio AND :final
                 AND COALESCE(td.solo_cierre_y_apertura, 'N') = 'N'
               GROUP BY 1) s
        JOIN cuentas_contables c     ON c.id_cuenta_contable = s.idf_cuenta_contable
        LEFT JOIN tipos_de_cuenta tc ON tc.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
       WHERE %2 >= 4)")
                      .arg(Definition::piece("clave_del_mes a m"), Definition::piece("clase_de_cuenta c tc")),
                  as_id_empresa, inicio, f_clave_numerica_periodo_mensual(as_id_periodo_final))
          .value_or(0);
  return -coalesce(saldo, 0);
}
