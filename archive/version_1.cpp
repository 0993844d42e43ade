// Knows closing and opening entries by what they do.
#include "archive/version_1.h"

#include "app/conexiones.h"

// The entry that comes last on several result accounts, and leaves them at zero, closes the year; one account
// alone may have been corrected. Where all accounts of an entry, capital too, end or begin at zero with it,
// it closes or opens the balance sheet.
static constexpr const char* tipos_de_cierre_y_apertura = R"(
  WITH anos AS (
    SELECT l.idf_cuenta_contable id_cuenta, a.ano, a.id_periodo_anual id_ano, SUM(l.cantidad) total,
           MIN(m.correlativo * 1000000000 + d.secuencia_mes_fiscal) primero,
           MAX(m.correlativo * 1000000000 + d.secuencia_mes_fiscal) ultimo
      FROM periodos_anuales a
      JOIN periodos_mensuales m    ON m.idf_periodo_anual = a.id_periodo_anual
      JOIN documentos_contables d  ON d.idf_periodo_mensual = m.id_periodo_mensual
      JOIN detalles_de_diario l    ON l.idf_documento_contable = d.id_documento_contable
     WHERE CAST(:empresa AS VARCHAR(10)) IN ('', a.idf_empresa)
     GROUP BY 1, 2, 3
  ), saldos AS (
    SELECT anos.*, SUM(total) OVER (PARTITION BY id_cuenta ORDER BY ano) saldo FROM anos
  ), extremos AS (
    SELECT uso, id_cuenta, id_ano, IIF(uso = 'C', ultimo, primero) lugar
      FROM saldos
      LEFT JOIN (SELECT 'C' uso FROM rdb$database UNION ALL SELECT 'A' FROM rdb$database) ON 1 = 1
     WHERE (uso = 'C' AND saldo = 0 AND ultimo >= 12000000000)
        OR (uso = 'A' AND saldo = total AND primero < 2000000000)
  ), lugares AS (
    SELECT uso, id_ano, lugar, COUNT(*) cuentas, SUM(IIF(t.clasificacion >= 4, 1, 0)) de_resultado
      FROM extremos
      JOIN cuentas_contables c ON c.id_cuenta_contable = id_cuenta
      JOIN tipos_de_cuenta t   ON t.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
     GROUP BY 1, 2, 3
    HAVING MAX(t.clasificacion) = 3 OR (uso = 'C' AND SUM(IIF(t.clasificacion >= 4, 1, 0)) > 1)
  )
  SELECT e.nombre, td.nombre, SUM(IIF(uso = 'C', 1, 0)), SUM(IIF(uso = 'A', 1, 0)),
         (SELECT COUNT(*) FROM documentos_contables o
           WHERE o.idf_documento = td.id_documento AND o.estado_del_documento <> '2') - COUNT(*)
    FROM lugares
    JOIN periodos_mensuales m   ON m.idf_periodo_anual = id_ano AND m.correlativo = TRUNC(lugar / 1000000000)
    JOIN documentos_contables d ON d.idf_periodo_mensual = m.id_periodo_mensual
                               AND d.secuencia_mes_fiscal = MOD(lugar, 1000000000)
    JOIN documentos td          ON td.id_documento = d.idf_documento || ''
    JOIN empresas e             ON e.id_empresa = td.idf_empresa || ''
   WHERE de_resultado > 1
      OR cuentas = (SELECT COUNT(DISTINCT idf_cuenta_contable) FROM detalles_de_diario
                     WHERE idf_documento_contable = d.id_documento_contable)
   GROUP BY td.id_documento, e.nombre, td.nombre
   ORDER BY 1, 2)";

Fault poner_pais(const Text& id_empresa) {
  const int puestos = conexionbd.of_bd().execute(
      "UPDATE empresas SET iso_pais = 'GT' "
      "WHERE iso_pais IS NULL AND CAST(:empresa AS VARCHAR(10)) IN ('', id_empresa)",
      id_empresa);
  return puestos < 0 ? Fault(conexionbd.of_bd().sqlerrtext()) : Fault();
}

Text tipos_por_marcar(const Text& id_empresa) {
  QStringList tipos;
  bool hay_mezclados = false;
  Text empresa, tipo;
  Number cierran, abren, otros;
  for (auto c = conexionbd.of_bd().cursor(tipos_de_cierre_y_apertura, id_empresa);
       c.fetch(empresa, tipo, cierran, abren, otros);) {
    const bool es_mezclado = otros > 0 || (cierran > 0 && abren > 0);
    hay_mezclados |= es_mezclado;
    tipos += empresa.text() + ", " + tipo.text() + ": asientos de " + (cierran > 0 ? "cierre" : "apertura") +
             (es_mezclado ? ", entre otros" : "");
  }
  if (const Fault fallo = conexionbd.of_bd().fault()) return "\r\n\r\n" + fallo.text();
  if (tipos.isEmpty()) return "";
  Text aviso =
      "\r\n\r\nLa versión 1 no distinguía los asientos de cierre ni los de apertura, y así el resultado "
      "de un año cerrado sale en 0.00. Marque sus tipos en Configuración > Tipos de documentos, donde dice "
      "\"Este tipo se usará\":\r\n" +
      Value(tipos.join("\r\n"));
  if (hay_mezclados)
    aviso +=
        "\r\n\r\nUn tipo que tiene también otros asientos no se marca. Ingrese de nuevo, con un tipo propio, "
        "los de cierre o de apertura.";
  return aviso;
}
