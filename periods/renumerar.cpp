// Writes the numbers one by one, while the month is locked.
#include "periods/renumerar.h"

#include "app/conexiones.h"
#include "common/asientos.h"
#include "common/periodos.h"
#include "runtime/database/query.h"
#include "runtime/window/progress.h"

namespace {

const char* const otros_documentos =
    "Otra estación de trabajo guardó o borró documentos de este mes. Revise la lista y vuelva a intentarlo.";

// Also those whose number stays: somebody may have changed it since the list was read.
Fault numerar(const Text& id_periodo_mensual, const std::vector<Text>& documentos) {
  Connection& bd = conexionbd.of_bd();
  Progress avance("Renumerando los documentos");
  Query numeracion(bd,
                   "UPDATE documentos_contables SET secuencia_mes_fiscal = :numero "
                   "WHERE id_documento_contable = :documento AND idf_periodo_mensual = :mes");
  int numero = 0;
  for (const Text& documento : documentos) {
    const int filas = numeracion.execute({++numero, documento, id_periodo_mensual});
    if (filas < 0) return "No pude asegurar los cambios en la base de datos\r\n\r\n" + bd.sqlerrtext();
    if (filas == 0) return otros_documentos;
    avance.reach(numero, qint64(documentos.size()));
  }
  return {};
}

}  // namespace

Fault renumerar_mes(const Text& id_periodo_mensual, const std::vector<Text>& documentos) {
  if (Fault fallo = bloquear_mes_abierto(id_periodo_mensual)) return fallo;
  Connection& bd = conexionbd.of_bd();
  const Number guardados = f_conteo_documentos_periodo_mensual(id_periodo_mensual);
  if (Fault fallo = bd.fault()) return fallo;
  if (guardados != documentos.size()) return otros_documentos;
  if (Fault fallo = numerar(id_periodo_mensual, documentos)) return fallo;
  if (bd.execute(
          "UPDATE periodos_mensuales SET sq_doctos_en_periodo = :numero WHERE id_periodo_mensual = :mes",
          documentos.size(), id_periodo_mensual) == 1)
    return {};
  return "No pude cambiar el valor de la secuencia en el periodo mensual\r\n\r\n" + bd.sqlerrtext();
}
