// Finds entries and stored balances that are wrong, and names them.
#include "archive/por_revisar.h"

#include <ranges>

#include "app/conexiones.h"
#include "common/documentos.h"
#include "common/empresas.h"
#include "common/periodos.h"
#include "runtime/window/progress.h"

namespace {

// Entries that don't balance, or have lines on another company's accounts, which no statement counts. In
// older versions, Enter in the empty "Debe" of a line with a credit emptied its amount, and a journal sheet
// that was open while the user changed to another company took accounts from there.
constexpr const char* asientos = R"(
    SELECT a.idf_empresa, d.id_documento_contable
      FROM periodos_anuales a
      JOIN periodos_mensuales m   ON m.idf_periodo_anual = a.id_periodo_anual
      JOIN documentos_contables d ON d.idf_periodo_mensual = m.id_periodo_mensual || ''
     WHERE CAST(:empresa AS VARCHAR(10)) IN ('', a.idf_empresa)
       AND ((SELECT SUM(cantidad) FROM detalles_de_diario
              WHERE idf_documento_contable = d.id_documento_contable) <> 0
            OR EXISTS (SELECT 1 FROM detalles_de_diario l
                         JOIN cuentas_contables c ON c.id_cuenta_contable = l.idf_cuenta_contable || ''
                        WHERE l.idf_documento_contable = d.id_documento_contable
                          AND c.idf_empresa <> a.idf_empresa))
     ORDER BY d.fecha DESC, 2)";

// Finds the first closed month of each company whose balances aren't those of the month before plus its own
// entries: in older versions, a month could be corrected while later ones stayed closed. Months after an open
// one don't matter, because they get new balances when that month is closed.
//
// Returns the month before the wrong one. If January is wrong, the user then closes only December again,
// which also updates the new year, and not all months from January on.
//
// The first month with balances and amounts is taken as it is, and never returned, because its balances may
// include years whose entries are no longer stored. If the month after it is wrong, that month itself is
// returned. Differences of one cent don't count: older versions rounded each sum.
constexpr const char* meses = R"(
    WITH meses AS (
      SELECT m.*, LAG(id) OVER (PARTITION BY empresa ORDER BY lugar) anterior,
             SUM(abierto) OVER (PARTITION BY empresa ORDER BY lugar) abiertos,
             SUM(completo) OVER (PARTITION BY empresa ORDER BY lugar) - completo completos_antes
        FROM (SELECT a.idf_empresa empresa, m.id_periodo_mensual id, %1 lugar,
                     IIF(periodo_abierto = 'N', 0, 1) abierto,
                     IIF(EXISTS (SELECT 1 FROM saldos_mensuales
                                  WHERE idf_periodo_mensual = m.id_periodo_mensual)
                         AND EXISTS (SELECT 1 FROM documentos_contables
                                       JOIN detalles_de_diario ON idf_documento_contable = id_documento_contable
                                      WHERE idf_periodo_mensual = m.id_periodo_mensual AND cantidad <> 0),
                         1, 0) completo
                FROM periodos_anuales a
                JOIN periodos_mensuales m ON m.idf_periodo_anual = a.id_periodo_anual
               WHERE CAST(:empresa AS VARCHAR(10)) IN ('', a.idf_empresa) AND %1 IS NOT NULL) m
    ), cerrados AS (
      SELECT m.*, COALESCE(LAG(id) OVER (PARTITION BY empresa ORDER BY lugar), id) por_abrir
        FROM meses m
       WHERE abiertos = 0 AND completos_antes > 0
    ), diferencias AS (
      SELECT empresa, lugar, por_abrir, idf_cuenta_contable,
             IIF(idf_periodo_mensual = id, saldo, -saldo) cantidad
        FROM cerrados
        JOIN saldos_mensuales ON idf_periodo_mensual IN (id, anterior)
       UNION ALL
      SELECT empresa, lugar, por_abrir, idf_cuenta_contable, -cantidad
        FROM cerrados
        JOIN documentos_contables ON idf_periodo_mensual = id
        JOIN detalles_de_diario   ON idf_documento_contable = id_documento_contable
    )
    SELECT empresa, por_abrir
      FROM (SELECT d.empresa, por_abrir, ROW_NUMBER() OVER (PARTITION BY d.empresa ORDER BY lugar) numero
              FROM diferencias d
              JOIN cuentas_contables c ON c.id_cuenta_contable = d.idf_cuenta_contable
                                      AND c.idf_empresa = d.empresa
             GROUP BY d.empresa, lugar, por_abrir, d.idf_cuenta_contable
            HAVING ABS(SUM(d.cantidad)) > 0.01)
     WHERE numero = 1)";

// `consulta` returns companies and keys, which `en_palabras` turns into names. Names many of them, because
// the user can't find the others until he restores or imports again.
Text nombrar(const QString& que_hacer, const QString& consulta, const Text& id_empresa, auto en_palabras) {
  constexpr int caben = 50;
  std::vector<std::pair<Text, Text>> hallados;
  Text empresa, llave;
  for (auto c = conexionbd.of_bd().cursor(consulta, id_empresa); c.fetch(empresa, llave);)
    hallados.emplace_back(empresa, llave);
  QStringList lineas{que_hacer};
  for (const auto& [suya, cual] : hallados | std::views::take(caben))
    lineas += f_nombre_empresa(suya).text() + ", " + en_palabras(cual).text();
  if (const int otros = int(hallados.size()) - caben; otros > 0)
    lineas += otros == 1 ? QString("(y otro)") : QString("(y otros %1)").arg(otros);
  if (const Fault fallo = conexionbd.of_bd().fault()) return "\r\n\r\n" + fallo.text();
  return hallados.empty() ? Text("") : "\r\n\r\n" + Value(lineas.join("\r\n"));
}

}  // namespace

Text por_revisar(const Text& id_empresa) {
  Progress progreso("Revisando los libros", 2);
  progreso.step("Asientos");
  const Text por_corregir = nombrar(
      "Estos asientos no cuadran, o llevan cuentas de otra empresa. Corríjalos en Operación > Ingreso de "
      "documentos; si ahí cuadran, elimine sus líneas e ingréselas de nuevo. Si uno fue revertido, elimine "
      "antes su reversión, y al final reviértalo otra vez:",
      asientos, id_empresa, [](const Text& id) { return documento_en_palabras(id); });
  progreso.step("Saldos");
  const Text por_cerrar = nombrar(
      "Los saldos de los meses cerrados no coinciden con el diario. Para calcularlos, abra de nuevo este mes "
      "en Procesos > Cierre mensual y ciérrelo, también los que se abren con él:",
      QString(meses).arg(sql_posicion_del_mes()), id_empresa, f_nombre_periodo_mensual);
  return por_corregir + por_cerrar;
}
