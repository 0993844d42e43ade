// Raises counters above what they have numbered. Nobody else gets at one until the transaction ends.
#include "app/contadores.h"

#include "app/conexiones.h"
#include "runtime/database/patience.h"

namespace {

// Books that came from an archive may hold higher numbers than their counter says.
struct Contador {
  const char *tabla, *columna, *llave;
  const char* estado;  // of what is numbered, "S" where it may be
  const char* mayor;   // the highest number in the books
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

// Others wait from the lock on, so all of it is one question. Where the lock is waited for, an UPDATE alone
// would have to be repeated.
//
// Only an empty counter asks the books: they are read slowly, and where two programs share the engine,
// reading them at each number could leave both waiting for each other. The start puts the others right.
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

// The last one of so many.
int siguiente(Connection& bd, const Contador& contador, const Text& id, int cuantos, Text& estado) {
  const QString sql =
      QString(sumar).arg(contador.tabla, contador.columna, contador.llave, contador.estado, contador.mayor);
  Number numero;
  const auto contar = [&] { bd.select(sql, id, cuantos).into(numero, estado); };
  with_patience(bd, contar);
  // Whoever waited while another workstation restored a backup finds the row deleted, and then the one in its
  // place.
  if (bd.sqlcode() == 100) with_patience(bd, contar);
  return bd.fault() ? -1 : int(numero);
}

int siguiente_de_la_empresa(const Contador& contador, const Text& id_empresa, int cuantos) {
  Connection& bd = conexionalternabd.of_bd();
  bd.rollback();  // a number whose answer was lost stays unused
  Text estado;
  const int numero = siguiente(bd, contador, id_empresa, cuantos, estado);
  if (numero < 0) return numero;  // the transaction holds nothing, and its error can still be told
  return bd.commit() ? -1 : numero;
}

}  // namespace

Fault poner_contadores_al_dia() {
  QString sql = "EXECUTE BLOCK AS BEGIN ";
  for (const Contador& contador : {anos_fiscales, periodos_mensuales, documentos_en_periodo})
    sql += QString("UPDATE %1 SET %2 = (" + QString(contador.mayor) + ") WHERE %2 > 0 AND %2 < (" +
                   contador.mayor + "); ")
               .arg(contador.tabla, contador.columna);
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
