// Refuses duplicate codes, and asks before the company loses its last active branch.
#include "catalogs/companies/w_sucursales.h"

#include "app/conexiones.h"
#include "common/empresas.h"
#include "common/salvar.h"

namespace {

// Documents find their branch by its code, so active branches can't share one.
Fault revisar_que_no_haya_otra(const Text& id_sucursal) {
  Connection& bd = conexionbd.of_bd();
  Text codigo, otra;
  const bool la_hay = bd.select(R"(
      SELECT FIRST 1 esta.sucursal, COALESCE(otra.nombre, '')
        FROM sucursales esta
        JOIN sucursales otra ON otra.idf_empresa = esta.idf_empresa AND otra.sucursal = esta.sucursal
                            AND otra.id_sucursal <> esta.id_sucursal AND otra.activa = 'S'
       WHERE esta.id_sucursal = :id AND esta.sucursal <> '')",
                                id_sucursal)
                          .into(codigo, otra);
  if (!la_hay) return bd.fault();
  return "Ya hay otra sucursal activa con el código " + codigo + ": \"" + otra +
         "\". Los documentos de una quedarían en los libros de la otra.\r\n\r\n"
         "Escriba otro código, o quite antes la marca de \"Activa\" de la otra.";
}

}  // namespace

// Asks before the last active branch is deactivated or deleted. Without one, VAT books are for the whole
// company, even in months that had a book for each branch.
bool w_sucursales::wf_confirmar() {
  QStringList antes;
  for (const auto& sucursal : dw_1.originals({"activa", "nombre"}))
    if (sucursal[0] == "S") antes << sucursal[1].text();
  if (antes.isEmpty() || dw_1.find("activa", "S") > 0) return true;

  Connection& bd = conexionbd.of_bd();
  const Number documentos = bd.select(
                                  "SELECT COUNT(*) FROM sucursales s JOIN documentos_contables d "
                                  "ON d.idf_sucursal = s.id_sucursal WHERE s.idf_empresa = :empresa",
                                  empresa.id())
                                .value_or(0);
  if (deshacer_si_fallo(bd.fault())) return false;
  return wf_confirmar_documentos_que_siguen(
      antes, documentos,
      "Los libros de IVA por sucursal solo se imprimen mientras una esté activa. Sin ninguna, son siempre de "
      "toda la empresa.");
}

Fault w_sucursales::wf_antes_de_salvar() { return bloquear_empresa(empresa.id()); }

// Checks only new and changed branches, because older versions accepted duplicate codes.
Fault w_sucursales::wf_despues_de_salvar() {
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const bool vuelve = wf_cambio(fila, "activa") && dw_1.get(fila, "activa") == "S";
    if (dw_1.status(fila) != RowStatus::NewModified && !wf_cambio(fila, "sucursal") && !vuelve) continue;
    if (Fault fallo = revisar_que_no_haya_otra(dw_1.get(fila, "id_sucursal"))) {
      ir_a(fila);
      return fallo;
    }
  }
  return {};
}
