// A company that is imported from an archive. Its rows get new keys, and all references to rows of other
// companies are removed.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "archive/archivo_de_tablas.h"
#include "common/tablas.h"
#include "runtime/datawindow/store.h"

class EmpresaImportada {
 public:
  // Shows the progress: the table if `posicion` is 1, the row if it is 2. With 0, both texts are cleared.
  using Aviso = std::function<void(int posicion, const Text& texto)>;

  // Reads the rows from an open archive. After a fault none of them may be used.
  Fault leer(ArchivoDeTablas& archivo);
  DataStore& tabla(const Text& nombre) { return *tablas_.at(nombre); }

  // These prepare the rows for insertar(). If the save fails, they can be called again.
  void renovar_llaves(const Text& id_nuevo, const Aviso& aviso);
  Fault seguir_al_registro();  // replaces NITs and names of parties by those in this database
  // Clears account types that this database lacks, because a company's archive doesn't contain the types.
  Fault quitar_tipos_desconocidos();
  // Stores the rows, as part of the main connection's transaction.
  Fault insertar(const Text& id_nuevo);
  // Return warnings for the user, or "". Call them after the company has been stored. The first function
  // lists parties whose data were different in the archive: the company's VAT books, even of past months, now
  // show the data of this database.
  Text cambios_en_los_libros_de_iva(const Text& id_nuevo) const;
  Text cuentas_sin_tipo() const;  // lists accounts that have lost their type

 private:
  struct Registrado {
    Text nombre;
    bool es_pequeno;
  };
  // By the NIT of a party here: the NITs that its documents had in the other office, and whether the company
  // has bought from it under each.
  using NitsAnteriores = QHash<QString, std::map<QString, bool>>;
  void cambiar_nits(const std::function<QString(const QString& nit)>& nuevo);
  void escribir_nits(const QHash<QString, Text>& registrados);
  void recordar_registro();
  NitsAnteriores nits_en_los_libros_de_iva(const Text& id_nuevo) const;
  void renovar(const Tabla& renovada, const Aviso& aviso);
  void seguir(const Text& tabla, const Name& columna, const QHash<QString, Text>& nuevas);
  Fault quitar_clientes_conocidos();
  void poner_en_todas(const Text& tabla, const char* columna, const Value& valor);

  std::vector<Text> orden_;  // the tables, in the order in which insertar() stores them
  std::map<Text, std::unique_ptr<DataStore>> tablas_;
  // The other office's register, and the NIT of each document there. The VAT books left out documents whose
  // NIT isn't in the register.
  QHash<QString, Registrado> registro_anterior_;
  std::vector<QString> nits_de_documentos_;
  QStringList cuentas_sin_tipo_;
};
