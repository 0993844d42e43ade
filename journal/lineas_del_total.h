// The lines that the total of a document has written.
//
// It knows them whatever account the user has put there since, and a correction changes each by the
// difference. In lines that came another way, and after a deletion, its own are those on its accounts, else
// those that hold its amount.
#pragma once

#include "journal/impuestos.h"
#include "journal/lineas.h"

class LineasDelTotal {
 public:
  explicit LineasDelTotal(DataStore& lineas) : lineas_(lineas) {}

  // Another document has come. What its total has booked is told before the first change.
  void olvidar() { partes_.clear(); }
  void recordar(const std::vector<Monto>& montos);
  // All lines are copies from a document whose total had booked this, with other taxes perhaps.
  void heredar(const std::vector<Monto>& montos);

  // Books the total, or corrects it. What the user has taken away isn't written again.
  void contabilizar(const std::vector<Monto>& montos, const LineaNueva& nueva);

  bool hay();     // whether the entry has any
  void quitar();  // all of them
  // The last line that is neither the party's nor a tax takes up to so many cents that are left over.
  void redondear(const Number& centavos);

  // What the entry books of a tax, and what the total says: "240.00 de IVA y su total 120.00". "" when they
  // agree.
  Text discrepancia(const std::vector<Monto>& montos);

 private:
  struct Parte : Monto {  // with what was booked last
    Parte(const Monto& monto) : Monto(monto) {}
    Text linea = null;  // the key of its line; null before there is one, "" once the user has taken it away
  };

  bool esta_completo() const;
  bool ha_escrito() const;
  int fila_de(const Parte& parte) const;
  bool esta_en(const Parte& parte, int fila) const;
  Number lleva(const Parte& parte) const;
  std::vector<int> otras() const;
  void buscar(int centavos = 0);
  Value empezar(const std::vector<Monto>& montos);
  bool cambiar(Parte& parte, const Number& antes, const Number& cambio, const LineaNueva& nueva);

  DataStore& lineas_;
  std::vector<Parte> partes_;
};
