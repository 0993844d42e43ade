// Raises counters and reads them back in one transaction, which keeps everybody else waiting in between.
#include "app/contadores.h"

#include "app/conexiones.h"
#include "app/paciencia.h"

namespace {

struct Contador {
  const char *tabla, *columna, *llave;
};

int siguiente(Connection& bd, const Contador& contador, const Text& id) {
  const auto consulta = [&](const char* sql) {
    return QString(sql).arg(contador.tabla, contador.columna, contador.llave);
  };
  const QString sumar = consulta("UPDATE %1 SET %2 = COALESCE(%2, 0) + 1 WHERE %3 = :id");

  int filas = 0;
  con_paciencia(bd, [&] { filas = bd.execute(sumar, id); });
  if (filas <= 0) return filas;

  Number numero;
  bd.select(consulta("SELECT %2 FROM %1 WHERE %3 = :id"), id).into(numero);
  return bd.fault() ? -1 : int(numero);
}

int siguiente_de_la_empresa(const char* columna, const Text& id_empresa) {
  Connection& bd = conexionalternabd.of_bd();
  if (bd.is_in_doubt()) bd.rollback();  // a number whose answer was lost stays unused
  const int numero = siguiente(bd, {"empresas", columna, "id_empresa"}, id_empresa);
  if (numero < 0) return numero;  // the transaction holds nothing, and its error can still be told
  return bd.commit() ? -1 : numero;
}

}  // namespace

int f_sq_anos_fiscales(const Text& as_id_empresa) {
  return siguiente_de_la_empresa("sq_anos_fiscales", as_id_empresa);
}

int f_sq_periodos_mensuales(const Text& as_id_empresa) {
  return siguiente_de_la_empresa("sq_periodos_mensuales", as_id_empresa);
}

int f_sq_documentos_en_periodo(const Text& as_periodo_mensual, Connection& atr_bd) {
  return siguiente(atr_bd, {"periodos_mensuales", "sq_doctos_en_periodo", "id_periodo_mensual"},
                   as_periodo_mensual);
}
