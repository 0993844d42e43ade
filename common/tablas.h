// Every table of the books, described once. The archives, the deletion of a company and the names in messages
// follow it. A test holds it against the schema, so that no backup lacks a table or refuses an older archive.
#pragma once

#include <QString>
#include <map>
#include <vector>

#include "runtime/values/value.h"

struct Tabla {
  // What a row may name of another table, and what becomes of it in an archive that lacks the other row.
  enum Vinculo {
    Necesario,  // never empty: the row is left out, or refused where an amount would be lost
    Reparable,  // the same, but where a whole backup has it empty, the start's repairs find one
    Parte,      // never empty: the row goes with the other one
    Opcional,   // may be empty, and is emptied
    Suelto      // may be empty, and may name what is gone
  };
  struct Referencia {
    const char *columna, *tabla;
    Vinculo vinculo = Necesario;
  };
  enum Archivos { Todos, SoloBackups, Ninguno };
  struct Avance {
    const char *tabla = "", *fila = "";
  };

  const char* nombre;
  const char* llave = "";  // none where the references make it
  const char* titulo;      // what the user calls its rows
  // How many there have been since archives are written, today's number last: a new one is added behind.
  std::vector<int> columnas;
  int columnas_de_version_1 = 0;             // the first ones; none when there was no such table
  std::vector<Referencia> referencias = {};  // the first one tells what the rows belong to
  Archivos archivos = Todos;                 // that carry it
  Avance avance = {};                        // of an import that gives the rows new keys

  // Whether its rows belong to one of that table, directly or through others.
  bool es_de(const Text& otra) const;
  // Whether its rows stay when their company is deleted, until another one takes the id.
  bool queda() const;
};

extern const std::vector<Tabla> tablas;         // each behind those that it names
const Tabla* buscar_tabla(const Text& nombre);  // none when it is no table of the books
const Tabla& descripcion(const Text& tabla);
Text la_tabla(const Text& nombre);               // for a message: "la tabla de cuentas contables"
std::map<QString, QString> nombres_de_tablas();  // their titles
// The table's rows of one company, as what follows FROM: each table joined to the one that it belongs to, so
// that they are found from above. The company is an SQL expression.
QString de_la_empresa(const Text& tabla, const QString& id);

// What the archives carry, in the order in which it is written and read.
extern const std::vector<Text> gs_tablasexportables, gs_tablasbackup_v2, gs_tablasbackup_v1;
