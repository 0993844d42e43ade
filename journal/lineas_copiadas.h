// The lines that an entry has got from another document, or from a template. As long as nobody has touched
// them, they follow its total.
#pragma once

#include <map>

#include "journal/lineas_del_total.h"

struct Modelo;

// What the total of the entry books by now, and what its new lines begin with.
struct AsientoDelTotal {
  std::vector<Monto> montos;
  LineaNueva nueva;
};

class LineasCopiadas {
 public:
  // Among the same lines, `del_total` are those that the total has written.
  LineasCopiadas(const DocumentoContable& documento, DataStore& lineas, LineasDelTotal& del_total)
      : documento_(documento), lineas_(lineas), del_total_(del_total) {}

  void olvidar() { copia_ = {}; }  // other lines have come

  // Amounts grow as the total does; without one of the totals they stay as they are. Where the total has no
  // lines, these become its own and follow it: its own account and the taxes are those of this document. They
  // carry their own descriptions, or all the one given.
  void copiar(const Modelo& modelo, const AsientoDelTotal& total, const Text& descripcion = null);
  // The same of accounts that the entry lacks. What the total is for, the template knows better than its
  // type; what the user has typed stays.
  void aplicar_plantilla(const Modelo& modelo, const AsientoDelTotal& total);
  std::vector<int> por_reemplazar() const;  // the lines whose place it takes

  bool siguen() const;  // whether the entry is still the copy, which then takes on another total
  void seguir(const AsientoDelTotal& total);

 private:
  struct Copia {
    std::map<QString, Number> lineas;  // by their keys, with the amounts of the model
    std::vector<Monto> montos;         // what its total booked there
    Number valor;                      // and that total
    bool es_todo = false;              // the entry has no other lines
    bool cuadra = false;               // nor lacks anything else
    QString cantidades, cuentas;       // as the copy has left them
  };

  void repartir(Copia& copia, bool toman_su_lugar, const AsientoDelTotal& total);
  void recordar();

  const DocumentoContable& documento_;
  DataStore& lineas_;
  LineasDelTotal& del_total_;
  Copia copia_;  // of which the whole entry was made, or nothing
};
