// What the rows of an archive name in its other tables. Older programs deleted without a look at who used a
// row.
#pragma once

#include <QSet>
#include <functional>
#include <map>

#include "common/tablas.h"
#include "runtime/values/fault.h"

class DataStore;

class Vinculos {
 public:
  // Reads a table as its file has it.
  using Lector = std::function<Fault(const Text& tabla, DataStore& filas)>;
  Vinculos(bool de_una_empresa, Lector leer) : de_una_empresa_(de_una_empresa), leer_(std::move(leer)) {}

  // Takes what names nothing as the deletion of the other row should have left it: the link is emptied, or
  // the row goes. Where an amount would be lost, the fault tells the rows. Each table comes behind those that
  // it names.
  Fault ordenar(const Text& tabla, DataStore& filas);
  Text empresas_que_faltan() const;  // tells whose rows went; "" when there are none
  Fault revisar_repetidas(const Text& tabla, const DataStore& filas) const;

 private:
  Fault soltar(const Text& tabla, DataStore& filas, const Tabla::Referencia& referencia);
  Fault separar_valiosas(const Text& tabla, const DataStore& filas, const std::vector<int>& solas,
                         const Tabla::Referencia& referencia, std::vector<int>& valiosas);
  Text decir(const Text& tabla, const DataStore& filas, const std::vector<int>& cuales,
             const char* columna = "") const;
  std::vector<QStringList> lugares(const Text& tabla, const DataStore& filas,
                                   const std::vector<int>& cuales) const;

  const bool de_una_empresa_;
  const Lector leer_;
  std::map<Text, QSet<QString>> llaves_, idas_;  // of the tables so far: what they hold, and what went
};
