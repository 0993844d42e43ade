// Writes the documents' new numbers while the month is locked.
#include "periods/renumerar.h"

#include "app/conexiones.h"
#include "common/asientos.h"
#include "common/periodos.h"
#include "runtime/window/progress.h"

namespace {

const char* const otros_documentos =
    "Otra estación de trabajo guardó o borró documentos de este mes. Revise la lista y vuelva a intentarlo.";

// Also writes numbers that seem unchanged: another workstation may have changed them since the list was read.
Fault numerar(const Text& id_periodo_mensual, const std::vector<Text>& documentos) {
  Connection& bd = conexionbd.of_bd();
  Progress avance("Renumerando los documentos");
  avance.step("Guardando los números");
  constexpr std::size_t juntos = 320;  // shows the progress after four requests of 80 documents
  for (std::size_t desde = 0; desde < documentos.size(); desde += juntos) {
    const std::size_t hasta = std::min(desde + juntos, documentos.size());
    std::vector<Value> numeros;
    // `i` counts through all batches, so the numbers continue: the second batch starts at 321.
    // With 500 documents, it has the remaining 180.
    for (std::size_t i = desde; i < hasta; ++i)
      numeros.insert(numeros.end(), {i + 1, documentos[i], id_periodo_mensual});
    const int numerados = bd.execute_all(
        "UPDATE documentos_contables SET secuencia_mes_fiscal = :numero "
        "WHERE id_documento_contable = :documento AND idf_periodo_mensual = :mes",
        numeros);
    if (numerados < 0) return "No pude asegurar los cambios en la base de datos\r\n\r\n" + bd.sqlerrtext();
    // Fewer rows than documents means that one was deleted or moved to another month: in a batch
    // from 320 to 500, 179 rows give 499. Earlier batches are already written by then, so the
    // caller must roll back after a fault.
    if (desde + std::size_t(numerados) < hasta) return otros_documentos;
    avance.reach(qint64(hasta), qint64(documentos.size()));
  }
  return {};
}

}  // namespace

Fault renumerar_mes(const Text& id_periodo_mensual, const std::vector<Text>& documentos) {
  // The lock comes first, so that the count below still holds while the numbers are written.
  if (Fault fallo = bloquear_mes_abierto(id_periodo_mensual)) return fallo;
  Connection& bd = conexionbd.of_bd();
  const Number guardados = f_conteo_documentos_periodo_mensual(id_periodo_mensual);
  if (Fault fallo = bd.fault()) return fallo;
  // Finds documents added since the list was read, which numerar() can't notice, because it only
  // touches those in the list.
  if (guardados != documentos.size()) return otros_documentos;
  if (Fault fallo = numerar(id_periodo_mensual, documentos)) return fallo;
  // Exactly one row must change. An empty month sets the sequence to 0, so its next document gets
  // number 1.
  if (bd.execute(
          "UPDATE periodos_mensuales SET sq_doctos_en_periodo = :numero WHERE id_periodo_mensual = :mes",
          documentos.size(), id_periodo_mensual) == 1)
    return {};
  return "No pude cambiar el valor de la secuencia en el periodo mensual\r\n\r\n" + bd.sqlerrtext();
}
