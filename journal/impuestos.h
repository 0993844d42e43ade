// What the total of a document brings with it: its taxes, and what its type books by itself.
#pragma once

#include <vector>

#include "runtime/values/value.h"

class DataStore;

struct Total {
  Number valor, otros_impuestos, exportaciones;
};
// Of the month and of the document's party, in percent. Purchases from a small taxpayer carry no VAT.
struct Tasas {
  Number iva, retencion;
  bool es_pequeno_contribuyente = false;
};

// An amount on an account: positive for a debit.
struct Monto {
  Text cuenta_contable;
  Number cantidad;
};
struct Contabilizacion {
  Number retencion_isr;
  std::vector<Monto> montos;  // one for each account, 0 where there is nothing to book
};

// How a document type enters the VAT books.
bool es_de_ventas(const Text& forma_que_afecta_iva);
bool es_de_compras(const Text& forma_que_afecta_iva);

// A total less what stands apart in the VAT books. While it is mistyped, and smaller than that, nothing is
// left: no tax turns to the other side.
Number lo_que_queda(const Number& valor, const Number& aparte);

// `tipo` holds the document's type, after d_tipo_de_documento.
Contabilizacion contabilizar(const DataStore& tipo, const Total& total, const Tasas& tasas);
