// The journal lines that were copied from another document, the model. As long as the entry consists of
// nothing else, they change with its total.
#pragma once

#include <memory>

#include "journal/modelo.h"

class LineasCopiadas {
 public:
  explicit LineasCopiadas(DataStore& lineas) : lineas_(lineas) {}

  // Call this when the lines were replaced or a copy begins. `modelo` is the document from which the whole
  // entry is copied, if there is one.
  void empezar(std::shared_ptr<const Modelo> modelo = nullptr);
  // Returns the model if all lines were copied from it and nobody has changed an amount; else null.
  const Modelo* modelo() const;
  // Adds the lines of the copy, or changes the amounts of those that were added before.
  void poner(const std::vector<LineaCopiada>& copia, const LineaNueva& nueva);

 private:
  struct Linea {
    Text llave = null;  // the line's key; null if the amount was always 0, so that no line was written
    Number cantidad;
  };

  DataStore& lineas_;
  std::shared_ptr<const Modelo> modelo_;
  std::vector<Linea> copiadas_;
};
