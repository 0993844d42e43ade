// Locks months, and writes documents into them.
#include "common/asientos.h"

#include "app/conexiones.h"
#include "app/contadores.h"
#include "app/paciencia.h"
#include "common/clientes_y_proveedores.h"
#include "common/messagebox.h"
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

const Fault lo_cambio_otra = "Otra estación de trabajo cambió este documento. Vuelva a abrirlo";

// Keeps it as it is until the transaction ends.
Fault bloquear_documento(const Text& id_documento_contable, const Text& estado, const Text& vinculo) {
  Connection& bd = conexionbd.of_bd();
  Text estado_actual, vinculo_actual;
  con_paciencia(bd, [&] {
    bd.select(
          "SELECT estado_del_documento, idf_documento_anulacion FROM documentos_contables "
          "WHERE id_documento_contable = :documento WITH LOCK",
          id_documento_contable)
        .into(estado_actual, vinculo_actual);
  });
  if (bd.sqlcode() < 0) return bd.sqlerrtext();
  const bool es_el_mismo =
      bd.sqlcode() == 0 && estado_actual.same_as(estado) && vinculo_actual.same_as(vinculo);
  return es_el_mismo ? Fault() : lo_cambio_otra;
}

Fault numerar(DataStore& documento, const Text& id_periodo_mensual) {
  const int numero = f_sq_documentos_en_periodo(id_periodo_mensual, conexionbd.of_bd());
  if (numero < 0) return conexionbd.of_bd().sqlerrtext();
  documento.set(1, "secuencia", numero);
  return {};
}

// Somebody may have removed it from the register since it was typed.
Fault bloquear_nit_nuevo(const DataStore& documento) {
  if (documento.definition().column_index("nit") < 0) return {};  // the closing entry has none
  const Text nit = documento.get(1, "nit");
  const bool es_el_de_antes =
      !documento.get(1, "secuencia").is_null() && nit.same_as(documento.original(1, "nit"));
  return nit.is_null() || es_el_de_antes ? Fault() : bloquear_nit(nit);
}

// As the database has it by now: two workstations may each have stored a part of their own.
Fault revisar_que_cuadre(const Text& id_documento_contable, const DataStore& detalles) {
  Connection& bd = conexionbd.of_bd();
  Number diferencia, lineas;
  bd.select(
        "SELECT COALESCE(SUM(cantidad), 0), COUNT(idf_cuenta_contable) FROM detalles_de_diario "
        "WHERE idf_documento_contable = :documento",
        id_documento_contable)
      .into(diferencia, lineas);
  if (bd.sqlcode() < 0) return bd.sqlerrtext();
  return lineas != detalles.row_count() || diferencia != 0 ? lo_cambio_otra : Fault();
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
  Number suma;
  for (int fila = 1; fila <= detalles.row_count(); ++fila)
    suma += coalesce(detalles.get(fila, "cantidad"), 0);
  if (suma != 0) {
    messagebox("Error", "El asiento contable no cuadra. No se han salvado los cambios");
    return -1;
  }
  const bool hay_documento = documento.row_count() > 0;
  const bool es_nuevo = hay_documento && documento.get(1, "secuencia").is_null();
  const auto antes = [&]() -> Fault {
    if (Fault fallo = bloquear_mes_abierto(id_periodo_mensual)) return fallo;
    if (!hay_documento) return {};
    if (Fault fallo = bloquear_nit_nuevo(documento)) return fallo;
    if (es_nuevo) return numerar(documento, id_periodo_mensual);
    return bloquear_documento(documento.get(1, "id_documento_contable"),
                              documento.original(1, "estado_del_documento"),
                              documento.original(1, "idf_documento_anulacion"));
  };
  const auto despues = [&]() -> Fault {
    if (documento.row_count() == 0) return {};
    return revisar_que_cuadre(documento.get(1, "id_documento_contable"), detalles);
  };
  if (salvar_listas({&documento, &detalles}, antes, despues) == 1) return 1;
  if (es_nuevo) documento.set(1, "secuencia", null);  // another document may get the number
  return -1;
}

Fault soltar_documento(const Text& id_documento_contable, const Text& estado, const Text& vinculo) {
  if (Fault fallo = bloquear_documento(id_documento_contable, estado, vinculo)) return fallo;
  Connection& bd = conexionbd.of_bd();
  const int sueltos = bd.execute(
      "UPDATE documentos_contables SET idf_documento_anulacion = NULL "
      "WHERE id_documento_contable = :vinculo AND idf_documento_anulacion = :documento",
      vinculo, id_documento_contable);
  return sueltos < 0 ? Fault(bd.sqlerrtext()) : Fault();
}
