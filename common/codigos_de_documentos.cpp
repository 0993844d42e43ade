// Sorts the VAT forms of document types.
#include "common/codigos_de_documentos.h"

#include <algorithm>
#include <initializer_list>

namespace forma {

namespace {

bool es_una_de(const Text& forma, std::initializer_list<const char*> formas) {
  return std::ranges::any_of(formas, [&](const char* una) { return forma == una; });
}

}  // namespace

bool es_de_ventas(const Text& forma) {
  return es_una_de(forma, {VentaFactura, VentaNotaDeCredito, VentaNotaDeDebito, "4", "5"});
}

bool es_de_compras(const Text& forma) {
  return es_una_de(forma, {CompraFactura, CompraNotaDeCredito, CompraNotaDeDebito});
}

bool lleva_el_iva_al_debe(const Text& forma) {
  return es_una_de(forma, {VentaNotaDeCredito, CompraFactura, CompraNotaDeDebito, "A", "C"});
}

bool tiene_el_iva_por_dentro(const Text& forma) { return es_una_de(forma, {"A", "B", "C"}); }

}  // namespace forma
