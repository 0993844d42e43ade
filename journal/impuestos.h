// What the total of a document brings with it: its taxes, and what its type books by itself.
#pragma once

#include <vector>

#include "journal/documento_contable.h"
#include "journal/lineas.h"

// Of the month and of the document's party, in percent. Purchases from a small taxpayer carry no VAT.
struct Tasas {
  Number iva, retencion;
  bool es_pequeno_contribuyente = false;
  bool operator==(const Tasas&) const = default;
};

// Those that the type of a document was read with. Only what one buys is taxed after the party.
Tasas tasas_de(const DocumentoContable& documento);

// What a type books on one of its accounts: positive for a debit.
struct Monto {
  enum Papel { Documento, Iva, IsrCredito, Isr, Complemento };
  Papel papel;
  Cuenta cuenta;
  Number cantidad;

  bool es_un_impuesto() const { return papel != Documento && papel != Complemento; }
  bool operator==(const Monto& otro) const {
    return cuenta.id == otro.cuenta.id && cantidad == otro.cantidad;
  }
};

// A total less what stands apart in the VAT books. While it is mistyped, and smaller than that, nothing is
// left: no tax turns to the other side.
Number lo_que_queda(const Number& valor, const Number& aparte);
bool alcanza(const Number& valor, const Number& aparte);  // whether it isn't smaller

// Whether documents of that type withhold income tax. What a sale or purchase has no account for is paid in
// full: the balances of the parties would be short by a tax that no line books.
bool se_retiene(const DocumentoContable& documento);

// What the VAT is reckoned of.
Number neto_de(const DocumentoContable& documento);

// The income tax that is withheld of the total. Without VAT nobody reckons it: what was typed stays.
Number retencion_de(const DocumentoContable& documento, const Tasas& tasas);

// What the total books on its own account, and moves the balance of a bank by: less what is withheld, which
// isn't paid.
Number lo_que_lleva_el_total(const DocumentoContable& documento);

// One amount for each account of the type, 0 where there is nothing to book. That of the total comes first,
// that of the complement last, and balances the others.
std::vector<Monto> montos_de(const DocumentoContable& documento, const Tasas& tasas);
