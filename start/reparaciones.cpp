// The repairs of the books, in an order in which later repairs can use what earlier ones have filled in.
#include "start/reparaciones.h"

#include "app/contadores.h"
#include "common/cuentas.h"
#include "common/periodos.h"
#include "runtime/database/connection.h"

namespace {

constexpr const char* reparaciones[] = {
    // Numbers months within their year by their date. The closing month is recognised by its date, the last
    // day of the fiscal year.
    R"(
    FOR SELECT id_periodo_mensual id,
               1 + MOD(EXTRACT(MONTH FROM mes) + 12 - COALESCE(NULLIF(mes_fiscal_inicial, 0), 1), 12) lugar
          FROM periodos_mensuales
          LEFT JOIN periodos_anuales ON id_periodo_anual = idf_periodo_anual
          LEFT JOIN empresas         ON id_empresa = idf_empresa
         WHERE COALESCE(correlativo, 0) = 0 AND mes IS NOT NULL
            AS CURSOR fila
    DO UPDATE periodos_mensuales
          SET correlativo = IIF(:fila.lugar = 12 AND EXTRACT(DAY FROM mes) > 1, 13, :fila.lugar)
        WHERE id_periodo_mensual = :fila.id;)",

    // Fills in the missing dates of months, because reports print them. A date follows from the fiscal year
    // and the month's number. If another month of the company already has this date, the month stays without
    // one, because reports would add up both months.
    R"(
    FOR SELECT id_periodo_mensual id, idf_empresa empresa,
               DATEADD(COALESCE(NULLIF(mes_fiscal_inicial, 0), 1) + correlativo - 2 MONTH
                       TO CAST(COALESCE(ano_fiscal_legal, a.nombre_corto) || '-01-01' AS DATE))
                 - IIF(correlativo = 13, 1, 0) inicio
          FROM periodos_mensuales
          LEFT JOIN periodos_anuales a ON id_periodo_anual = idf_periodo_anual
          LEFT JOIN empresas           ON id_empresa = idf_empresa
         WHERE mes IS NULL AND correlativo BETWEEN 1 AND 13
           AND COALESCE(ano_fiscal_legal, a.nombre_corto) SIMILAR TO '[12][0-9]{3}'
            AS CURSOR fila
    DO UPDATE periodos_mensuales
          SET mes = :fila.inicio
        WHERE id_periodo_mensual = :fila.id
          AND NOT EXISTS (SELECT 1
                            FROM periodos_anuales
                            JOIN periodos_mensuales otro ON otro.idf_periodo_anual = id_periodo_anual
                           WHERE idf_empresa = :fila.empresa AND otro.mes = :fila.inicio);)",

    // Numbers all years of a company anew in three cases:
    // - A year has no number, because old books have it only in the year's name.
    // - Two years have the same number, as after a lost counter.
    // - The numbers of two years are swapped, because both were created at the same moment.
    // In the last two cases the months were in the wrong order, so the stored balances of closed months are
    // wrong and are deleted.
    R"(
    FOR SELECT id, mezclados
          FROM (SELECT idf_empresa id, COUNT(*) - COUNT(NULLIF(ano, '')) sin_lugar,
                       COUNT(NULLIF(ano, '')) - COUNT(DISTINCT NULLIF(ano, '')) +
                       (SELECT COUNT(*)
                          FROM periodos_anuales antes
                          JOIN periodos_anuales despues ON despues.idf_empresa = antes.idf_empresa
                                                       AND despues.ano > antes.ano
                                                       AND despues.ano_fiscal_legal < antes.ano_fiscal_legal
                         WHERE antes.idf_empresa = este.idf_empresa
                           AND (SELECT MAX(mes) FROM periodos_mensuales
                                 WHERE idf_periodo_anual = despues.id_periodo_anual) <
                               (SELECT MIN(mes) FROM periodos_mensuales
                                 WHERE idf_periodo_anual = antes.id_periodo_anual)) mezclados
                  FROM periodos_anuales este
                 GROUP BY idf_empresa)
         WHERE sin_lugar + mezclados > 0
            AS CURSOR empresa
    DO
    BEGIN
      FOR SELECT id_periodo_anual id,
                 ROW_NUMBER() OVER (ORDER BY COALESCE(ano_fiscal_legal, nombre_corto), ano) lugar
            FROM periodos_anuales
           WHERE idf_empresa = :empresa.id
              AS CURSOR fila
      DO UPDATE periodos_anuales SET ano = LPAD(:fila.lugar, 4, '0') WHERE id_periodo_anual = :fila.id;

      IF (empresa.mezclados > 0) THEN
        DELETE FROM saldos_mensuales
         WHERE idf_periodo_mensual IN (SELECT id_periodo_mensual
                                         FROM periodos_anuales
                                         JOIN periodos_mensuales ON idf_periodo_anual = id_periodo_anual
                                        WHERE idf_empresa = :empresa.id);
    END)",

    // Calculates all stored balances of a company whose closed months have entries, but no balances: either
    // the repair above has deleted the balances, or the company was read from an archive without them.
    // Looks for balances first: almost every company has some, and then its entries needn't be read.
    R"(
    FOR SELECT id_empresa id
          FROM empresas
         WHERE NOT EXISTS (SELECT 1
                             FROM periodos_anuales
                             JOIN periodos_mensuales ON idf_periodo_anual = id_periodo_anual
                             JOIN saldos_mensuales   ON idf_periodo_mensual = id_periodo_mensual
                            WHERE idf_empresa = id_empresa AND periodo_abierto = 'N')
           AND EXISTS (SELECT 1
                         FROM periodos_anuales
                         JOIN periodos_mensuales   ON idf_periodo_anual = id_periodo_anual
                         JOIN documentos_contables ON idf_periodo_mensual = id_periodo_mensual
                         JOIN detalles_de_diario   ON idf_documento_contable = id_documento_contable
                        WHERE idf_empresa = id_empresa AND periodo_abierto = 'N'
                          AND idf_cuenta_contable IS NOT NULL)
            AS CURSOR empresa
    DO INSERT INTO saldos_mensuales (idf_periodo_mensual, idf_cuenta_contable, saldo)
       SELECT id_periodo_mensual, cuenta, SUM(cantidad)
         FROM (SELECT %1 lugar, idf_cuenta_contable cuenta, SUM(cantidad) cantidad
                 FROM periodos_anuales
                 JOIN periodos_mensuales   ON idf_periodo_anual = id_periodo_anual
                 JOIN documentos_contables ON idf_periodo_mensual = id_periodo_mensual
                 JOIN detalles_de_diario   ON idf_documento_contable = id_documento_contable
                WHERE idf_empresa = :empresa.id AND idf_cuenta_contable IS NOT NULL
                GROUP BY 1, 2)
         JOIN periodos_anuales   ON idf_empresa = :empresa.id
         JOIN periodos_mensuales ON idf_periodo_anual = id_periodo_anual
                                AND periodo_abierto = 'N' AND %1 >= lugar
        GROUP BY 1, 2;)",

    // Document types from older versions may not say whether they are only for closing or opening entries.
    // They are for all entries.
    R"(
    UPDATE documentos SET solo_cierre_y_apertura = 'N' WHERE solo_cierre_y_apertura IS NULL;)",

    // Without a state a document would look annulled.
    R"(
    UPDATE documentos_contables SET estado_del_documento = '1' WHERE NULLIF(estado_del_documento, '') IS NULL;)",

    // Deletes lines without a document: no window shows them, and they would prevent the deletion of their
    // account and its company.
    R"(
    DELETE FROM detalles_de_diario WHERE idf_documento_contable IS NULL;)",

    // Deletes lines without account, amount and text: they say nothing.
    R"(
    DELETE FROM detalles_de_diario
     WHERE idf_cuenta_contable IS NULL AND COALESCE(cantidad, 0) = 0
       AND COALESCE(descripcion, '') = '' AND COALESCE(descripcion_larga, '') = '';)",

    // A document type without a company gets the company of its documents.
    R"(
    UPDATE documentos t
       SET idf_empresa = (SELECT FIRST 1 a.idf_empresa
                            FROM documentos_contables d
                            JOIN periodos_mensuales m ON m.id_periodo_mensual = d.idf_periodo_mensual || ''
                            JOIN periodos_anuales a   ON a.id_periodo_anual   = m.idf_periodo_anual || ''
                           WHERE d.idf_documento = t.id_documento AND a.idf_empresa IS NOT NULL)
     WHERE idf_empresa IS NULL;)",

    // Types that older versions have copied from another company still have its bank account, even if that
    // company was deleted. So the program would ask at each cheque why it has no amount on this account. They
    // get the bank account of their own company that belongs to the account of their total, or none.
    R"(
    UPDATE documentos t
       SET idf_cuentabancaria = (SELECT MIN(suya.id_cuentabancaria)
                                   FROM cuentasbancarias suya
                                  WHERE suya.idf_empresa = t.idf_empresa
                                    AND suya.idf_cuenta_contable = t.idf_cuenta_contable_docto
                                 HAVING COUNT(*) = 1)
     WHERE idf_cuentabancaria IS NOT NULL
       AND NOT EXISTS (SELECT 1 FROM cuentasbancarias b
                        WHERE b.id_cuentabancaria = t.idf_cuentabancaria AND b.idf_empresa = t.idf_empresa);)",

    // Entries without a type get the type "Sin tipo": the balances count them, but the journal would leave
    // them out.
    R"(
    FOR SELECT DISTINCT idf_empresa id
          FROM documentos_contables
          JOIN periodos_mensuales ON id_periodo_mensual = idf_periodo_mensual || ''
          JOIN periodos_anuales   ON id_periodo_anual   = idf_periodo_anual
         WHERE idf_documento IS NULL AND idf_empresa IS NOT NULL
            AS CURSOR empresa
    DO
    BEGIN
      UPDATE OR INSERT INTO documentos
             (id_documento, idf_empresa, abreviatura, nombre_corto, nombre, activo, forma_que_afecta_iva,
              signo_cxc, signo_cxp, solo_cierre_y_apertura)
      VALUES ('SINTIPO' || :empresa.id, :empresa.id, 'S/T', 'Sin tipo', 'Sin tipo de documento', 'S', '0',
              0, 0, 'N');
      UPDATE documentos_contables SET idf_documento = 'SINTIPO' || :empresa.id
       WHERE idf_documento IS NULL
         AND idf_periodo_mensual IN (SELECT id_periodo_mensual
                                       FROM periodos_mensuales
                                       JOIN periodos_anuales ON id_periodo_anual = idf_periodo_anual
                                      WHERE idf_empresa = :empresa.id);
    END)",

    // An account without a company gets the company of its entries.
    R"(
    UPDATE cuentas_contables c
       SET idf_empresa = (SELECT FIRST 1 t.idf_empresa
                            FROM detalles_de_diario l
                            JOIN documentos_contables d ON d.id_documento_contable = l.idf_documento_contable || ''
                            JOIN documentos t           ON t.id_documento = d.idf_documento || ''
                           WHERE l.idf_cuenta_contable = c.id_cuenta_contable AND t.idf_empresa IS NOT NULL)
     WHERE idf_empresa IS NULL;)",

    // Amounts without an account get the account "Sin cuenta": the journal counts them, but the balances
    // would leave them out. They are also added to the stored balances of closed months.
    R"(
    FOR SELECT id_detalle_de_diario linea, cantidad, id_empresa empresa,
               CHAR_LENGTH(REPLACE(mascara_de_cuenta, '-', '')) cifras, %1 mes
          FROM detalles_de_diario
          JOIN documentos_contables ON id_documento_contable = idf_documento_contable || ''
          JOIN periodos_mensuales   ON id_periodo_mensual    = idf_periodo_mensual || ''
          JOIN periodos_anuales     ON id_periodo_anual      = idf_periodo_anual || ''
          JOIN empresas             ON id_empresa            = idf_empresa || ''
         WHERE idf_cuenta_contable IS NULL AND cantidad <> 0
            AS CURSOR suelto
    DO
    BEGIN
      UPDATE OR INSERT INTO cuentas_contables
             (id_cuenta_contable, idf_empresa, idf_tipo_de_cuenta, cuenta, nombre, cuenta_activa)
      VALUES ('SINCUENTA' || :suelto.empresa, :suelto.empresa, '0014',
              LPAD('', COALESCE(NULLIF(:suelto.cifras, 0), 1), '9'), 'Sin cuenta', 'S');
      UPDATE detalles_de_diario SET idf_cuenta_contable = 'SINCUENTA' || :suelto.empresa
       WHERE id_detalle_de_diario = :suelto.linea;
      MERGE INTO saldos_mensuales
      USING (SELECT id_periodo_mensual cerrado
               FROM periodos_anuales JOIN periodos_mensuales ON idf_periodo_anual = id_periodo_anual
              WHERE idf_empresa = :suelto.empresa AND periodo_abierto = 'N'
                AND %1 >= :suelto.mes)
         ON idf_periodo_mensual = cerrado AND idf_cuenta_contable = 'SINCUENTA' || :suelto.empresa
       WHEN MATCHED THEN UPDATE SET saldo = saldo + :suelto.cantidad
       WHEN NOT MATCHED THEN INSERT (idf_periodo_mensual, idf_cuenta_contable, saldo)
                             VALUES (cerrado, 'SINCUENTA' || :suelto.empresa, :suelto.cantidad);
    END)"};

// Makes all repairs in one statement, because a server may be far away.
Fault reparar_filas(Connection& bd) {
  QString todas;
  for (const char* const una : reparaciones) todas += una;
  todas = todas.arg(sql_posicion_del_mes("periodos_anuales", "periodos_mensuales"));
  return bd.execute("EXECUTE BLOCK AS BEGIN" + todas + "\nEND") < 0 ? bd.fault() : Fault();
}

}  // namespace

Fault f_correcciones_datos_bd(Connection& bd) {
  Fault fallo = reparar_filas(bd);
  if (!fallo) fallo = completar_niveles();
  if (!fallo) fallo = poner_contadores_al_dia();
  if (!fallo) fallo = bd.commit();
  if (!fallo) return {};
  const bool lo_hace_otra = bd.was_locked();  // another workstation is making the same repairs
  bd.rollback();
  return lo_hace_otra ? Fault() : fallo;
}
