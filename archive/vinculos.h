// Finds references to missing rows in an archive: older programs deleted rows that were still in use.
#pragma once

#include <QSet>
#include <functional>
#include <map>

#include "common/tablas.h"
#include "runtime/values/fault.h"

class DataStore;

class Vinculos {
 public:
  // Reads a table as it is in the archive, with its references to missing rows.
  using Lector = std::function<Fault(const Text& tabla, DataStore& filas)>;
  Vinculos(bool de_una_empresa, Lector leer) : de_una_empresa_(de_una_empresa), leer_(std::move(leer)) {}

  // Repairs references to missing rows: clears the reference, or removes the row that contains it. If an
  // amount would be lost, returns a fault that lists the rows. Call it for each table after those that the
  // table refers to.
  Fault ordenar(const Text& tabla, DataStore& filas);
  Text empresas_que_faltan() const;  // warns about rows of deleted companies, which were left out; or ""
  Fault revisar_repetidas(const Text& tabla, const DataStore& filas) const;

 private:
  Fault soltar(const Text& tabla, DataStore& filas, const Tabla::Referencia& referencia);
  Fault buscar_imprescindibles(const Text& tabla, const DataStore& filas, const std::vector<int>& solas,
                               const Tabla::Referencia& referencia, std::vector<int>& imprescindibles);
  Text decir(const Text& tabla, const DataStore& filas, const std::vector<int>& cuales,
             const char* columna = "") const;
  std::vector<QStringList> lugares(const Text& tabla, const DataStore& filas,
                                   const std::vector<int>& cuales) const;

  const bool de_una_empresa_;
  const Lector leer_;
  // By table: the keys of existing rows (`llaves_`), and of missing or removed ones (`idas_`).
  std::map<Text, QSet<QString>> llaves_, idas_;
};
