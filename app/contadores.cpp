// Raises counters. A counter stays locked until the transaction ends.
#include "app/contadores.h"

#include "app/conexiones.h"
#include "runtime/database/retry.h"

namespace {

// A counter in the database. After books were read from an archive it may be empty: then the query `mayor`
// finds the last number that was used.
struct Contador {
  const char *tabla, *columna, *llave;
  const char* estado;  // the column that is "S" while new numbers are allowed
  const char* mayor;   // a query for the highest number in the books
};

constexpr Contador anos_fiscales{"empresas", "sq_anos_fiscales", "id_empresa", "empresa_activa", R"(
    SELECT MAX(IIF(ano SIMILAR TO '[0-9]{1,9}', CAST(ano AS INTEGER), 0)) FROM periodos_anuales
     WHERE idf_empresa = id_empresa)"};
constexpr Contador periodos_mensuales{"empresas", "sq_periodos_mensuales", "id_empresa", "empresa_activa",
                                      R"(
    SELECT MAX(secuencia) FROM periodos_anuales
      JOIN periodos_mensuales ON idf_periodo_anual = id_periodo_anual
     WHERE idf_empresa = id_empresa)"};
constexpr Contador documentos_en_periodo{"periodos_mensuales", "sq_doctos_en_periodo", "id_periodo_mensual",
                                         "periodo_abierto", R"(
    SELECT FIRST 1 secuencia_mes_fiscal FROM documentos_contables
     WHERE idf_periodo_mensual = id_periodo_mensual
     ORDER BY idf_periodo_mensual DESC, secuencia_mes_fiscal DESC)"};

// Locks, raises and reads a counter in one statement, because other workstations that need the counter wait
// until this is done. If another workstation has locked the counter, WITH LOCK waits and then goes on. A
// plain UPDATE would wait, too, but then fail.
//
// The highest number in the books is read only if the counter is empty. Reading it for every new number would
// be slow. It could also make two programs on one computer wait for each other, if both have opened the same
// database. A counter that isn't empty but too low is corrected when the program starts.
const char* const sumar = R"(
    EXECUTE BLOCK (id VARCHAR(32) = :id, cuantos INTEGER = :cuantos)
          RETURNS (numero INTEGER, estado VARCHAR(1)) AS
    BEGIN
      FOR SELECT %4 estado FROM %1 WHERE %3 = :id WITH LOCK INTO estado AS CURSOR fila DO
      BEGIN
        UPDATE %1 SET %2 = IIF(COALESCE(%2, 0) = 0, COALESCE((%5), 0), %2) + :cuantos
         WHERE CURRENT OF fila RETURNING %2 INTO numero;
        SUSPEND;
      END
    END)";

// Raises a counter by `cuantos` and returns its new value.
int siguiente(Connection& bd, const Contador& contador, const Text& id, int cuantos, Text& estado) {
  const QString sql =
      QString(sumar).arg(contador.tabla, contador.columna, contador.llave, contador.estado, contador.mayor);
  Number numero;
  const auto contar = [&] { bd.select(sql, id, cuantos).into(numero, estado); };
  retry_while_locked(bd, contar);
  // If another workstation has restored a backup while this one waited for the counter, the counter's row was
  // deleted. The second attempt finds the restored row.
  if (bd.sqlcode() == 100) retry_while_locked(bd, contar);
  return bd.fault() ? -1 : int(numero);
}

int siguiente_de_la_empresa(const Contador& contador, const Text& id_empresa, int cuantos) {
  Connection& bd = conexionalternabd.of_bd();
  // If the connection broke while an earlier call committed its number, all statements could fail until this
  // rollback. The earlier call has returned an error, so nobody uses its number. If the database has stored
  // the number nevertheless, it is lost; otherwise this call returns it.
  bd.rollback();
  Text estado;
  const int numero = siguiente(bd, contador, id_empresa, cuantos, estado);
  // After an error there is no rollback: nothing was written, and a rollback would clear the error message.
  if (numero < 0) return numero;
  return bd.commit() ? -1 : numero;
}

}  // namespace

Fault poner_contadores_al_dia() {
  QString sql = "EXECUTE BLOCK AS BEGIN ";
  const auto corregir = [&](const Contador& contador, const QString& es_bajo) {
    sql += QString("UPDATE %1 SET %2 = (" + QString(contador.mayor) + ") WHERE %2 > 0 AND " + es_bajo + "; ")
               .arg(contador.tabla, contador.columna);
  };
  for (const Contador& contador : {anos_fiscales, periodos_mensuales})
    corregir(contador, "%2 < (" + QString(contador.mayor) + ")");
  // The index alone tells that a month has no higher number. The query `mayor` would also read the last
  // document of each month of each company, which takes seconds when the program starts in a large office.
  corregir(documentos_en_periodo,
           "EXISTS (SELECT 1 FROM documentos_contables "
           "WHERE idf_periodo_mensual = id_periodo_mensual AND secuencia_mes_fiscal > %2)");
  return conexionbd.of_bd().execute(sql + "END") < 0 ? conexionbd.of_bd().fault() : Fault();
}

int f_sq_anos_fiscales(const Text& as_id_empresa) {
  return siguiente_de_la_empresa(anos_fiscales, as_id_empresa, 1);
}

int f_sq_periodos_mensuales(const Text& as_id_empresa, int cuantos) {
  return siguiente_de_la_empresa(periodos_mensuales, as_id_empresa, cuantos);
}

int f_sq_documentos_en_periodo(const Text& as_periodo_mensual, Connection& atr_bd) {
  Text abierto;
  return f_sq_documentos_en_periodo(as_periodo_mensual, atr_bd, abierto);
}

int f_sq_documentos_en_periodo(const Text& as_periodo_mensual, Connection& atr_bd, Text& abierto) {
  return siguiente(atr_bd, documentos_en_periodo, as_periodo_mensual, 1, abierto);
}
