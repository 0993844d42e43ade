// The lines that an entry has got from another document. While it is nothing but the copy, they follow its
// total.
#pragma once

#include <memory>

#include "journal/modelo.h"

class LineasCopiadas {
 public:
  explicit LineasCopiadas(DataStore& lineas) : lineas_(lineas) {}

  // Other lines have come, or those of that model, of which the whole entry is made.
  void empezar(std::shared_ptr<const Modelo> modelo = nullptr);
  // The model while nobody has put another amount into its copy; else null.
  const Modelo* modelo() const;
  // Adds them, or puts other amounts into those that were added before.
  void poner(const std::vector<LineaCopiada>& copia, const LineaNueva& nueva);

 private:
  struct Linea {
    Text llave = null;  // null before it has an amount
    Number cantidad;
  };

  DataStore& lineas_;
  std::shared_ptr<const Modelo> modelo_;
  std::vector<Linea> copiadas_;
};
