// Knows closing and opening entries by what they do.
#include "archive/version_1.h"

#include "app/conexiones.h"

// Entry by entry, with the accounts that have a balance behind it: an opening entry begins when none has one;
// one that closes a year leaves none, or none of those of results.
static constexpr const char* tipos_de_cierre_y_apertura = R"(
  WITH asientos AS (
    SELECT a.idf_empresa, d.idf_documento, d.id_documento_contable, m.correlativo mes,
           ROW_NUMBER() OVER (PARTITION BY a.idf_empresa
                              ORDER BY a.ano, m.correlativo, d.fecha, d.secuencia_mes_fiscal) lugar
      FROM periodos_anuales a
      JOIN periodos_mensuales m    ON m.idf_periodo_anual = a.id_periodo_anual
      JOIN documentos_contables d  ON d.idf_periodo_mensual = m.id_periodo_mensual
     WHERE CAST(:empresa AS VARCHAR(10)) IN ('', a.idf_empresa)
  ), saldos AS (
    SELECT idf_empresa, idf_documento, mes, lugar, l.idf_cuenta_contable, SUM(l.cantidad) cantidad,
           SUM(SUM(l.cantidad)) OVER (PARTITION BY l.idf_cuenta_contable ORDER BY lugar) saldo
      FROM asientos
      JOIN detalles_de_diario l ON l.idf_documento_contable = id_documento_contable
     GROUP BY 1, 2, 3, 4, 5
    HAVING SUM(l.cantidad) <> 0
  ), cambios AS (
    SELECT s.idf_empresa, idf_documento, mes, lugar, MAX(IIF(t.clasificacion >= 4, 1, 0)) de_resultado,
           SUM(IIF(saldo <> 0, 1, 0) - IIF(saldo <> cantidad, 1, 0)) todas,
           SUM(IIF(t.clasificacion >= 4, IIF(saldo <> 0, 1, 0) - IIF(saldo <> cantidad, 1, 0), 0)) suyas
      FROM saldos s
      JOIN cuentas_contables c    ON c.id_cuenta_contable = s.idf_cuenta_contable
      LEFT JOIN tipos_de_cuenta t ON t.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
     GROUP BY 1, 2, 3, 4
  ), usos AS (
    SELECT idf_documento,
           IIF(mes >= 12 AND (SUM(todas) OVER (PARTITION BY idf_empresa ORDER BY lugar) = 0 OR
               (de_resultado = 1 AND SUM(suyas) OVER (PARTITION BY idf_empresa ORDER BY lugar) = 0)), 1, 0) cierra,
           IIF(de_resultado = 0 AND SUM(todas) OVER (PARTITION BY idf_empresa ORDER BY lugar) = todas, 1, 0) abre
      FROM cambios
  )
  SELECT e.nombre, td.nombre, SUM(cierra), SUM(abre), SUM(1 - cierra - abre)
    FROM usos
    JOIN documentos td ON td.id_documento = idf_documento
    JOIN empresas e    ON e.id_empresa = td.idf_empresa
   GROUP BY td.id_documento, e.nombre, td.nombre
  HAVING SUM(cierra) + SUM(abre) > 0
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
        "\r\n\r\nDonde dice \"entre otros\", márquelo solo si todos sus asientos son de cierre, o todos de "
        "apertura. Si no, ingrese de nuevo esos asientos con un tipo propio.";
  return aviso;
}
