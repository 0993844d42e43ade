// VAT and withheld income tax, to the cent.
#include "journal/impuestos.h"

#include <algorithm>

#include "common/codigos_de_documentos.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

Number cantidad_de(const DataStore& documento, const char* campo) {
  return coalesce(documento.get(1, campo), 0);
}

Number iva_de(const Text& forma, const Number& neto, const Tasas& tasas) {
  if (forma == forma::SinIva || (forma::es_de_compras(forma) && tasas.es_pequeno_contribuyente)) return 0;
  const Value partes = forma::tiene_el_iva_por_dentro(forma) ? Value(100) : 100 + tasas.iva;
  return round(neto * tasas.iva / partes, 2);
}

// The company's own rate for its invoices, the party's for all that it buys.
Number tasa_de_retencion(const DataStore& tipo, const Tasas& tasas) {
  const Text forma = tipo.get(1, "forma_que_afecta_iva");
  if (!se_retiene(tipo)) return 0;
  if (forma == forma::VentaFactura) return tipo.get(1, "tasa_isr");
  return forma::es_de_ventas(forma) ? Value(0) : Value(tasas.retencion);
}

}  // namespace

bool se_retiene(const DataStore& tipo) {
  return tipo.get(1, "forma_que_afecta_iva") == forma::SinIva || tipo.get(1, "signo_isr") != 0 ||
         tipo.get(1, "signo_isr_credito") != 0;
}

Number lo_que_queda(const Number& valor, const Number& aparte) {
  const Value resto = valor - aparte;
  return (valor > 0 && resto > 0) || (valor < 0 && resto < 0) ? resto : Value(0);
}

bool alcanza(const Number& valor, const Number& aparte) {
  return valor == aparte || lo_que_queda(valor, aparte) != 0;
}

Number neto_de(const DataStore& documento) {
  return lo_que_queda(cantidad_de(documento, "valor"),
                      cantidad_de(documento, "otros_impuestos") + cantidad_de(documento, "exportaciones"));
}

Number retencion_de(const DataStore& tipo, const DataStore& documento, const Tasas& tasas) {
  const Text forma = tipo.get(1, "forma_que_afecta_iva");
  if (forma == forma::SinIva) return cantidad_de(documento, "retencion_isr");
  const Number neto = neto_de(documento);
  return round((neto - iva_de(forma, neto, tasas)) * tasa_de_retencion(tipo, tasas) / 100, 2);
}

Number lo_que_lleva_el_total(const DataStore& tipo, const DataStore& documento) {
  const bool se_salda = tipo.get(1, "signo_isr") + tipo.get(1, "signo_isr_credito") == 0;
  return (cantidad_de(documento, "valor") - (se_salda ? Number() : cantidad_de(documento, "retencion_isr"))) *
         tipo.get(1, "signo_contable");
}

std::vector<Monto> montos_de(const DataStore& tipo, const DataStore& documento, const Tasas& tasas) {
  const Text forma = tipo.get(1, "forma_que_afecta_iva");
  const Number iva = iva_de(forma, neto_de(documento), tasas),
               retencion = cantidad_de(documento, "retencion_isr");
  const Number signo_isr = tipo.get(1, "signo_isr"), signo_isr_credito = tipo.get(1, "signo_isr_credito");

  std::vector<Monto> montos;
  Number resto;
  const auto llevar = [&](Monto::Papel papel, const QString& cuenta, const Number& cantidad) {
    const Text id = tipo.get(1, "cuenta_" + cuenta);
    if (id.is_null()) return;
    resto -= cantidad;
    const auto misma =
        std::ranges::find_if(montos, [&](const Monto& monto) { return monto.cuenta.id == id; });
    if (misma == montos.end())
      return montos.push_back(
          {papel, {id, tipo.get(1, "codigo_" + cuenta), tipo.get(1, "nombre_" + cuenta)}, cantidad});
    misma->cantidad += cantidad;
    if (papel == Monto::Complemento) misma->papel = papel;
  };
  llevar(Monto::Documento, "docto", lo_que_lleva_el_total(tipo, documento));
  // A single cent of VAT is none.
  if (forma != forma::SinIva)
    llevar(Monto::Iva, "iva",
           abs(iva) * 100 <= 1                  ? Value(0)
           : forma::lleva_el_iva_al_debe(forma) ? Value(iva)
                                                : -iva);
  llevar(Monto::IsrCredito, "isr_credito", retencion * signo_isr_credito);
  llevar(Monto::Isr, "isr", retencion * signo_isr);
  llevar(Monto::Complemento, "complemento", Number(resto));
  return montos;
}
