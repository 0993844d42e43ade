// Locks months, and writes documents into them.
#include "common/asientos.h"

#include "app/conexiones.h"
#include "app/contadores.h"
#include "app/paciencia.h"
#include "common/salvar.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

Fault bloquear(const Text& id_periodo_mensual, Text& abierto) {
  Connection& bd = conexionbd.of_bd();
  con_paciencia(bd, [&] {
    bd.select("SELECT periodo_abierto FROM periodos_mensuales WHERE id_periodo_mensual = :mes WITH LOCK",
              id_periodo_mensual)
        .into(abierto);
  });
  if (bd.sqlcode() < 0) return bd.sqlerrtext();
  return bd.sqlcode() == 100 ? Fault("El mes ya no existe.") : Fault();
}

Fault numerar(DataStore& documento, const Text& id_periodo_mensual) {
  const int numero = f_sq_documentos_en_periodo(id_periodo_mensual, conexionbd.of_bd());
  if (numero < 0) return conexionbd.of_bd().sqlerrtext();
  documento.set(1, "secuencia", numero);
  return {};
}

// As the database has it by now: two workstations may each have stored a part of their own.
Fault revisar_que_cuadre(const Text& id_documento_contable, const DataStore& detalles) {
  Connection& bd = conexionbd.of_bd();
  Number diferencia, lineas;
  bd.select(
        "SELECT COALESCE(SUM(cantidad), 0), COUNT(*) FROM detalles_de_diario "
        "WHERE idf_documento_contable = :documento",
        id_documento_contable)
      .into(diferencia, lineas);
  if (bd.sqlcode() < 0) return bd.sqlerrtext();
  if (lineas != detalles.row_count())
    return "Otra estación de trabajo cambió este documento. Vuelva a abrirlo";
  if (diferencia != 0) return "El asiento contable no cuadra. No se han salvado los cambios";
  return {};
}

}  // namespace

Text marca_de_tiempo() { return string(now(), "yymmddhhmmssf.fff"); }

Fault bloquear_mes(const Text& id_periodo_mensual) {
  Text abierto;
  return bloquear(id_periodo_mensual, abierto);
}

Fault bloquear_mes_abierto(const Text& id_periodo_mensual) {
  Text abierto;
  if (Fault fallo = bloquear(id_periodo_mensual, abierto)) return fallo;
  if (abierto == "S") return {};
  return "El mes ya está cerrado. Mientras no se abra de nuevo, sus documentos no cambian.";
}

int salvar_asiento(DataStore& documento, DataStore& detalles, const Text& id_periodo_mensual) {
  const bool es_nuevo = documento.row_count() > 0 && documento.get(1, "secuencia").is_null();
  const auto antes = [&]() -> Fault {
    if (Fault fallo = bloquear_mes_abierto(id_periodo_mensual)) return fallo;
    return es_nuevo ? numerar(documento, id_periodo_mensual) : Fault();
  };
  const auto despues = [&]() -> Fault {
    if (documento.row_count() == 0) return {};
    return revisar_que_cuadre(documento.get(1, "id_documento_contable"), detalles);
  };
  if (salvar_listas({&documento, &detalles}, antes, despues) == 1) return 1;
  if (es_nuevo) documento.set(1, "secuencia", null);  // another document may get the number
  return -1;
}
