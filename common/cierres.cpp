// Reads closing entries on the main connection, and finds those that contain adjustments.
#include "common/cierres.h"

#include <algorithm>
#include <map>
#include <set>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/periodos.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

// The closing entries of a month, from the latest back to the last opening entry. Reversed entries don't
// count. For the closing month, the 13th, the entries of the 12th are included, because they may have closed
// all accounts.
std::vector<AsientoDeCierre> asientos_de_cierre(const Text& id_mes) {
  std::vector<AsientoDeCierre> asientos;
  Text uso, documento, banco;
  SaldoDeCuenta s;
  for (auto c = conexionbd.of_bd().cursor(
           QString(R"(
           SELECT td.solo_cierre_y_apertura, d.id_documento_contable, td.idf_cuentabancaria,
                  c.id_cuenta_contable, c.cuenta, c.nombre, c.uso_de_la_cuenta, c.nivel_de_la_cuenta,
                  c.es_cuenta_de_isr, IIF(%1, 'S', 'N'), c.idf_sucursal, %2, COALESCE(tc.signo, 1), l.cantidad
             FROM documentos td
             JOIN documentos_contables d  ON d.idf_documento = td.id_documento
             JOIN periodos_mensuales m    ON m.id_periodo_mensual = d.idf_periodo_mensual || ''
             JOIN periodos_mensuales fin  ON fin.id_periodo_mensual = :mes
                                         AND fin.idf_periodo_anual = m.idf_periodo_anual
             JOIN detalles_de_diario l    ON l.idf_documento_contable = d.id_documento_contable
             JOIN cuentas_contables c     ON c.id_cuenta_contable = l.idf_cuenta_contable || ''
             LEFT JOIN tipos_de_cuenta tc ON tc.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
            WHERE td.idf_empresa = :empresa AND td.solo_cierre_y_apertura IN ('A', 'C')
              AND m.correlativo BETWEEN MINVALUE(fin.correlativo, 12) AND fin.correlativo
              AND d.estado_del_documento IS DISTINCT FROM '3' AND l.cantidad <> 0
              AND NOT EXISTS (SELECT 1 FROM documentos_contables r
                                JOIN periodos_mensuales suyo ON suyo.id_periodo_mensual = r.idf_periodo_mensual
                               WHERE r.id_documento_contable = d.idf_documento_anulacion
                                 AND suyo.idf_periodo_anual = fin.idf_periodo_anual
                                 AND suyo.correlativo <= fin.correlativo)
            ORDER BY m.correlativo DESC, d.secuencia_mes_fiscal DESC, d.id_documento_contable DESC)")
               .arg(Definition::piece("es_efectivo c"), Definition::piece("clase_de_cuenta c tc")),
           id_mes, gs_id_empresa);
       c.fetch(uso, documento, banco, s.id_cuenta_contable, s.cuenta, s.nombre, s.uso_de_la_cuenta,
               s.nivel_de_la_cuenta, s.es_cuenta_de_isr, s.es_efectivo, s.idf_sucursal, s.clasificacion,
               s.signo, s.saldo) &&
       uso != "A";) {
    if (asientos.empty() || asientos.back().id_documento_contable != documento)
      asientos.push_back({documento, banco, {}});
    asientos.back().lineas.push_back(s);
  }
  return asientos;
}

// An entry that closes all accounts has lines on both cash and equity accounts.
bool cierra_todas(const AsientoDeCierre& asiento) {
  return std::ranges::any_of(asiento.lineas, [](const SaldoDeCuenta& s) { return s.es_efectivo == "S"; }) &&
         std::ranges::any_of(asiento.lineas, [](const SaldoDeCuenta& s) { return s.clasificacion == 3; });
}

// An entry that distributes a profit moves it from income, costs or expenses to the equity.
bool distribuye_la_utilidad(const AsientoDeCierre& asiento) {
  return !cierra_todas(asiento) &&
         std::ranges::any_of(asiento.lineas, [](const SaldoDeCuenta& s) { return s.clasificacion > 3; }) &&
         std::ranges::any_of(asiento.lineas, [](const SaldoDeCuenta& s) { return s.clasificacion == 3; });
}

}  // namespace

// The user may still correct an income or expense after all accounts have been closed. If another closing
// entry then distributes the difference in profit, this function leaves that entry out.
std::vector<AsientoDeCierre> cierre_total(const Text& id_periodo_mensual) {
  std::vector<AsientoDeCierre> asientos = asientos_de_cierre(id_periodo_mensual);
  while (!asientos.empty() && !cierra_todas(asientos.back())) asientos.pop_back();
  std::erase_if(asientos, distribuye_la_utilidad);
  return asientos;
}

Saldos movimiento_sin_el_cierre_total(const Text& id_periodo_mensual) {
  Saldos movimiento = movimiento_del_mes(id_periodo_mensual);
  if (!movimiento) return movimiento;
  for (const AsientoDeCierre& asiento : cierre_total(id_periodo_mensual))
    for (SaldoDeCuenta s : asiento.lineas) {
      s.saldo = -s.saldo;
      movimiento->push_back(s);
    }
  return movimiento;
}

static Number efectivo(const std::vector<SaldoDeCuenta>& saldos) {
  Number suma;
  for (const SaldoDeCuenta& s : saldos)
    if (s.es_cuenta_de_isr == "E" && s.clasificacion <= 3) suma += s.saldo;
  return suma;
}

Number f_saldo_inicial_efectivo(const Text& as_id_empresa, const Text& as_id_periodo,
                                const Text& as_id_periodo_final) {
  std::vector<SaldoDeCuenta> antes;
  // After an error the result is 0, and the caller must check `fault()`.
  if (leer_saldos_al_inicio_del_mes(as_id_periodo, antes)) return 0;
  const Number inicio = f_clave_numerica_periodo_mensual(as_id_periodo);
  const Value abierto_o_cerrado =
      conexionbd.of_bd()
          .select(QString(R"(
      SELECT SUM(d.cantidad)
        FROM documentos td
        JOIN documentos_contables dc ON dc.idf_documento = td.id_documento
        JOIN periodos_mensuales m    ON m.id_periodo_mensual = dc.idf_periodo_mensual || ''
        JOIN periodos_anuales a      ON a.id_periodo_anual = m.idf_periodo_anual
        JOIN detalles_de_diario d    ON d.idf_documento_contable = dc.id_documento_contable
        JOIN cuentas_contables c     ON c.id_cuenta_contable = d.idf_cuenta_contable || ''
        LEFT JOIN tipos_de_cuenta tc ON tc.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
       WHERE td.idf_empresa = :empresa AND td.solo_cierre_y_apertura IN ('A', 'C')
         AND %1 BETWEEN :inicio AND :final AND c.es_cuenta_de_isr = 'E' AND %2 <= 3)")
                      .arg(Definition::piece("clave_del_mes a m"), Definition::piece("clase_de_cuenta c tc")),
                  as_id_empresa, inicio, f_clave_numerica_periodo_mensual(as_id_periodo_final))
          .value_or(0);
  Number inicial = efectivo(antes) + coalesce(abierto_o_cerrado, 0);
  // Without opening or closing entries in these months, `cierre_total()` has no entries to subtract. Only for
  // the closing month, the 13th, it may have entries of the 12th.
  if (abierto_o_cerrado.is_null() && mod(inicio, 100) < 13) return inicial;
  for (const AsientoDeCierre& asiento : cierre_total(as_id_periodo_final))
    inicial -= efectivo(asiento.lineas);
  return inicial;
}

// An adjustment has lines on goods (inventories, fixed assets, their depreciation) and on income, costs or
// expenses. An entry that also has lines on cash closes all accounts, and is no adjustment.
static bool es_un_ajuste(const std::set<Text>& papeles) {
  return papeles.contains("bienes") && papeles.contains("resultados") && !papeles.contains("efectivo");
}

bool es_un_ajuste(const DataStore& lineas) {
  std::set<Text> papeles;
  Text cuenta, papel;
  for (auto c = conexionbd.of_bd().cursor(
           "SELECT c.id_cuenta_contable, " + Definition::piece("papel_en_un_cierre c t") +
               " FROM cuentas_contables c LEFT JOIN tipos_de_cuenta t "
               "ON t.id_tipo_de_cuenta = c.idf_tipo_de_cuenta WHERE c.idf_empresa = :empresa",
           gs_id_empresa);
       c.fetch(cuenta, papel);)
    if (lineas.find("cuenta_contable", cuenta) > 0) papeles.insert(papel);
  return es_un_ajuste(papeles);
}

Text cierres_con_ajustes(const Text& id_empresa) {
  // The roles of the accounts in each closing entry, such as "efectivo". The key consists of the document
  // type's name and the document's id.
  std::map<std::pair<Text, Text>, std::set<Text>> asientos;
  Text tipo, documento, papel;
  for (auto c = conexionbd.of_bd().cursor(QString(R"(
           SELECT DISTINCT e.nombre || ', ' || t.nombre, d.id_documento_contable, %1
             FROM documentos t
             JOIN empresas e              ON e.id_empresa = t.idf_empresa
             JOIN documentos_contables d  ON d.idf_documento = t.id_documento
             JOIN detalles_de_diario l    ON l.idf_documento_contable = d.id_documento_contable
             JOIN cuentas_contables c     ON c.id_cuenta_contable = l.idf_cuenta_contable
             LEFT JOIN tipos_de_cuenta tc ON tc.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
            WHERE t.solo_cierre_y_apertura = 'C' AND d.idf_documento_anulacion IS NULL
              AND CAST(:empresa AS VARCHAR(10)) IN ('', t.idf_empresa))")
                                              .arg(Definition::piece("papel_en_un_cierre c tc")),
                                          id_empresa);
       c.fetch(tipo, documento, papel);)
    asientos[{tipo, documento}].insert(papel);
  if (const Fault fallo = conexionbd.of_bd().fault()) return "\r\n\r\n" + fallo.text();
  QStringList tipos;
  for (const auto& [asiento, papeles] : asientos)
    if (es_un_ajuste(papeles)) tipos += asiento.first.text();
  if (tipos.isEmpty()) return "";
  tipos.removeDuplicates();
  return "\r\n\r\nLos estados de resultados no cuentan los asientos de cierre. Con estos tipos se han "
         "ingresado también ajustes, como el inventario final o las depreciaciones:\r\n" +
         Value(tipos.join("\r\n")) +
         "\r\n\r\nSi un tipo no cierra los años, elija para él \"Todos los meses\" en Configuración > Tipos "
         "de documentos. Si también los cierra, elimine esos ajustes e ingréselos con otro tipo.";
}
