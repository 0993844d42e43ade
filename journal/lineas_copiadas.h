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
  // The model, if the entry consists only of its copy and nobody has changed an amount there; else null.
  const Modelo* modelo() const;
  // Adds the lines of the copy, or changes the amounts of those that were added before.
  void poner(const std::vector<LineaCopiada>& copia, const LineaNueva& nueva);

 private:
  struct Linea {
    Text llave = null;  // null until the amount isn't 0: before that, there is no line
    Number cantidad;
  };

  DataStore& lineas_;
  std::shared_ptr<const Modelo> modelo_;
  std::vector<Linea> copiadas_;
};
