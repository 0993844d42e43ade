// Reads another document, and says what one gets of it.
#include "journal/modelo.h"

#include <algorithm>

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"

bool Modelo::leer(const Text& id) {
  for (DataStore* lista : {&encabezado, &lineas, &tipo}) lista->set_transaction(conexionbd.of_bd());
  if (encabezado.retrieve(id) < 0 || lineas.retrieve(id) < 0 ||
      tipo.retrieve(documento.get("idf_documento"), documento.get("idf_periodo_mensual"),
                    documento.get("nit"), null) < 0)
    return false;
  if (documento.get("estado_del_documento") == estado::Reversion) {
    for (const char* importe : importes_de_documento) documento.set(importe, -documento.get(importe));
    for (int fila = 1; fila <= lineas.row_count(); ++fila)
      lineas.set(fila, "cantidad", -lineas.get(fila, "cantidad"));
  }
  montos = montos_de(documento, tasas_de(documento));
  return true;
}

bool Modelo::sirve_para(const DocumentoContable& otro) const {
  const Text factura = otro.es_de_compras() ? forma::CompraFactura : forma::VentaFactura;
  return documento.forma() == otro.forma() || (otro.es_nota_de_credito() && documento.forma() == factura);
}

void Modelo::juntar_cuentas() {
  for (int fila = lineas.row_count(); fila > 1; --fila) {
    const int primera = lineas.find("idf_cuenta_contable", lineas.get(fila, "idf_cuenta_contable"));
    if (primera == fila) continue;
    lineas.set(primera, "cantidad", lineas.get(primera, "cantidad") + lineas.get(fila, "cantidad"));
    lineas.remove(fila);
  }
}

// On the account of its type, or with its amount elsewhere.
const Monto* Modelo::parte_del_total(int fila) const {
  const Text cuenta = lineas.get(fila, "idf_cuenta_contable");
  auto parte = std::ranges::find_if(montos, [&](const Monto& monto) { return monto.cuenta.id == cuenta; });
  if (parte == montos.end())
    parte = std::ranges::find_if(montos, [&](const Monto& monto) {
      return monto.papel != Monto::Complemento && monto.cantidad != 0 &&
             monto.cantidad == lineas.get(fila, "cantidad") &&
             lineas.find("idf_cuenta_contable", monto.cuenta.id) == 0;
    });
  return parte == montos.end() || parte->papel == Monto::Complemento ? nullptr : &*parte;
}

Cuenta Modelo::cuenta_en(const std::vector<Monto>& alli, int fila) const {
  const Monto* parte = parte_del_total(fila);
  if (parte && (parte->papel != Monto::Documento || !deja_su_total))
    if (const auto suya = std::ranges::find(alli, parte->papel, &Monto::papel); suya != alli.end())
      return suya->cuenta;
  return {lineas.get(fila, "idf_cuenta_contable"), lineas.get(fila, "cuenta"),
          lineas.get(fila, "nombre_de_cuenta")};
}

int Modelo::total_en_otra_cuenta(const DocumentoContable& otro) const {
  for (int fila = 1; fila <= lineas.row_count(); ++fila) {
    const Text cuenta = lineas.get(fila, "idf_cuenta_contable");
    const Monto* parte = parte_del_total(fila);
    if (parte && parte->papel == Monto::Documento && cuenta != parte->cuenta.id &&
        cuenta != otro.del_tipo("cuenta_docto") &&
        (lineas.get(fila, "es_efectivo") == "N" || otro.del_tipo("docto_es_efectivo") == "N"))
      return fila;
  }
  return 0;
}

bool Modelo::se_va_en(const std::vector<Monto>& alli, int fila) const {
  const auto hay = [](const Monto& monto) { return monto.cantidad != 0; };
  const Monto* parte = parte_del_total(fila);
  return parte && parte->es_un_impuesto() && hay(*parte) && std::ranges::any_of(alli, hay) &&
         std::ranges::none_of(alli,
                              [&](const Monto& monto) { return monto.papel == parte->papel && hay(monto); });
}

std::vector<Monto> Modelo::montos_en(const std::vector<Monto>& alli) const {
  std::vector<Monto> suyos = montos;
  std::erase_if(suyos, [&](Monto& monto) {
    const auto suya = std::ranges::find(alli, monto.papel, &Monto::papel);
    if (suya == alli.end()) return alli.empty() || !monto.es_un_impuesto();
    monto.cuenta = suya->cuenta;
    return false;
  });
  return suyos;
}
