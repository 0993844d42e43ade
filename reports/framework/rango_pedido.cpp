// Completes the dates of a report by the documents, by today, and by each other.
#include "reports/framework/rango_pedido.h"

#include <algorithm>

#include "runtime/values/functions.h"

// If the dialog proposes an older date, the user means its year. If it proposes one that is later than the
// documents, such as today for a balance, he means the date nearest to it.
DatesMeant RangoPedido::sin_la_otra(Lado lado) const {
  DatesMeant fechas = pasadas_;
  const Extremo& suyo = lado == Inicio ? inicio_ : final_;
  const QDate mostrada = suyo.lleva_ano ? suyo.dada : suyo.propuesta;
  const bool empieza_un_rango = lado == Inicio && final_.propuesta.isValid();
  if (!mostrada.isValid()) return fechas;
  if (mostrada <= fechas.last || empieza_un_rango)
    fechas.last = fechas.beside(mostrada, ultimo_.fin_del_ano_de(mostrada)).last;
  else
    fechas.last = std::max(
        DatesMeant::up_to(mostrada).last,
        std::min(DatesMeant::up_to(mostrada.addMonths(5)).last, DatesMeant::up_to(today().date()).last));
  return fechas;
}

// The end is the first such date from the beginning. But if the user hasn't typed the year of the beginning,
// and less than a quarter of that range has passed, he means the range of the year before: from January to
// March, "1/1" to "31/12" is last year; from April on, this one. In its first year, a company has no year
// before.
DatesMeant RangoPedido::desde_el_inicio() const {
  const QDate inicio = inicio_.fecha();
  DatesMeant fechas{pasadas_.month, DatesMeant::since(inicio).last};
  if (inicio_.lleva_ano) return fechas;
  const int pasados = std::max(months_between(inicio, today().date()), 0);
  const QDate cuatro_veces = DatesMeant::up_to(inicio.addMonths(4 * pasados)).last,
              primer_ano = DatesMeant::since(ultimo_.primer_mes).last;
  fechas.last = std::min(fechas.last, std::max(cuatro_veces, primer_ano));
  return fechas;
}

DatesMeant RangoPedido::entendidas(Lado lado) const {
  return lado == Final && inicio_.fecha().isValid() ? desde_el_inicio() : sin_la_otra(lado);
}

// In January, "dic" isn't next December, even if a new company lacks last December. But a range may end in
// the year before if its end is still to come.
bool RangoPedido::acepta(Lado lado, const QDate& mes) const {
  const QDate hoy = today().date(), entendido = entendidas(lado).in_its_year(mes);
  if (lado == Inicio || !inicio_.fecha().isValid()) return mes <= hoy;
  return mes >= entendido || (entendido > hoy && !inicio_.lleva_ano);
}

void RangoPedido::dar(Lado lado, const QDate& fecha, bool lleva_ano) {
  const bool le_falta_el_ano = lado == Inicio && !lleva_ano;
  extremo(lado) = {extremo(lado).propuesta, le_falta_el_ano ? sin_la_otra(lado).in_its_year(fecha) : fecha,
                   lleva_ano};
}

void RangoPedido::cambiar_el_dia(Lado lado, const QDate& fecha) {
  Extremo& suyo = extremo(lado);
  (suyo.dada.isValid() ? suyo.dada : suyo.propuesta) = fecha;
}

void RangoPedido::quitar(Lado lado) { extremo(lado) = {}; }

QDate RangoPedido::final() const {
  return final_.lleva_ano ? final_.dada : desde_el_inicio().in_its_year(final_.dada);
}

// Without its year, the beginning is the latest one up to the end: "ene" to "dic 2026" begins in January
// 2026. If it is only proposed, it stays where it can.
QDate RangoPedido::inicio() const {
  const QDate inicio = inicio_.fecha(), fin = final();
  const bool se_queda = inicio_.lleva_ano || (!inicio_.dada.isValid() && inicio <= fin);
  return se_queda ? inicio : DatesMeant{fin, fin}.in_its_year(inicio);
}
