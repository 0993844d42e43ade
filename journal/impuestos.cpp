// VAT and withheld income tax, to the cent.
#include "journal/impuestos.h"

#include <algorithm>

#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

bool es_una_de(const Text& forma, const char* formas) { return match(forma, formas).is_true(); }

Number iva_de(const Text& forma, const Number& neto, const Tasas& tasas) {
  if (forma == "0" || (es_de_compras(forma) && tasas.es_pequeno_contribuyente)) return 0;
  // A, B and C hold it as a share of the price, all others on top.
  const Value partes = es_una_de(forma, "^[ABC]$") ? Value(100) : 100 + tasas.iva;
  return round(neto * tasas.iva / partes, 2);
}

// The company's own rate for its invoices, the party's for all that it buys. What no line books isn't
// withheld: the supplier is owed all.
Number tasa_de_retencion(const DataStore& tipo, const Tasas& tasas) {
  const Text forma = tipo.get(1, "forma_que_afecta_iva");
  if (forma == "1") return tipo.get(1, "tasa_isr");
  const bool se_contabiliza = tipo.get(1, "signo_isr") != 0 || tipo.get(1, "signo_isr_credito") != 0;
  return forma == "0" || es_de_ventas(forma) || !se_contabiliza ? Value(0) : Value(tasas.retencion);
}

// What is withheld from a supplier isn't owed to him. A tax that is booked on both sides settles that by
// itself.
bool baja_lo_que_se_debe(const DataStore& tipo) {
  const Text forma = tipo.get(1, "forma_que_afecta_iva");
  const Number signo_cxp = tipo.get(1, "signo_cxp");
  const bool es_deuda =
      ((forma == "6" || forma == "8") && signo_cxp == 1) || (forma == "7" && signo_cxp == -1);
  return es_deuda && tipo.get(1, "signo_isr") + tipo.get(1, "signo_isr_credito") != 0;
}

}  // namespace

bool es_de_ventas(const Text& forma) { return es_una_de(forma, "^[1-5]$"); }
bool es_de_compras(const Text& forma) { return es_una_de(forma, "^[678]$"); }

Number lo_que_queda(const Number& valor, const Number& aparte) {
  const Value resto = valor - aparte;
  return (valor > 0 && resto > 0) || (valor < 0 && resto < 0) ? resto : Value(0);
}

Contabilizacion contabilizar(const DataStore& tipo, const Total& total, const Tasas& tasas) {
  const Text forma = tipo.get(1, "forma_que_afecta_iva");
  const Number neto = lo_que_queda(total.valor, total.otros_impuestos + total.exportaciones);
  const Number iva = iva_de(forma, neto, tasas);
  const Number retencion = round((neto - iva) * tasa_de_retencion(tipo, tasas) / 100, 2);

  Contabilizacion resultado{.retencion_isr = retencion, .montos = {}};
  const auto llevar = [&](const char* cuenta, const Number& cantidad) {
    const Text id = tipo.get(1, cuenta);
    if (id.is_null()) return;
    const auto misma = std::ranges::find_if(resultado.montos,
                                            [&](const Monto& monto) { return monto.cuenta_contable == id; });
    if (misma == resultado.montos.end())
      resultado.montos.push_back({id, cantidad});
    else
      misma->cantidad += cantidad;
  };
  llevar("cuenta_docto",
         (total.valor - (baja_lo_que_se_debe(tipo) ? retencion : Number())) * tipo.get(1, "signo_contable"));
  // A single cent of VAT is none.
  if (forma != "0")
    llevar("cuenta_iva", abs(iva) * 100 <= 1 ? Value(0) : es_una_de(forma, "^[268AC]$") ? Value(iva) : -iva);
  llevar("cuenta_isr_credito", retencion * tipo.get(1, "signo_isr_credito"));
  llevar("cuenta_isr", retencion * tipo.get(1, "signo_isr"));
  return resultado;
}
