// Finds the lines of the total again, and corrects them.
#include "journal/lineas_del_total.h"

#include <algorithm>

#include "app/llaves.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

// Where the header withholds nothing, the income tax of the lines is another one, such as that of a payroll.
bool es_ajeno(const Monto& monto) {
  return (monto.papel == Monto::Isr || monto.papel == Monto::IsrCredito) && monto.cantidad == 0;
}

}  // namespace

// What a tax differs by was taken from the party, or in the case of the VAT from the complement.
void LineasDelTotal::recordar(const std::vector<Monto>& montos) {
  if (!partes_.empty()) return void(con_las_de_antes(montos));
  partes_.assign(montos.begin(), montos.end());
  if (!ha_escrito()) return;
  buscar(lineas_.row_count());
  for (Parte& impuesto : partes_) {
    if (!impuesto.es_un_impuesto() || es_ajeno(impuesto)) continue;
    const Number de_mas = lleva(impuesto, impuesto.cantidad) - impuesto.cantidad;
    impuesto.cantidad += de_mas;
    for (Parte& otra : partes_)
      if (otra.papel == (impuesto.papel == Monto::Iva ? Monto::Complemento : Monto::Documento))
        otra.cantidad -= de_mas;
  }
}

// The type may name other accounts by now: its lines move there, unless the user has put them elsewhere.
// Nothing is left of what it no longer books.
std::vector<Monto> LineasDelTotal::con_las_de_antes(std::vector<Monto> montos) {
  if (partes_.empty()) return montos;
  for (const Parte& parte : partes_)
    if (std::ranges::find(montos, parte.papel, &Monto::papel) == montos.end())
      montos.push_back({parte.papel, parte.cuenta, 0});
  std::vector<Parte> partes;
  for (const Monto& monto : montos) {
    const auto suya = std::ranges::find(partes_, monto.papel, &Parte::papel);
    Parte parte = suya != partes_.end() ? *suya : Parte({monto.papel, monto.cuenta, 0});
    const Text anterior = std::exchange(parte.cuenta, monto.cuenta).id;
    const int fila = fila_de(parte);
    if (fila > 0 && anterior != monto.cuenta.id && lineas_.get(fila, "cuenta_contable") == anterior)
      poner_cuenta(lineas_, fila, monto.cuenta);
    partes.push_back(parte);
  }
  partes_ = std::move(partes);
  return montos;
}

// The complement balances the VAT, the party's line what is withheld. Each pair follows as a whole or stays.
void LineasDelTotal::poner_al_dia(const std::vector<Monto>& de_ahora, const LineaNueva& nueva) {
  if (!ha_escrito()) return;
  std::vector<Monto> montos = con_las_de_antes(de_ahora);
  for (const bool con_el_iva : {true, false}) {
    std::vector<Monto> como_estaba = montos;
    Number sobra;
    bool esta_intacto = true;
    for (std::size_t i = 0; i < montos.size(); ++i) {
      const Monto& monto = montos[i];
      if ((monto.papel == Monto::Iva || monto.papel == Monto::Complemento) != con_el_iva) continue;
      const Number cambio = monto.cantidad - partes_[i].cantidad;
      sobra += cambio;
      esta_intacto &= cambio == 0 || esta_intacta(partes_[i]);
      como_estaba[i].cantidad = partes_[i].cantidad;
    }
    if (!esta_intacto || sobra != 0) montos = como_estaba;
  }
  if (!std::ranges::equal(montos, partes_, {}, &Monto::cantidad, &Parte::cantidad))
    contabilizar(montos, nueva);
}

void LineasDelTotal::contabilizar(const std::vector<Monto>& de_ahora, const LineaNueva& nueva) {
  if (lineas_.find_where("not isnull(cuenta_contable)") == 0) olvidar();
  const std::vector<Monto> montos = con_las_de_antes(de_ahora);
  const bool estaba_completo = esta_completo();
  Value al_complemento = 0;  // what other lines leave to it
  if (ha_escrito())
    buscar();
  else
    al_complemento = empezar(montos);
  if (al_complemento.is_null()) return;
  for (std::size_t i = 0; i < montos.size(); ++i) {
    Parte& parte = partes_[i];
    const Number antes = std::exchange(parte.cantidad, montos[i].cantidad);
    Number cambio = parte.cantidad - antes;
    if (parte.papel == Monto::Complemento) cambio += al_complemento;
    if (fila_de(parte) == 0 && (antes != 0 || parte.linea == "")) {  // the user has taken it away
      parte.linea = "";
      if (parte.papel == Monto::Iva) al_complemento += cambio;  // which isn't deducted then
    } else if (cambio != 0 && !cambiar(parte, antes, cambio, nueva) && estaba_completo) {
      al_complemento += cambio;  // and so he has the others
    }
  }
}

// False when the user has corrected it already.
bool LineasDelTotal::cambiar(Parte& parte, const Number& antes, const Number& cambio,
                             const LineaNueva& nueva) {
  int fila = fila_de(parte);
  if (fila == 0) fila = agregar(parte, nueva);
  const Number tiene = coalesce(lineas_.get(fila, "cantidad"), 0);
  if (tiene == parte.cantidad) return false;
  // An amount of his own doesn't change sides. Where it was emptied, a total that was mistyped is put right.
  const bool esta_vacia = tiene == 0;
  const Value queda = tiene + cambio + (esta_vacia ? parte.no_cupo : Number());
  const bool cabe = tiene == antes || (esta_vacia ? parte.cantidad : tiene) * queda >= 0;
  parte.no_cupo = cabe ? Value(0) : queda;
  poner_cantidad(lineas_, fila, cabe ? queda : Value(0));
  return true;
}

// A tax that comes late stands before the complement.
int LineasDelTotal::agregar(Parte& parte, const LineaNueva& nueva) {
  const int fila = linea_libre(lineas_, nueva);
  poner_cuenta(lineas_, fila, parte.cuenta);
  lineas_.set(fila, "descripcion", nueva.descripcion);
  parte.linea = lineas_.get(fila, "id_detalle_de_diario");
  for (Parte& otra : partes_)
    if (otra.papel == Monto::Complemento && &otra != &parte) dejar_al_final(otra);
  return fila_de(parte);
}

void LineasDelTotal::dejar_al_final(Parte& parte) {
  const int fila = fila_de(parte);
  if (fila == 0 || !is_new(lineas_.status(fila))) return;
  parte.linea = llave_al_final(lineas_);
  lineas_.copy_rows(fila, fila, lineas_, 0);
  lineas_.set(lineas_.row_count(), "id_detalle_de_diario", parte.linea);
  lineas_.remove(fila);
}

// A first total takes into account what was typed before it: its own lines are written anew, and the
// complement lacks the others, unless the user has already divided it. Gives what it lacks, or null when
// nothing is booked: a complete entry of the user's waits for the total that it is for.
Value LineasDelTotal::empezar(const std::vector<Monto>& montos) {
  const std::vector<Parte> sin_total = std::exchange(partes_, {montos.begin(), montos.end()});
  buscar();
  if (!ha_escrito() || (esta_completo() && fila_de(partes_.front()) == 0 && hay())) {
    partes_ = sin_total;
    return null;
  }
  const bool esta_dividido = fila_de(partes_.front()) > 0 && !otras().empty();
  for (Parte& parte : partes_) {
    if (es_ajeno(parte)) continue;
    const int fila = fila_de(parte);
    if (fila > 0) poner_cantidad(lineas_, fila, 0);
    if (fila > 0 || !esta_dividido || parte.papel != Monto::Complemento) parte.cantidad = 0;
  }
  return -diferencia(lineas_);
}

int LineasDelTotal::por_nombrar() const {
  const auto complemento = std::ranges::find(partes_, Monto::Complemento, &Parte::papel);
  const int suya = complemento == partes_.end() ? 0 : fila_de(*complemento);
  if (suya == 0 || !is_new(lineas_.status(suya)) || diferencia(lineas_) != 0 ||
      lineas_.get(suya, "cuenta_contable") != complemento->cuenta.id)
    return 0;
  for (int fila = 1; fila <= lineas_.row_count(); ++fila)
    if (!lineas_.get(fila, "cuenta_contable").is_null() && !es_de_alguna(fila)) return 0;
  return suya;
}

Text LineasDelTotal::linea_del_complemento() const {
  const auto complemento = std::ranges::find(partes_, Monto::Complemento, &Parte::papel);
  return complemento == partes_.end() ? Text(null) : complemento->linea;
}

bool LineasDelTotal::hay() {
  buscar();
  return std::ranges::any_of(partes_, [&](const Parte& parte) { return fila_de(parte) > 0; });
}

bool LineasDelTotal::hay_ajenas(const Text& descripcion, const Text& cuenta) const {
  for (int fila = 1; fila <= lineas_.row_count(); ++fila)
    if (const Text suya = lineas_.get(fila, "cuenta_contable");
        !suya.is_null() && (cuenta.is_null() || suya == cuenta) && !la_ha_escrito(fila, descripcion))
      return true;
  return false;
}

bool LineasDelTotal::cede(int fila) const {
  return std::ranges::any_of(partes_, [&](const Parte& parte) {
    return esta_en(parte, fila) && (parte.papel == Monto::Complemento ? esta_intacta(parte) : es_suya(parte));
  });
}

void LineasDelTotal::redondear(const Number& centavos) {
  const Number sobra = diferencia(lineas_);
  int fila = abs(sobra) * 100 <= centavos ? lineas_.row_count() : 0;
  while (fila > 0 && !es_del_gasto(fila)) --fila;
  if (fila > 0) poner_cantidad(lineas_, fila, lineas_.get(fila, "cantidad") - sobra);
}

void LineasDelTotal::repartir_lo_que_sobra() {
  Number suma;
  for (int fila = 1; fila <= lineas_.row_count(); ++fila)
    if (es_del_gasto(fila)) suma += coalesce(lineas_.get(fila, "cantidad"), 0);
  const Value queda = suma - diferencia(lineas_);
  if (suma * queda <= 0) return;
  for (int fila = 1; fila <= lineas_.row_count(); ++fila)
    if (es_del_gasto(fila) && !lineas_.get(fila, "cantidad").is_null())
      poner_cantidad(lineas_, fila, lineas_.get(fila, "cantidad") * queda / suma);
}

// On the wrong side it is less than nothing.
Text comparar_con_el_total(const Number& hay, const Number& del_total, const Text& que) {
  if (concuerdan(hay, del_total)) return "";
  return string(hay * del_total < 0 ? -abs(hay) : abs(hay), "#,##0.00") + que + " y su total " +
         string(abs(del_total), "#,##0.00");
}

Text LineasDelTotal::discrepancia(const std::vector<Monto>& montos, const char* que) {
  const char* const que_es[] = {que, " de IVA", " de ISR", " de ISR", nullptr};
  buscar();
  Text otro = "";
  for (std::size_t i = 0; i < montos.size() && otro == ""; ++i)
    if (const char* este = que_es[montos[i].papel])
      otro = comparar_con_el_total(lleva(partes_[i], montos[i].cantidad), montos[i].cantidad, este);
  return otro;
}

Text LineasDelTotal::discrepancia_en(const Text& cuenta, const Number& cantidad, const char* que) const {
  Number suma;
  for (const int fila : lineas_.find_all("cuenta_contable", cuenta))
    suma += coalesce(lineas_.get(fila, "cantidad"), 0);
  return comparar_con_el_total(suma, cantidad, que);
}

// ---- what belongs to what

bool LineasDelTotal::esta_completo() const {
  return diferencia(lineas_) == 0 && lineas_.find_where("cantidad <> 0") > 0;
}

bool LineasDelTotal::ha_escrito() const {
  return std::ranges::any_of(partes_,
                             [&](const Parte& parte) { return parte.cantidad != 0 || fila_de(parte) > 0; });
}

int LineasDelTotal::fila_de(const Parte& parte) const {
  return parte.linea.is_null() ? 0 : lineas_.find("id_detalle_de_diario", parte.linea);
}

// Whether its line is as it was booked last, or still to be written.
bool LineasDelTotal::esta_intacta(const Parte& parte) const {
  const int fila = fila_de(parte);
  return fila > 0 ? lineas_.get(fila, "cantidad") == parte.cantidad
                  : parte.cantidad == 0 && parte.linea.is_null();
}

// Also on the account on which it was booked.
bool LineasDelTotal::es_suya(const Parte& parte) const {
  return esta_intacta(parte) && lineas_.get(fila_de(parte), "cuenta_contable") == parte.cuenta.id;
}

bool LineasDelTotal::la_ha_escrito(int fila, const Text& descripcion, bool ahora) const {
  return (!ahora || is_new(lineas_.status(fila))) && lineas_.get(fila, "descripcion") == descripcion &&
         std::ranges::any_of(partes_,
                             [&](const Parte& parte) { return esta_en(parte, fila) && es_suya(parte); });
}

bool LineasDelTotal::esta_en(const Parte& parte, int fila) const {
  return lineas_.get(fila, "id_detalle_de_diario") == parte.linea;
}

bool LineasDelTotal::es_de_alguna(int fila) const {
  return std::ranges::any_of(partes_, [&](const Parte& parte) { return esta_en(parte, fila); });
}

Monto::Papel LineasDelTotal::papel_de(int fila) const {
  const auto parte = std::ranges::find_if(partes_, [&](const Parte& una) { return esta_en(una, fila); });
  return parte == partes_.end() ? Monto::Complemento : parte->papel;
}

// Or of the income: what the document is for.
bool LineasDelTotal::es_del_gasto(int fila) const {
  return !lineas_.get(fila, "cuenta_contable").is_null() && papel_de(fila) == Monto::Complemento;
}

// On its account, and in the line that stands for it: elsewhere there is none for a tax that the total lacks.
Number LineasDelTotal::lleva(const Parte& parte, const Number& del_total) const {
  Number suma;
  for (int fila = 1; fila <= lineas_.row_count(); ++fila)
    if (lineas_.get(fila, "cuenta_contable") == parte.cuenta.id || (del_total != 0 && esta_en(parte, fila)))
      suma += coalesce(lineas_.get(fila, "cantidad"), 0);
  return suma;
}

// The lines that are on none of its accounts, and stand for none.
std::vector<int> LineasDelTotal::otras() const {
  std::vector<int> otras;
  for (int fila = 1; fila <= lineas_.row_count(); ++fila) {
    const Text cuenta = lineas_.get(fila, "cuenta_contable");
    if (!cuenta.is_null() && std::ranges::none_of(partes_, [&](const Parte& parte) {
          return parte.cuenta.id == cuenta || esta_en(parte, fila);
        }))
      otras.push_back(fila);
  }
  return otras;
}

// Looks for the lines of the parts that have none. Where that of the complement is neither on its account nor
// holds its amount, the only other one stands for it if the entry balances, but for some cents. With several,
// the user has divided it.
void LineasDelTotal::buscar(int centavos) {
  if (!ha_escrito()) return;
  const auto tomar = [&](Parte& parte, const std::vector<int>& filas, bool con_su_cantidad) {
    const auto fila = std::ranges::find_if(filas, [&](int fila) {
      return !es_de_alguna(fila) && (!con_su_cantidad || lineas_.get(fila, "cantidad") == parte.cantidad);
    });
    if (fila_de(parte) == 0 && fila != filas.end()) parte.linea = lineas_.get(*fila, "id_detalle_de_diario");
  };
  const auto en_su_cuenta = [&](const Parte& parte) {
    return lineas_.find_all("cuenta_contable", parte.cuenta.id);
  };
  for (Parte& parte : partes_) tomar(parte, en_su_cuenta(parte), true);
  for (Parte& parte : partes_)
    if (!parte.es_un_impuesto() && parte.cantidad != 0) tomar(parte, otras(), true);
  for (Parte& parte : partes_) tomar(parte, en_su_cuenta(parte), false);
  for (Parte& parte : partes_)
    if (parte.cantidad != 0) tomar(parte, otras(), true);
  const std::vector<int> otras = this->otras();
  if (otras.size() == 1 && abs(diferencia(lineas_)) * 100 <= centavos && fila_de(partes_.front()) > 0)
    for (Parte& parte : partes_)
      if (parte.papel == Monto::Complemento && parte.cantidad != 0) tomar(parte, otras, false);
}
