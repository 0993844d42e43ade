// The fields of a report's dialog for its first and its last month or date, or for the only one. Adds the
// years that the user leaves out.
#pragma once

#include "common/periodos.h"
#include "runtime/window/datawindow.h"

class RangoPedido {
 public:
  RangoPedido(DataWindow& forma, const char* inicio, const char* final)
      : forma_(&forma), inicio_{inicio}, final_{final} {}

  bool contiene(const Text& campo) const { return campo == inicio_.campo || campo == final_.campo; }
  // Begins with what the fields propose. If the user leaves out the year, he means the latest such month or
  // date up to `limite`. But if the proposed one is what he asked for last (`lo_pidio`), and a year or more
  // before `limite`, he goes on in its fiscal year.
  void empezar(const UltimoMes& ultimo, const QDate& limite, bool lo_pidio);
  // Tells the field which year is meant. Call it when the field gets the cursor.
  void entrar(const Text& campo);
  // Takes the month or date that the user has typed or, if `escrito` is empty, chosen, and shows the range as
  // he means it. Returns false, after a message, if the company lacks one of its months.
  bool tomar(const Text& campo, const Value& valor, const Text& escrito = "");
  DatesMeant sin_ano(const Text& campo) const;

 private:
  struct Extremo {
    const char* campo;
    QDate fecha{};         // of a month its first day, of a closing month its last; invalid if there is none
    bool escrito = false;  // whether the user has typed or chosen it; otherwise, he sees it as proposed
    bool falta_el_ano = false;
  };
  bool es_de_meses() const { return inicio_.campo == std::string_view("periodo_inicio"); }
  QDate fecha_de(const Text& campo, const Value& valor) const;
  Value valor_de(const Extremo& extremo) const;  // null if the company lacks the month

  QDate con_su_mes(const Text& campo, const QDate& fecha) const;
  bool existen_los_meses() const;  // if not, the user is told

  QDate limite() const;
  QDate ultimo_inicio() const;
  QDate ultimo_final() const;
  void completar();

  DataWindow* forma_;
  UltimoMes ultimo_;
  QDate limite_, pedida_;
  Extremo inicio_, final_;
};
