// Reads another document, and says what one gets of it.
#include "journal/modelo.h"

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"

bool Modelo::leer(const Text& id) {
  for (DataStore* lista : {&encabezado, &lineas, &tipo}) lista->set_transaction(conexionbd.of_bd());
  if (encabezado.retrieve(id) < 0 || lineas.retrieve(id) < 0 ||
      tipo.retrieve(documento.get("idf_documento"), documento.get("idf_periodo_mensual"),
                    documento.get("nit"), null) < 0)
    return false;
  if (documento.get("estado_del_documento") != estado::Reversion) return true;
  for (const char* importe : importes_de_documento) documento.set(importe, -documento.get(importe));
  for (int fila = 1; fila <= lineas.row_count(); ++fila)
    lineas.set(fila, "cantidad", -lineas.get(fila, "cantidad"));
  return true;
}

bool Modelo::sirve_para(const DocumentoContable& otro) const {
  const Text factura = otro.es_de_compras() ? forma::CompraFactura : forma::VentaFactura;
  return documento.forma() == otro.forma() || (otro.es_nota_de_credito() && documento.forma() == factura);
}

std::vector<int> Modelo::las_que_faltan(const DataStore& asiento) const {
  std::vector<int> faltan;
  for (int fila = 1; fila <= lineas.row_count(); ++fila) {
    const Text cuenta = lineas.get(fila, "idf_cuenta_contable");
    if (asiento.find("cuenta_contable", cuenta) == 0 && lineas.find("idf_cuenta_contable", cuenta) == fila)
      faltan.push_back(fila);
  }
  return faltan;
}
