// The taxes of a document, and the amounts that its type books for the total.
#pragma once

#include <vector>

#include "journal/documento_contable.h"
#include "journal/lineas.h"

// The tax rates of the month and of the document's party, in percent. Purchases from a small taxpayer carry
// no VAT.
struct Tasas {
  Number iva, retencion;
  bool es_pequeno_contribuyente = false;
  bool operator==(const Tasas&) const = default;
};

// The rates that were read together with the document's type. The party's rates don't apply to sales.
Tasas tasas_de(const DocumentoContable& documento);

// The amount that a type books on one of its accounts, positive for a debit.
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

// The total less `aparte`, for example its exports. 0 if a mistyped total is smaller than `aparte`: otherwise
// the taxes would change from debit to credit, or the reverse.
Number lo_que_queda(const Number& valor, const Number& aparte);
bool cubre_sus_partes(const Number& valor, const Number& aparte);

// Whether income tax may be withheld. Not in a sale or purchase whose type has no account for it: the tax
// would be subtracted from the party's balance, but no line would book it.
bool se_retiene(const DocumentoContable& documento);

// The amount on which the VAT is calculated: the total less exports and other taxes.
Number neto_de(const DocumentoContable& documento);

// The income tax withheld from the total. In documents without VAT it isn't calculated, and stays as it was
// typed.
Number retencion_de(const DocumentoContable& documento, const Tasas& tasas);

// What the total books on its own account, and adds to the balance of a bank: the total less the withheld
// tax, which isn't paid.
Number lo_que_lleva_el_total(const DocumentoContable& documento);

// The amounts that the type books, one for each of its accounts; 0 if there is nothing to book. The total
// comes first. The complement (the expense or income that balances the others) comes last.
std::vector<Monto> montos_de(const DocumentoContable& documento, const Tasas& tasas);
