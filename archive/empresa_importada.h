// A company on its way from an archive into the database: its rows get keys of their own, and nothing in them
// names a row of another company.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "archive/archivo_de_tablas.h"
#include "common/tablas.h"
#include "runtime/datawindow/store.h"

class EmpresaImportada {
 public:
  // Tells what is being done: the table, and how far it is.
  using Aviso = std::function<void(int posicion, const Text& texto)>;

  // Takes the rows out of an archive that was opened. Nothing of them may be used after a fault.
  Fault leer(ArchivoDeTablas& archivo);
  DataStore& tabla(const Text& nombre) { return *tablas_.at(nombre); }

  // Each may run again after a save that failed: the rows stay as they are until the database has them.
  void renovar_llaves(const Text& id_nuevo, const Aviso& aviso);
  Fault tomar_nombres();              // of those whom this register knows
  Fault quitar_tipos_desconocidos();  // of its accounts: an archive carries none
  // Within the transaction of the main connection.
  Fault insertar(const Text& id_nuevo);
  // Once it is stored: whom this register knows otherwise than the former one, by which the VAT books of all
  // months show him; "" when there is nobody.
  Text cambios_en_los_libros_de_iva(const Text& id_nuevo) const;
  Text cuentas_sin_tipo() const;  // the same for the accounts that lost theirs

 private:
  struct Registrado {
    Text nombre;
    bool es_pequeno;
  };
  void corregir_nits();
  void recordar_registro();
  void renovar(const Tabla& renovada, const Aviso& aviso);
  void seguir(const Text& tabla, const Name& columna, const QHash<QString, Text>& nuevas);
  Fault quitar_clientes_conocidos();
  void poner_en_todas(const Text& tabla, const char* columna, const Value& valor);

  std::vector<Text> orden_;  // in which the tables are stored
  std::map<Text, std::unique_ptr<DataStore>> tablas_;
  QHash<QString, Registrado> registro_anterior_;  // by NIT
  QStringList cuentas_sin_tipo_;
};
