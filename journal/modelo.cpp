// Reads the model (the document to copy), and calculates the lines that another document gets from it.
#include "journal/modelo.h"

#include <algorithm>

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"
#include "journal/descripcion.h"
#include "runtime/values/functions.h"

namespace {

using Copia = std::vector<LineaCopiada>;

void juntar_cuentas(DataStore& lineas) {
  for (int fila = lineas.row_count(); fila > 1; --fila) {
    const int primera = lineas.find("cuenta_contable", lineas.get(fila, "cuenta_contable"));
    if (primera == fila) continue;
    lineas.set(primera, "cantidad", lineas.get(primera, "cantidad") + lineas.get(fila, "cantidad"));
    lineas.remove(fila);
  }
}

// Whether one document debits what the other credits, like an invoice and its credit note, or a receipt and a
// payment.
bool son_opuestos(const DocumentoContable& uno, const DocumentoContable& otro) {
  return uno.forma() != otro.forma() ||
         (!uno.del_tipo("cuenta_docto").is_null() && !otro.del_tipo("cuenta_docto").is_null() &&
          uno.del_tipo("signo_contable") * otro.del_tipo("signo_contable") < 0);
}

LineaCopiada* linea_de(Copia& copia, Monto::Papel papel) {
  const auto linea = std::ranges::find(copia, papel, &LineaCopiada::papel);
  return linea == copia.end() ? nullptr : &*linea;
}

// Rounds the lines so that their sum stays right to the cent. For this it rounds the running sums: 33.333,
// 66.667 and 100 give lines of 33.33, 33.34 and 33.33.
void redondear_las_partes(Copia& copia) {
  Number debe, haber;
  for (const bool es_el_total : {false, true})
    for (LineaCopiada& linea : copia) {
      if ((linea.papel == Monto::Documento) != es_el_total) continue;
      Number& suma = linea.cantidad > 0 ? debe : haber;
      const Number antes = round(suma, 2);
      suma += linea.cantidad;
      linea.cantidad = round(suma, 2) - antes;
    }
}

// Balances the copy by changing the amounts of its expense or income lines in proportion. The last of them
// gets the remaining cents.
//
// Lines on the same side as the total, debit or credit, keep their amounts: they are parts of the total that
// were paid in another way, for example in cash.
void repartir_el_resto(Copia& copia, const Number& del_total) {
  const LineaCopiada* total = linea_de(copia, Monto::Documento);
  const Number lado = total ? total->cantidad : del_total;
  std::vector<LineaCopiada*> gastos;
  Number gasto, queda;
  for (LineaCopiada& linea : copia)
    if (linea.papel == Monto::Complemento && linea.cantidad * lado <= 0) {
      gastos.push_back(&linea);
      gasto += linea.cantidad;
    } else {
      queda -= linea.cantidad = round(linea.cantidad, 2);
    }
  const Number resto = queda;
  for (LineaCopiada* linea : gastos) {
    if (lado != 0 && gasto != 0) linea->cantidad = linea->cantidad * resto / gasto;
    queda -= linea->cantidad = round(linea->cantidad, 2);
  }
  if (!gastos.empty()) gastos.back()->cantidad += queda;
}

// Completes the copy of a model whose lines have accounts but no amounts. `de_su_tipo` are the total and the
// taxes of the model, `alli` those of the new document, which get lines on the accounts of the new type. If
// one other line is left, it gets the expense. If several are left, the user divides the expense.
Copia poner_importes(Copia copia, const std::vector<Monto>& de_su_tipo, const std::vector<Monto>& alli,
                     const Text& descripcion) {
  const auto es_un_gasto = [](const Monto& monto) { return monto.papel == Monto::Complemento; };
  const auto linea_en = [&](const Text& cuenta) {
    return std::ranges::find_if(
        copia, [&](const LineaCopiada& linea) { return es_un_gasto(linea) && linea.cuenta.id == cuenta; });
  };
  for (LineaCopiada& linea : copia) linea.va_sin_importe = true;
  Number resto;
  for (const Monto& monto : alli) {
    if (es_un_gasto(monto)) continue;
    const auto suyo = std::ranges::find(de_su_tipo, monto.papel, &Monto::papel);
    auto linea = suyo == de_su_tipo.end() ? copia.end() : linea_en(suyo->cuenta.id);
    if (linea == copia.end()) linea = linea_en(monto.cuenta.id);
    if (linea == copia.end())
      linea = copia.insert(std::ranges::find_if(copia, es_un_gasto), {monto, descripcion});
    static_cast<Monto&>(*linea) = monto;
    resto -= monto.cantidad;
  }
  for (const Monto& suyo : de_su_tipo)  // removes taxes that the new type doesn't book
    if (suyo.es_un_impuesto() && !alli.empty() && !linea_de(copia, suyo.papel))
      if (const auto linea = linea_en(suyo.cuenta.id); linea != copia.end()) copia.erase(linea);
  const auto gastos = std::ranges::count_if(copia, es_un_gasto);
  if (gastos == 1) linea_de(copia, Monto::Complemento)->cantidad = resto;
  if (gastos == 0 && !alli.empty() && es_un_gasto(alli.back())) copia.push_back({alli.back(), descripcion});
  return copia;
}

}  // namespace

bool Modelo::leer(const Text& id, bool es_plantilla) {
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
  es_plantilla_ = es_plantilla;
  sin_importes_ = lineas.find_where("cantidad <> 0") == 0;
  if (es_plantilla) juntar_cuentas(lineas);
  if (!sin_importes_) del_total_.reconocer(montos_de(documento, tasas_de(documento)));
  return true;
}

bool Modelo::sirve_para(const DocumentoContable& otro) const {
  const Text factura = otro.es_de_compras() ? forma::CompraFactura : forma::VentaFactura;
  return documento.forma() == otro.forma() || (otro.es_nota_de_credito() && documento.forma() == factura);
}

int Modelo::total_en_otra_cuenta(const DocumentoContable& otro) const {
  const int fila = del_total_.fila_de(Monto::Documento);
  const Text cuenta = lineas.get(fila, "cuenta_contable"), suya = otro.del_tipo("cuenta_docto");
  const bool es_otra = cuenta != documento.del_tipo("cuenta_docto") && cuenta != suya;
  const bool son_efectivo =
      lineas.get(fila, "es_efectivo") == "S" && otro.del_tipo("docto_es_efectivo") == "S";
  return es_otra && !son_efectivo ? fila : 0;
}

// For an invoice of 1,120 with 50 of withheld tax, the type books a total of 1,070. If the model's line has
// another amount, and no line has the 50, the total contains them. For example, nothing was withheld in
// the end, so the user deleted the line of the tax and entered 1,120. Or the type books the tax in another
// way now.
Number Modelo::su_total(const std::vector<Monto>& aqui) const {
  Number total = aqui.front().cantidad;
  if (del_total_.esta_intacta(del_total_.fila_de(Monto::Documento))) return total;
  for (const Monto& monto : aqui)
    if (monto.papel == Monto::Isr || monto.papel == Monto::IsrCredito)
      total += monto.cantidad - coalesce(lineas.get(del_total_.fila_de(monto.papel), "cantidad"), 0);
  return total;
}

bool Modelo::retuvo_de_otra_manera() const {
  const Number retencion = documento.cantidad("retencion_isr");
  const int suya = del_total_.fila_de(Monto::Isr);
  const bool sigue_igual = del_total_.esta_intacta(suya) && del_total_.esta_en_su_cuenta(suya);
  if (retencion == 0 || documento.del_tipo("cuenta_docto").is_null() || sigue_igual) return false;
  for (int fila = 1; fila <= lineas.row_count(); ++fila)
    if (abs(lineas.get(fila, "cantidad")) == abs(retencion) && es_del_usuario(fila)) return true;
  return false;
}

bool Modelo::paga_el_isr() const {
  if (documento.es_de_ventas() || !lleva(Monto::Isr)) return false;
  const Number lado = documento.del_tipo("signo_contable");
  Number pagado;  // perhaps in two lines: by cheque and in cash
  for (int fila = 1; fila <= lineas.row_count(); ++fila)
    if (const Number suya = coalesce(lineas.get(fila, "cantidad"), 0) * lado;
        suya > 0 && (es_del_usuario(fila) || fila == del_total_.fila_de(Monto::Documento)))
      pagado += suya;
  return pagado == documento.cantidad("valor");
}

int Modelo::gasto_del_isr() const {
  const Value retenido = lineas.get(del_total_.fila_de(Monto::Isr), "cantidad");
  const std::vector<int> filas = lineas.find_all("cantidad", -retenido);
  return filas.size() == 1 && es_del_usuario(filas.front()) ? filas.front() : 0;
}

std::vector<LineaCopiada> Modelo::lineas_en(const DocumentoContable& otro,
                                            const std::vector<Monto>& alli) const {
  const Number valor = otro.cantidad("valor"), suyo = documento.cantidad("valor");
  const bool faltan_totales = valor == 0 || suyo == 0;
  const int lado = son_opuestos(documento, otro) ? -1 : 1;
  const auto en_proporcion = [&](const Value& cantidad) {
    return lado * (faltan_totales ? cantidad : cantidad * valor / suyo);
  };
  const Descripciones del_otro(encabezado), del_nuevo(otro.encabezado);
  const bool tiene_textos = !es_plantilla_ || valor == 0 || alli.empty();
  // With the model's type, the company pays the tax for its supplier. The new type withholds it from him.
  const bool ahora_se_retiene =
      documento.del_tipo("total_va_sin_isr") == 0 && otro.del_tipo("total_va_sin_isr") != 0;
  const bool paga_isr = paga_el_isr() && !ahora_se_retiene;
  const int gasto_isr = paga_isr ? gasto_del_isr() : 0;
  Copia copia;
  for (int fila = 1; fila <= lineas.row_count(); ++fila)
    copia.push_back({{fila == gasto_isr ? Monto::IsrCredito : del_total_.papel_de(fila),
                      {lineas.get(fila, "cuenta_contable"), lineas.get(fila, "cuenta"),
                       lineas.get(fila, "nombre_de_cuenta")},
                      en_proporcion(coalesce(lineas.get(fila, "cantidad"), 0))},
                     tiene_textos ? del_nuevo.de_la_linea(lineas.get(fila, "descripcion"), del_otro)
                                  : del_nuevo.compuesta,
                     lineas.get(fila, "descripcion_larga")});
  const std::vector<Monto> aqui = montos_de(documento, tasas_de(documento));
  if (sin_importes_) return poner_importes(std::move(copia), aqui, alli, del_nuevo.compuesta);

  // Adds the lines that the model lacks. Taxes come before the expense line, because the user types his
  // accounts from this line on, and would overwrite a tax below it. Lines with an amount of 0 are added, too,
  // because `LineasCopiadas` recognises each line by its place in the copy.
  for (const Monto::Papel papel : {Monto::Iva, Monto::IsrCredito, Monto::Isr, Monto::Complemento}) {
    const auto suyo = std::ranges::find(alli, papel, &Monto::papel);
    if (linea_de(copia, Monto::Documento) && !linea_de(copia, papel) &&
        (papel != Monto::Complemento || suyo != alli.end()))
      copia.insert(std::ranges::find(copia, Monto::Complemento, &LineaCopiada::papel),
                   {{papel, suyo == alli.end() ? Cuenta() : suyo->cuenta, 0}, del_nuevo.compuesta});
  }
  // Sets copied taxes to 0 if the new document's type has no account for them. But if this type has no
  // account for the total, either, the user books the total by hand, and all copied lines stay.
  const bool contabiliza_su_total = !otro.del_tipo("cuenta_docto").is_null();
  const bool se_queda = conserva_la_cuenta_del_total && total_en_otra_cuenta(otro) > 0;
  for (LineaCopiada& linea : copia) {
    if (linea.papel == Monto::Complemento) continue;
    const bool es_el_total = linea.papel == Monto::Documento;
    const auto suyo = std::ranges::find(alli, linea.papel, &Monto::papel);
    if (suyo == alli.end()) {
      if (!es_el_total && contabiliza_su_total) linea.cantidad = 0;
      continue;
    }
    if (!es_el_total || !se_queda) linea.cuenta = suyo->cuenta;
    if (faltan_totales) continue;
    // This line may hold only a part of the total: 80 of 100, if 20 were paid in cash. For a total of 200 it
    // already has 160, so only a difference in the taxes is added.
    if (!es_el_total)
      linea.cantidad = suyo->cantidad;
    else if (!paga_isr)
      linea.cantidad += suyo->cantidad - en_proporcion(su_total(aqui));
  }
  if (gasto_isr > 0) linea_de(copia, Monto::IsrCredito)->cantidad = -linea_de(copia, Monto::Isr)->cantidad;
  // The line that holds the whole total. If the type has no account for the total, this is the line whose
  // amount equals the document's total.
  const auto total = std::ranges::find_if(copia, [&](const LineaCopiada& linea) {
    if (!contabiliza_su_total) return concuerdan(abs(linea.cantidad), abs(valor));
    return linea.papel == Monto::Documento &&
           (paga_isr ? abs(linea.cantidad) == abs(valor) : linea.cantidad == alli.front().cantidad);
  });
  if (total == copia.end()) redondear_las_partes(copia);
  repartir_el_resto(copia, total == copia.end() ? lo_que_lleva_el_total(otro) : total->cantidad);
  if (gasto_isr > 0)
    linea_de(copia, Monto::IsrCredito)->papel = Monto::Complemento;  // it is the user's own line
  return copia;
}
