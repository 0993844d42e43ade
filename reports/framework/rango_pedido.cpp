// Finds the years that the user leaves out. Years that he types aren't changed, nor are proposals that he
// leaves as they are, except 01/01. If he types both ends without their years, he means the latest such range
// that has begun.
#include "reports/framework/rango_pedido.h"

#include <algorithm>

#include "common/messagebox.h"
#include "runtime/values/functions.h"
#include "ui/select/ws_periodos_mensuales.h"

void RangoPedido::empezar(const UltimoMes& ultimo, const QDate& limite, bool lo_pidio) {
  ultimo_ = ultimo;
  limite_ = limite;
  for (Extremo* extremo : {&inicio_, &final_})
    extremo->fecha = fecha_de(extremo->campo, forma_->get(1, extremo->campo));
  // Balances may be asked for a day to come: if the field shows one, other days up to then are meant, too.
  const bool es_un_saldo = !es_de_meses() && !inicio_.fecha.isValid();
  if (es_un_saldo) limite_ = std::max(limite_, final_.fecha);
  if (lo_pidio) pedido_ = {inicio_.fecha.isValid() ? inicio_.fecha : final_.fecha, final_.fecha};
  // Many reports propose 01/01. It means the beginning of the year in which the range ends.
  inicio_.falta_el_ano = !es_de_meses() && inicio_.fecha == QDate(today().date().year(), 1, 1);
}

QDate RangoPedido::limite() const {
  const bool es_otro_ano = pedido_.desde.isValid() && pedido_.desde <= limite_.addYears(-1);
  return es_otro_ano ? std::max(ultimo_.fin_del_ano_de(pedido_.desde), pedido_.hasta) : limite_;
}

// The latest date on which the range may begin. If the user has typed the end with its year, the range begins
// before it: "ene" to "dic 2026" begins in January 2026. But he may have overlooked an end that is only
// proposed. For example, the last report was of January 2027, and he types "feb" as the beginning. That is
// February 2027, and the report refuses the range. With February 2026, it would show twelve months.
QDate RangoPedido::ultimo_inicio() const {
  if (!final_.fecha.isValid() || final_.falta_el_ano) return limite();
  if (final_.escrito) return final_.fecha;
  return std::max(pedido_.hasta, std::min(limite(), ultimo_.fin_del_ano_de(final_.fecha)));
}

// The latest date on which the range may end: within a year from its beginning. But unless the user has typed
// the beginning with its year, at least a quarter of the range must have passed: from January to March, "ene"
// to "dic" is last year, and from April on, this year. A new company has no last year, so its first one is
// meant.
QDate RangoPedido::ultimo_final() const {
  if (!inicio_.fecha.isValid()) return limite();
  const QDate un_ano = DatesMeant::since(inicio_.fecha).last;
  if (inicio_.escrito && !inicio_.falta_el_ano) return un_ano;
  const int pasados = std::max(months_between(inicio_.fecha, today().date()), 0);
  const QDate cuatro_veces = DatesMeant::up_to(inicio_.fecha.addMonths(4 * pasados)).last,
              primer_ano = DatesMeant::since(ultimo_.primer_mes).last;
  return std::min(un_ano, std::max(cuatro_veces, primer_ano));
}

// Finds all missing years again after each change, so a corrected range means the same as one that was typed
// correctly at once.
void RangoPedido::completar() {
  const auto hasta = [](const QDate& ultima, Extremo& extremo) {
    if (extremo.falta_el_ano && ultima.isValid())
      extremo.fecha = DatesMeant{ultima, ultima}.in_its_year(extremo.fecha);
  };
  hasta(ultimo_inicio(), inicio_);
  hasta(ultimo_final(), final_);
  // If the company lacks the months to come, the range ends a year earlier: in October, "jul" to "jun" has
  // ended in June.
  const bool falta_por_venir = final_.fecha > today().date() && valor_de(final_).is_null();
  if (inicio_.falta_el_ano && final_.falta_el_ano && falta_por_venir)
    hasta(final_.fecha.addYears(-1), final_);
  if (final_.falta_el_ano) hasta(final_.fecha, inicio_);  // if the end has gone back a year, so must this
}

DatesMeant RangoPedido::sin_ano(const Text& campo) const {
  const QDate ultima = campo == final_.campo ? ultimo_final() : ultimo_inicio();
  return {ultima, ultima};
}

void RangoPedido::entrar(const Text& campo) {
  (es_de_meses() ? forma_->child(campo) : *forma_).set_dates_meant(sin_ano(campo));
}

bool RangoPedido::tomar(const Text& campo, const Value& valor, const Text& escrito, bool es_eleccion) {
  const RangoPedido antes = *this;
  Extremo& suyo = campo == inicio_.campo ? inicio_ : final_;
  const auto barras = escrito.text().count(u'/');
  const bool es_un_dia = !es_de_meses() && escrito != "" && barras == 0;
  const QDate fecha = es_un_dia ? con_su_mes(campo, date(valor).date()) : fecha_de(campo, valor);
  // An emptied field has no year. If the program has found the year of the shown date, and the user only
  // confirms this date in the calendar, its year may still change.
  const bool sin_su_ano = escrito == ""   ? !fecha.isValid() || (suyo.falta_el_ano && fecha == suyo.fecha)
                          : es_de_meses() ? !f_lleva_ano(escrito)
                                          : barras == 1;
  const auto poner = [&](bool falta_el_ano) {
    suyo = {suyo.campo, fecha, true, falta_el_ano};
    if (!falta_el_ano) pedido_ = {fecha, fecha};
    completar();
  };
  poner(sin_su_ano);
  // The year of a choice counts as typed only if the value without its year would mean another one.
  if (es_eleccion && suyo.fecha != fecha) poner(false);
  if (suyo.fecha.isValid() && valor_de(suyo).is_null()) {
    messagebox("Restricción del sistema",
               ws_periodos_mensuales::wf_no_existe(forma_->child(campo), suyo.fecha) +
                   " Para el de otro año escriba el mes y el año.");
    *this = antes;
    return false;
  }
  forma_->set(1, campo, valor);  // the loop skips a field that was emptied, and old months without a date
  // If the company lacks the other month, its field stays as it is, and the report refuses the range.
  for (const Extremo& extremo : {inicio_, final_})
    if (const Value entendido = valor_de(extremo); !entendido.is_null())
      forma_->set(1, extremo.campo, entendido);
  entrar(campo);  // the user may type another month or date without leaving the field
  return true;
}

// If the user types only a day, the month stays as the field shows it. But if the end is still a proposal, he
// means the first such day from the beginning that he has typed: "1/12" to "31", or "28/5" to "3".
QDate RangoPedido::con_su_mes(const Text& campo, const QDate& fecha) const {
  if (campo != final_.campo || final_.escrito || !inicio_.escrito) return fecha;
  const QDate mes = inicio_.fecha.addMonths(fecha.day() < inicio_.fecha.day() ? 1 : 0);
  return QDate(mes.year(), mes.month(), std::min(fecha.day(), mes.daysInMonth()));
}

QDate RangoPedido::fecha_de(const Text& campo, const Value& valor) const {
  Value fecha = valor;
  if (es_de_meses()) {
    const DataStore& meses = forma_->child(campo);
    fecha = meses.get(meses.find("id_periodo_mensual", valor), "mes");
  }
  return fecha.is_null() ? QDate() : fecha.date();
}

Value RangoPedido::valor_de(const Extremo& extremo) const {
  if (!extremo.fecha.isValid()) return null;
  if (!es_de_meses()) return extremo.fecha;
  const DataStore& meses = forma_->child(extremo.campo);
  return meses.get(meses.find("mes", extremo.fecha), "id_periodo_mensual");
}
