// What goes with the last active branch.
#include "catalogs/companies/w_sucursales.h"

#include "app/conexiones.h"
#include "common/salvar.h"

// Without any, the VAT books are those of the whole company, also of months whose books were the branches'.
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
  if (const Fault fallo = bd.fault()) return desistir(fallo) > 0;
  return wf_confirmar_documentos_que_siguen(
      antes, documentos,
      "Los libros de IVA por sucursal solo se imprimen mientras una esté activa. Sin ninguna, son siempre de "
      "toda la empresa.");
}
