// Classifies document types by their VAT code.
#include "common/codigos_de_documentos.h"

#include <algorithm>
#include <initializer_list>

namespace forma {

namespace {

// Each question about a VAT code is answered by comparing it with a short fixed list, so a code
// that is in no list, such as SinIva, gives false everywhere.
bool es_una_de(const Text& forma, std::initializer_list<const char*> formas) {
  return std::ranges::any_of(formas, [&](const char* una) { return forma == una; });
}

}  // namespace

bool es_de_compras(const Text& forma) {
  return es_una_de(forma, {CompraFactura, CompraNotaDeCredito, CompraNotaDeDebito});
}

bool es_de_ventas(const Text& forma) { return en_libro_de_ventas(forma) || es_una_de(forma, {"4", "5"}); }

bool en_libro_de_ventas(const Text& forma) {
  return es_una_de(forma, {VentaFactura, VentaNotaDeCredito, VentaNotaDeDebito});
}

bool en_libros_de_iva(const Text& forma) { return en_libro_de_ventas(forma) || es_de_compras(forma); }

bool lleva_el_iva_al_debe(const Text& forma) {
  return es_una_de(forma, {VentaNotaDeCredito, CompraFactura, CompraNotaDeDebito, "A", "C"});
}

// A total of 100.00 with code A carries 12.00 of VAT, while 12/112 of it would be 10.71. B is here
// but not among the debits above, so its VAT goes to the credit side.
bool lleva_el_iva_sobre_el_total(const Text& forma) { return es_una_de(forma, {"A", "B", "C"}); }

bool le_falta_la_cuenta_de_iva(const Text& forma, const Value& cuenta_de_iva) {
  return en_libro_de_ventas(forma) && cuenta_de_iva.is_null();
}

}  // namespace forma
