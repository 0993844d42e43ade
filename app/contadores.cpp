// Raises counters above what they have numbered and reads them back in one transaction, which keeps everybody
// else waiting in between.
#include "app/contadores.h"

#include "app/conexiones.h"
#include "app/paciencia.h"

namespace {

// Books that came from an archive may hold higher numbers than their counter says.
struct Contador {
  const char *tabla, *columna, *llave;
  const char* mayor;  // the highest number in the books
};

constexpr Contador anos_fiscales{"empresas", "sq_anos_fiscales", "id_empresa", R"(
    SELECT MAX(IIF(ano SIMILAR TO '[0-9]{1,9}', CAST(ano AS INTEGER), 0)) FROM periodos_anuales
     WHERE idf_empresa = id_empresa)"};
constexpr Contador periodos_mensuales{"empresas", "sq_periodos_mensuales", "id_empresa", R"(
    SELECT MAX(secuencia) FROM periodos_anuales
      JOIN periodos_mensuales ON idf_periodo_anual = id_periodo_anual
     WHERE idf_empresa = id_empresa)"};
constexpr Contador documentos_en_periodo{"periodos_mensuales", "sq_doctos_en_periodo", "id_periodo_mensual",
                                         R"(
    SELECT FIRST 1 secuencia_mes_fiscal FROM documentos_contables
     WHERE idf_periodo_mensual = id_periodo_mensual
     ORDER BY idf_periodo_mensual DESC, secuencia_mes_fiscal DESC)"};

int siguiente(Connection& bd, const Contador& contador, const Text& id) {
  const auto consulta = [&](const QString& sql) {
    return sql.arg(contador.tabla, contador.columna, contador.llave);
  };
  // Only an empty counter asks the books: they are read slowly, and where two programs share the engine,
  // reading them at each number could leave both waiting for each other. The start puts the others right.
  const QString sumar = consulta("UPDATE %1 SET %2 = IIF(COALESCE(%2, 0) = 0, COALESCE((" +
                                 QString(contador.mayor) + "), 0), %2) + 1 WHERE %3 = :id");

  int filas = 0;
  con_paciencia(bd, [&] { filas = bd.execute(sumar, id); });
  if (filas <= 0) return filas;

  Number numero;
  bd.select(consulta("SELECT %2 FROM %1 WHERE %3 = :id"), id).into(numero);
  return bd.fault() ? -1 : int(numero);
}

int siguiente_de_la_empresa(const Contador& contador, const Text& id_empresa) {
  Connection& bd = conexionalternabd.of_bd();
  if (bd.is_in_doubt()) bd.rollback();  // a number whose answer was lost stays unused
  const int numero = siguiente(bd, contador, id_empresa);
  if (numero < 0) return numero;  // the transaction holds nothing, and its error can still be told
  return bd.commit() ? -1 : numero;
}

}  // namespace

Fault poner_contadores_al_dia() {
  for (const Contador& contador : {anos_fiscales, periodos_mensuales, documentos_en_periodo}) {
    const QString sql = QString("UPDATE %1 SET %2 = (" + QString(contador.mayor) +
                                ") WHERE %2 > 0 AND %2 < (" + contador.mayor + ")")
                            .arg(contador.tabla, contador.columna);
    if (conexionbd.of_bd().execute(sql) < 0) return conexionbd.of_bd().sqlerrtext();
  }
  return {};
}

int f_sq_anos_fiscales(const Text& as_id_empresa) {
  return siguiente_de_la_empresa(anos_fiscales, as_id_empresa);
}

int f_sq_periodos_mensuales(const Text& as_id_empresa) {
  return siguiente_de_la_empresa(periodos_mensuales, as_id_empresa);
}

int f_sq_documentos_en_periodo(const Text& as_periodo_mensual, Connection& atr_bd) {
  return siguiente(atr_bd, documentos_en_periodo, as_periodo_mensual);
}
