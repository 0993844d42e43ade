// The first and the last date for which a report is asked, or the only one. Tells which year the user means
// if he leaves it out. The two dates mean the same whichever of them he types first, or corrects.
#pragma once

#include "common/periodos.h"

class RangoPedido {
 public:
  enum Lado { Inicio, Final };

  RangoPedido() = default;
  // `pasadas` is what the user means if no other date tells the year. `inicio` and `final` are the dates that
  // the dialog proposes; they aren't valid if it doesn't ask for them. A month counts as its first day, a
  // closing month as its last.
  RangoPedido(const UltimoMes& ultimo, const DatesMeant& pasadas, const QDate& inicio, const QDate& final)
      : ultimo_(ultimo), pasadas_(pasadas), inicio_{inicio, {}}, final_{final, {}} {}

  // What the user means on this side if he leaves out the year.
  DatesMeant entendidas(Lado lado) const;
  // Whether he may mean this month, which is the only one in the list that fits his text.
  bool acepta(Lado lado, const QDate& mes) const;
  void dar(Lado lado, const QDate& fecha, bool lleva_ano);
  // The user has typed only a day. The month and the year stay as the field shows them.
  void cambiar_el_dia(Lado lado, const QDate& fecha);
  void quitar(Lado lado);  // the field is empty, or its month has no date

  bool esta_completo() const { return inicio_.fecha().isValid() && final_.dada.isValid(); }
  QDate inicio() const;
  QDate final() const;

 private:
  struct Extremo {
    QDate fecha() const { return dada.isValid() ? dada : propuesta; }

    QDate propuesta;
    QDate dada;  // the date that the user has typed or chosen, as he means it without the other one
    bool lleva_ano = false;
  };
  Extremo& extremo(Lado lado) { return lado == Inicio ? inicio_ : final_; }
  DatesMeant sin_la_otra(Lado lado) const;
  DatesMeant desde_el_inicio() const;

  UltimoMes ultimo_;
  DatesMeant pasadas_{QDate::currentDate(), QDate::currentDate()};
  Extremo inicio_, final_;
};
