// The lines that the total of a document has written.
//
// It knows them whatever account the user has put there since. In an entry that came another way they are
// those on its accounts; where there is none, the line that holds its amount. An entry that balances but
// doesn't hold the total is the user's own, and doesn't follow it.
#pragma once

#include "journal/impuestos.h"
#include "journal/lineas.h"

class LineasDelTotal {
 public:
  explicit LineasDelTotal(DataStore& lineas) : lineas_(lineas) {}

  void olvidar() { partes_.clear(); }  // other lines have come
  // Finds those that it doesn't know, by what the total books until now.
  void reconocer(const std::vector<Monto>& montos);
  // Books another total: each line changes by the difference. What the user has taken away isn't written
  // again.
  void contabilizar(const std::vector<Monto>& montos, const LineaNueva& nueva);
  // The type names other accounts by now. Its lines move there, unless the user has put them elsewhere.
  void cambiar_de_cuentas(const std::vector<Monto>& montos);

  bool hay() const;                   // whether the entry has any
  bool estan_intactas() const;        // all of them, with the amounts that were booked last
  bool esta_intacta(int fila) const;  // whether that is one of them, and so
  bool esta_en_su_cuenta(int fila) const;
  int fila_de(Monto::Papel papel) const;  // 0 without one
  Monto::Papel papel_de(int fila) const;  // that of the complement for any other line
  // The line of the complement while a new entry is as its total wrote it, and lacks only the user's own
  // account there; else 0.
  int por_nombrar() const;

 private:
  struct Parte : Monto {  // with what was booked last
    Parte(const Monto& monto) : Monto(monto) {}
    Text linea = null;  // the key of its line; null before there is one, "" once the user has taken it away
  };

  void empezar(const std::vector<Monto>& montos);
  void corregir(const std::vector<Monto>& montos, const LineaNueva& nueva);
  int agregar(Parte& parte, const LineaNueva& nueva);
  void tomar(Parte& parte, const char* campo, const Value& valor);

  int fila_de(const Parte& parte) const;
  Number cantidad_de(const Parte& parte) const;  // what its line holds
  const Parte* parte_en(int fila) const;         // null for a line of the user's
  const Parte* parte_de(Monto::Papel papel) const;

  DataStore& lineas_;
  std::vector<Parte> partes_;  // that of the complement comes last
};
