// The journal lines that the program writes for the total of a document: the total itself, its taxes, and the
// complement, which is the expense or income that balances them.
//
// The program knows these lines by their keys, so it still finds them after the user has changed their
// accounts. In a stored or copied entry it first looks for them by account, then by amount. If an entry
// balances but doesn't contain the total, the user has typed it himself: it doesn't change with the total.
#pragma once

#include "journal/impuestos.h"
#include "journal/lineas.h"

class LineasDelTotal {
 public:
  explicit LineasDelTotal(DataStore& lineas) : lineas_(lineas) {}

  void olvidar() { partes_.clear(); }  // call this when the lines were replaced
  // Looks for the lines of those parts of the total (such as the VAT) whose lines aren't known yet. `montos`
  // are the amounts that the total has booked so far.
  void reconocer(const std::vector<Monto>& montos);
  // Books another total: each line changes by the difference, so corrections by the user remain. Lines that
  // the user has deleted aren't written again.
  void contabilizar(const std::vector<Monto>& montos, const LineaNueva& nueva);
  // Moves the lines to the accounts that the type names now, except lines that the user has put on another
  // account.
  void cambiar_de_cuentas(const std::vector<Monto>& montos);

  bool hay() const;                   // whether the entry has any lines of the total
  bool estan_intactas() const;        // whether all lines of the total have the amounts that were booked last
  bool esta_intacta(int fila) const;  // whether this is a line of the total, with the amount booked last
  bool esta_en_su_cuenta(int fila) const;
  int fila_de(Monto::Papel papel) const;  // the row of this part; 0 if it has no line
  Monto::Papel papel_de(int fila) const;  // `Complemento` also for lines that the user typed
  // The expense line of a new entry that the user hasn't changed yet: the next account typed goes there. 0 if
  // there is none.
  int fila_del_gasto_propuesto() const;

 private:
  // A part of the total (the total itself, a tax or the complement) and its line. `cantidad` is the amount
  // that was booked last.
  struct Parte : Monto {
    Parte(const Monto& monto) : Monto(monto) {}
    Text linea = null;  // the key of the part's journal line; null if there is no line
    // Whether the line won't be written, because the user has deleted it or entered this part on another
    // line.
    bool se_omite = false;
  };

  void empezar(const std::vector<Monto>& montos);
  void corregir(const std::vector<Monto>& montos, const LineaNueva& nueva);
  int agregar(Parte& parte, const LineaNueva& nueva);
  void tomar(Parte& parte, const char* campo, const Value& valor);

  int fila_de(const Parte& parte) const;
  Number cantidad_de(const Parte& parte) const;
  const Parte* parte_en(int fila) const;  // null if the line is the user's own
  const Parte* parte_de(Monto::Papel papel) const;

  DataStore& lineas_;
  std::vector<Parte> partes_;  // the complement comes last
};
