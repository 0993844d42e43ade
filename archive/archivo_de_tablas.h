// An archive with tables: written whole or not at all, and read without trusting anything in it.
#pragma once

#include <QSet>
#include <map>

#include "archive/vinculos.h"
#include "runtime/datawindow/files/table_file.h"
#include "runtime/files/files.h"

class DataStore;
class Progress;

// Its files lie in a folder of their own, which goes with this object.
class ArchivoDeTablas {
 public:
  enum class Clase { BackupCompleto, BackupDeVersion1, Empresa, EmpresaDeVersion1 };
  explicit ArchivoDeTablas(Clase clase) : clase_(clase) {}

  const std::vector<Text>& tablas() const;  // that it may carry, in the order in which they are stored

  // Writes the rows that `consulta` gives for each table, all from one moment of the books. Whatever goes
  // wrong, a former archive of that name stays. `leido` is called once the database has been read.
  Fault escribir(const Text& ruta, const std::function<Text(const Text& tabla)>& consulta,
                 const std::function<void()>& leido = {});

  // Unpacks the tables that such an archive carries. False after a message: then nothing of it may be used.
  bool abrir(const Text& ruta);
  bool tiene(const Text& tabla) const { return archivos_.contains(tabla); }
  qint64 tamano(const Text& tabla) const { return tiene(tabla) ? file_size(archivos_.at(tabla)) : 0; }
  qint64 tamano() const;  // of all
  // Replaces the rows by those of the table's file, as new ones; none without a file. The tables are read in
  // their order: what names nothing is taken as the deletion of the other row would have left it, or refused.
  Fault leer(const Text& tabla, DataStore& filas, Progress& progreso);
  Fault revisar(Progress& progreso);                                            // reads all of them once
  Text empresas_que_faltan() const { return vinculos_.empresas_que_faltan(); }  // known from then on
  // One field of each of these rows (the first is 0) as it is written, with the blanks at its end.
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
  std::map<Text, Text> archivos_;  // by table
  Vinculos vinculos_{!es_backup(),
                     [this](const Text& tabla, DataStore& filas) { return leer_como_esta(tabla, filas); }};
  DateOrder fechas_ = DateOrder::DayFirst;
};

// Of several customers with one NIT the last one counts, and who has none has an empty one: other programs
// write an empty text as nothing. Those whose NIT is known go, too.
void quitar_clientes_repetidos(DataStore& clientes, QSet<QString> conocidos = {});
