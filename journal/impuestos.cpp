// Calculates VAT and withheld income tax, to the cent.
#include "journal/impuestos.h"

#include <algorithm>

#include "common/codigos_de_documentos.h"
#include "runtime/values/functions.h"

namespace {

Number iva_de(const Text& forma, const Number& neto, const Tasas& tasas) {
  if (forma == forma::SinIva || (forma::es_de_compras(forma) && tasas.es_pequeno_contribuyente)) return 0;
  // Where the total already contains the VAT, 112 at 12 percent gives 112 * 12 / 112 = 12. Where
  // the VAT is calculated on the whole total, 100 gives 100 * 12 / 100 = 12.
  const Value partes = forma::lleva_el_iva_sobre_el_total(forma) ? Value(100) : 100 + tasas.iva;
  return round(neto * tasas.iva / partes, 2);
}

// The company's own rate applies to its invoices, that of the party to all purchases.
Number tasa_de_retencion(const DocumentoContable& documento, const Tasas& tasas) {
  const Text forma = documento.forma();
  if (!se_retiene(documento)) return 0;
  if (forma == forma::VentaFactura) return documento.del_tipo("tasa_isr");
  return forma::es_de_ventas(forma) ? Value(0) : Value(tasas.retencion);
}

}  // namespace

Tasas tasas_de(const DocumentoContable& documento) {
  Tasas tasas;
  if (documento.lleva_iva()) tasas.iva = documento.del_tipo("tasa_de_iva");
  if (documento.lleva_iva() && !documento.es_de_ventas()) {
    tasas.retencion = documento.del_tipo("tasa_de_retencion");
    tasas.es_pequeno_contribuyente = documento.del_tipo("pequeno_contribuyente") == "S";
  }
  return tasas;
}

bool se_retiene(const DocumentoContable& documento) {
  return !documento.lleva_iva() || documento.del_tipo("signo_isr") != 0 ||
         documento.del_tipo("signo_isr_credito") != 0;
}

Number lo_que_queda(const Number& valor, const Number& aparte) {
  const Value resto = valor - aparte;
  // The rest must keep the sign of `valor`: -100 less -30 gives -70, but 100 less 130 gives 0, not
  // -30.
  return (valor > 0 && resto > 0) || (valor < 0 && resto < 0) ? resto : Value(0);
}

bool cubre_sus_partes(const Number& valor, const Number& aparte) {
  // lo_que_queda returns 0 both when the parts use up the total and when they exceed it. The
  // comparison tells these apart: 100 covers 100, but not 130.
  return valor == aparte || lo_que_queda(valor, aparte) != 0;
}

Number neto_de(const DocumentoContable& documento) {
  return lo_que_queda(documento.cantidad("valor"),
                      documento.cantidad("otros_impuestos") + documento.cantidad("exportaciones"));
}

Number retencion_de(const DocumentoContable& documento, const Tasas& tasas) {
  const Text forma = documento.forma();
  if (forma == forma::SinIva) return documento.cantidad("retencion_isr");
  const Number neto = neto_de(documento);
  // The VAT is taken off first: if 112 contain a VAT of 12, a rate of 5 percent withholds 5 from
  // the remaining 100.
  return round((neto - iva_de(forma, neto, tasas)) * tasa_de_retencion(documento, tasas) / 100, 2);
}

Number lo_que_lleva_el_total(const DocumentoContable& documento) {
  return (documento.cantidad("valor") -
          documento.cantidad("retencion_isr") * documento.del_tipo("total_va_sin_isr")) *
         documento.del_tipo("signo_contable");
}

std::vector<Monto> montos_de(const DocumentoContable& documento, const Tasas& tasas) {
  const Text forma = documento.forma();
  // The withheld tax is read from the header, so a result of retencion_de counts here only once it
  // is stored there.
  const Number iva = iva_de(forma, neto_de(documento), tasas),
               retencion = documento.cantidad("retencion_isr");
  const Number signo_isr = documento.del_tipo("signo_isr"),
               signo_isr_credito = documento.del_tipo("signo_isr_credito");

  std::vector<Monto> montos;
  Number resto;
  // Subtracts each booked amount from `resto`, which so becomes the complement: -112 for the total
  // and 12 for the VAT leave 100. A part without an account returns before that, and its amount
  // stays in the complement.
  const auto llevar = [&](Monto::Papel papel, const QString& cuenta, const Number& cantidad) {
    const Text id = documento.del_tipo("cuenta_" + cuenta);
    if (id.is_null()) return;
    resto -= cantidad;
    const auto misma =
        std::ranges::find_if(montos, [&](const Monto& monto) { return monto.cuenta.id == id; });
    // A tax on an account that is already listed is added to that entry, which keeps its `papel`.
    // The complement replaces the entry and takes over its amount, so that it still comes last.
    if (misma != montos.end() && papel != Monto::Complemento) return void(misma->cantidad += cantidad);
    const Number suma = cantidad + (misma == montos.end() ? Number(0) : misma->cantidad);
    if (misma != montos.end()) montos.erase(misma);
    montos.push_back(
        {papel, {id, documento.del_tipo("codigo_" + cuenta), documento.del_tipo("nombre_" + cuenta)}, suma});
  };
  llevar(Monto::Documento, "docto", lo_que_lleva_el_total(documento));
  // A VAT of a single cent isn't booked.
  if (forma != forma::SinIva)
    llevar(Monto::Iva, "iva",
           abs(iva) * 100 <= 1                  ? Value(0)
           : forma::lleva_el_iva_al_debe(forma) ? Value(iva)
                                                : -iva);
  llevar(Monto::IsrCredito, "isr_credito", retencion * signo_isr_credito);
  llevar(Monto::Isr, "isr", retencion * signo_isr);
  // Passes a copy, because `cantidad` is a reference: with `resto` itself, the subtraction in
  // `llevar` would make it 0 before the amount is stored.
  llevar(Monto::Complemento, "complemento", Number(resto));
  return montos;
}
