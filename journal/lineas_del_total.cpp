// Finds the journal lines that belong to the total, and changes their amounts when the total changes.
#include "journal/lineas_del_total.h"

#include <algorithm>

#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

// What the total books now for a part; 0 if the type no longer books it.
Number cantidad_en(const std::vector<Monto>& montos, const Monto& parte) {
  const auto suyo = std::ranges::find(montos, parte.papel, &Monto::papel);
  return suyo == montos.end() ? Number(0) : suyo->cantidad;
}

}  // namespace

// Takes the VAT of a stored or copied entry from its line. If it were calculated now, it might differ,
// because party, type or rate may have changed since. The complement is what balances the other parts.
//
// If the header has no withheld tax, a line on the account for it isn't taken for a part of the total: it
// holds another tax, such as that of a payroll.
void LineasDelTotal::reconocer(const std::vector<Monto>& montos) {
  const bool es_otro_asiento = partes_.empty();
  if (es_otro_asiento && std::ranges::any_of(montos, [](const Monto& monto) { return monto.cantidad != 0; }))
    partes_.assign(montos.begin(), montos.end());
  for (Parte& parte : partes_)
    if (parte.papel == Monto::Iva || (parte.cantidad != 0 && parte.papel != Monto::Complemento))
      tomar(parte, "cuenta_contable", parte.cuenta.id);
  Number resto;
  // The complement comes last: if it is on the account of a tax, the tax gets its line first.
  for (Parte& parte : partes_) {
    if (es_otro_asiento && parte.papel == Monto::Complemento) parte.cantidad = resto;
    if (parte.cantidad != 0) {
      tomar(parte, "cuenta_contable", parte.cuenta.id);
      tomar(parte, "cantidad", parte.cantidad);
    }
    if (es_otro_asiento && parte.papel == Monto::Iva) parte.cantidad = cantidad_de(parte);
    if (parte.cantidad != 0 && fila_de(parte) == 0) parte.linea = null, parte.se_omite = true;
    resto -= parte.cantidad;
  }
}

void LineasDelTotal::contabilizar(const std::vector<Monto>& montos, const LineaNueva& nueva) {
  if (lineas_.find_where("not isnull(cuenta_contable)") == 0) olvidar();
  const bool es_el_primero = partes_.empty();
  if (es_el_primero) reconocer(montos);
  const Parte* total = parte_de(Monto::Documento);
  const bool cuadra = diferencia(lineas_) == 0 && lineas_.find_where("cantidad <> 0") > 0;
  const bool es_del_total = total ? cantidad_de(*total) == total->cantidad : estan_intactas();
  if (cuadra && (es_el_primero || !es_del_total)) return olvidar();
  if (es_el_primero) empezar(montos);
  corregir(montos, nueva);
}

// Prepares an entry for its first total. Lines that the user typed before keep their amounts. If he has
// debited an account himself, a purchase gets no expense line, because he divides the expense by hand. In a
// sale, the same holds for credits.
void LineasDelTotal::empezar(const std::vector<Monto>& montos) {
  const auto hay_otra = [&](const Number& lado) {
    for (int fila = 1; fila <= lineas_.row_count(); ++fila)
      if (!parte_en(fila) && lineas_.get(fila, "cantidad") * lado > 0) return true;
    return false;
  };
  for (Parte& parte : partes_) {
    const Number suya = cantidad_en(montos, parte);
    const bool esta = cantidad_de(parte) != 0 || (parte.papel == Monto::Complemento && hay_otra(suya));
    if (fila_de(parte) == 0) parte.linea = null, parte.se_omite = esta;
    parte.cantidad = esta ? suya : Number(0);
  }
}

// Assigns a line to a part of the total: the first line that has this value in `campo` and belongs to no
// other part.
void LineasDelTotal::tomar(Parte& parte, const char* campo, const Value& valor) {
  if (fila_de(parte) > 0) return;
  for (const int fila : lineas_.find_all(campo, valor))
    if (!parte_en(fila)) {
      parte.linea = lineas_.get(fila, "id_detalle_de_diario");
      parte.se_omite = false;
      return;
    }
}

void LineasDelTotal::corregir(const std::vector<Monto>& montos, const LineaNueva& nueva) {
  Number sin_deducir;  // if the user has deleted the VAT line, the expense line gets the change of the VAT
  for (Parte& parte : partes_) {
    const Number ahora = cantidad_en(montos, parte), antes = std::exchange(parte.cantidad, ahora);
    // No line was written for this part while its amount was 0. If the user has typed a line on its account,
    // this line is taken.
    if (antes == 0) tomar(parte, "cuenta_contable", parte.cuenta.id);
    const Number tiene = cantidad_de(parte);
    Number cambio = ahora - antes;
    if (parte.papel == Monto::Complemento) cambio += sin_deducir;
    if (parte.papel == Monto::Iva && parte.se_omite) sin_deducir = cambio;
    if (cambio == 0 || parte.se_omite || tiene == ahora) continue;
    Number queda = tiene + cambio;
    // The user may have corrected this amount, for example from 100 to 30. If the total then falls by 50, the
    // line gets 0, because a debit must not become a credit. The remaining 20 are subtracted when the total
    // rises again.
    if (tiene != antes && queda * (tiene == 0 ? ahora : tiene) < 0) parte.cantidad -= std::exchange(queda, 0);
    if (queda == tiene) continue;
    const int fila = fila_de(parte);
    poner_cantidad(lineas_, fila > 0 ? fila : agregar(parte, nueva), queda);
  }
}

// Adds a line for the part. An unsaved expense line is moved to the end, because the user types his accounts
// from this line on, and would overwrite a tax below it.
int LineasDelTotal::agregar(Parte& parte, const LineaNueva& nueva) {
  const int fila = linea_libre(lineas_, nueva);
  poner_cuenta(lineas_, fila, parte.cuenta);
  lineas_.set(fila, "descripcion", nueva.descripcion);
  parte.linea = lineas_.get(fila, "id_detalle_de_diario");
  Parte& ultima = partes_.back();
  const int otra = ultima.papel == Monto::Complemento ? fila_de(ultima) : 0;
  if (otra > 0 && otra < fila && is_new(lineas_.status(otra))) ultima.linea = pasar_al_final(lineas_, otra);
  return fila_de(parte);
}

void LineasDelTotal::cambiar_de_cuentas(const std::vector<Monto>& montos) {
  if (partes_.empty()) return;
  for (const Monto& monto : montos) {
    const auto parte = std::ranges::find(partes_, monto.papel, &Parte::papel);
    if (parte == partes_.end()) {
      partes_.insert(monto.papel == Monto::Complemento ? partes_.end() : partes_.begin(),
                     Monto{monto.papel, monto.cuenta, 0});
      continue;
    }
    const Text anterior = std::exchange(parte->cuenta, monto.cuenta).id;
    const int fila = fila_de(*parte);
    if (fila > 0 && anterior != monto.cuenta.id && lineas_.get(fila, "cuenta_contable") == anterior)
      poner_cuenta(lineas_, fila, monto.cuenta);
  }
}

// ---- which line belongs to which part

bool LineasDelTotal::hay() const {
  return std::ranges::any_of(partes_, [&](const Parte& parte) { return fila_de(parte) > 0; });
}

bool LineasDelTotal::estan_intactas() const {
  return std::ranges::all_of(partes_,
                             [&](const Parte& parte) { return cantidad_de(parte) == parte.cantidad; });
}

bool LineasDelTotal::esta_intacta(int fila) const {
  const Parte* parte = parte_en(fila);
  return parte && cantidad_de(*parte) == parte->cantidad;
}

bool LineasDelTotal::esta_en_su_cuenta(int fila) const {
  const Parte* parte = parte_en(fila);
  return parte && lineas_.get(fila, "cuenta_contable") == parte->cuenta.id;
}

Monto::Papel LineasDelTotal::papel_de(int fila) const {
  const Parte* parte = parte_en(fila);
  return parte ? parte->papel : Monto::Complemento;
}

int LineasDelTotal::fila_del_gasto_propuesto() const {
  const Parte* complemento = parte_de(Monto::Complemento);
  const int suya = complemento ? fila_de(*complemento) : 0;
  if (suya == 0 || !is_new(lineas_.status(suya)) || diferencia(lineas_) != 0 ||
      lineas_.get(suya, "cuenta_contable") != complemento->cuenta.id)
    return 0;
  for (int fila = 1; fila <= lineas_.row_count(); ++fila)
    if (!lineas_.get(fila, "cuenta_contable").is_null() && (!parte_en(fila) || fila > suya)) return 0;
  return suya;
}

int LineasDelTotal::fila_de(const Parte& parte) const {
  return parte.linea.is_null() ? 0 : lineas_.find("id_detalle_de_diario", parte.linea);
}

Number LineasDelTotal::cantidad_de(const Parte& parte) const {
  return coalesce(lineas_.get(fila_de(parte), "cantidad"), 0);
}

const LineasDelTotal::Parte* LineasDelTotal::parte_en(int fila) const {
  const Text linea = lineas_.get(fila, "id_detalle_de_diario");
  const auto parte = std::ranges::find(partes_, linea, &Parte::linea);
  return parte == partes_.end() ? nullptr : &*parte;
}

int LineasDelTotal::fila_de(Monto::Papel papel) const {
  const Parte* parte = parte_de(papel);
  return parte ? fila_de(*parte) : 0;
}

const LineasDelTotal::Parte* LineasDelTotal::parte_de(Monto::Papel papel) const {
  const auto parte = std::ranges::find(partes_, papel, &Parte::papel);
  return parte == partes_.end() ? nullptr : &*parte;
}
