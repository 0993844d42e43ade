// An archive with tables of the books. It is written completely or not at all, and checked before it is used.
#pragma once

#include <QSet>
#include <map>

#include "archive/vinculos.h"
#include "runtime/datawindow/files/table_file.h"
#include "runtime/files/files.h"

class DataStore;
class Progress;

// The tables' files are in a temporary folder, which is deleted with this object.
class ArchivoDeTablas {
 public:
  enum class Clase { BackupCompleto, BackupDeVersion1, Empresa, EmpresaDeVersion1 };
  explicit ArchivoDeTablas(Clase clase);

  // All tables that the archive may contain, each after the tables to which it refers.
  const std::vector<Text>& tablas() const;

  // Writes the rows that `consulta` selects from each table, all from the same moment of the books. If
  // anything fails, a former archive of that name is kept. `leido` is called once the database has been read.
  Fault escribir(const Text& ruta, const std::function<Text(const Text& tabla)>& consulta,
                 const std::function<void()>& leido = {});

  // Unpacks the tables. Returns false after a message; then nothing of the archive may be used.
  bool abrir(const Text& ruta);
  bool tiene(const Text& tabla) const { return archivos_.contains(tabla); }
  qint64 tamano(const Text& tabla) const { return tiene(tabla) ? file_size(archivos_.at(tabla)) : 0; }
  qint64 tamano() const;  // the size of all tables' files, in bytes
  // Reads a table into `filas`, as new rows; none if the archive lacks the table. Also corrects or refuses
  // references to missing rows. For this, it must have read the tables to which `tabla` refers: call it for
  // each table, in the order of tablas().
  Fault leer(const Text& tabla, DataStore& filas, Progress& progreso);
  // Reads all tables once, to find errors.
  Fault revisar(Progress& progreso);
  Text empresas_que_faltan() const { return vinculos_.empresas_que_faltan(); }  // call it after revisar()
  // Reads one field (the first is 0) of all rows exactly as written, with its trailing blanks.
  Fault leer_a_la_letra(const Text& tabla, int campo, std::vector<Text>& textos) const;

  bool es_de_version_1() const {
    return clase_ == Clase::BackupDeVersion1 || clase_ == Clase::EmpresaDeVersion1;
  }

 private:
  bool es_backup() const { return clase_ == Clase::BackupCompleto || clase_ == Clase::BackupDeVersion1; }
  TableFile forma(const Text& tabla) const;
  Fault leer_como_esta(const Text& tabla, DataStore& filas, const HowFar& avance = {}) const;

  const Clase clase_;
  TemporaryFolder carpeta_;
  std::map<Text, Text> archivos_;  // the path of each table's file
  Vinculos vinculos_{!es_backup(),
                     [this](const Text& tabla, DataStore& filas) { return leer_como_esta(tabla, filas); }};
  DateOrder fechas_ = DateOrder::DayFirst;
};

// Removes parties whose NIT is in `conocidos`, and all but the last of several with the same NIT. A null NIT
// becomes "", because other programs write empty texts as null. Other tables have their NITs in `columna`.
void quitar_clientes_repetidos(DataStore& clientes, QSet<QString> conocidos = {},
                               const char* columna = "nit");
