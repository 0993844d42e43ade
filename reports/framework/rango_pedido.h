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
  // Call this when the fields contain their proposals. If the user leaves out the year, he means the latest
  // such month or date up to `limite`. But if he has asked for the proposed one before (`lo_pidio`), and it
  // is a year or more before `limite`, he means its fiscal year.
  void empezar(const UltimoMes& ultimo, const QDate& limite, bool lo_pidio);
  // Tells the field which year is meant. Call it when the field gets the cursor.
  void entrar(const Text& campo);
  // Sets one end of the range, and shows both ends with the years that the user means. `escrito` is the text
  // that he typed, also if it was only to find the value in a list (`es_eleccion`). If he has chosen
  // `valor` without typing, its year stays. Returns false, after a message, if the company lacks the month.
  bool tomar(const Text& campo, const Value& valor, const Text& escrito, bool es_eleccion);
  DatesMeant sin_ano(const Text& campo) const;

 private:
  struct Extremo {
    const char* campo;
    QDate fecha{};         // a month's first day, a closing month's last day; invalid if unknown
    bool escrito = false;  // whether the user has typed or chosen it; false for a proposal
    bool falta_el_ano = false;
  };
  bool es_de_meses() const { return inicio_.campo == std::string_view("periodo_inicio"); }
  QDate fecha_de(const Text& campo, const Value& valor) const;
  Value valor_de(const Extremo& extremo) const;  // null without a date, or if the company lacks the month

  QDate con_su_mes(const Text& campo, const QDate& fecha) const;

  QDate limite() const;
  QDate ultimo_inicio() const;
  QDate ultimo_final() const;
  void completar();

  DataWindow* forma_;
  UltimoMes ultimo_;
  QDate limite_;  // see empezar()
  struct {
    QDate desde, hasta;
  } pedido_;  // the last range, month or date that the user has asked for with its year
  Extremo inicio_, final_;
};
