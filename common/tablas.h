// Describes every table of the books. Archives, the deletion of a company and the names in messages use these
// descriptions. A test compares them with the schema, so that no backup lacks a table or refuses an older
// archive.
#pragma once

#include <QString>
#include <map>
#include <vector>

#include "runtime/values/value.h"

struct Tabla {
  // Whether a reference to a row of another table may be empty, and what happens to the row that contains it
  // if an archive lacks the other row.
  enum Vinculo {
    Necesario,  // never empty; the row is left out, or the archive refused if data would be lost
    Reparable,  // like `Necesario`, but may be empty in a full backup: the repairs at the start fill it
    Parte,      // never empty; the row is left out, as if deleted together with the other one
    Opcional,   // may be empty; the row stays, and its reference is emptied
    Suelto      // may be empty, or refer to a deleted row; the reference stays as it is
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
  const char* llave = "";  // empty if the key consists of the references
  const char* titulo;      // what the user calls its rows
  // How many columns the table has had in archives, up to today's version. After a new column, add the new
  // number at the end: {24, 25}.
  std::vector<int> columnas;
  // Archives of version 1 contain only so many of the first columns; 0 if they lack the table.
  int columnas_de_version_1 = 0;
  std::vector<Referencia> referencias = {};  // the first is to the table to which the rows belong
  Archivos archivos = Todos;                 // the archives that contain the table
  Avance avance = {};                        // what an import shows while it gives the rows new keys

  // Whether its rows belong to rows of the table `otra`, directly or through other tables.
  bool es_de(const Text& otra) const;
  // Whether its rows stay when their company is deleted, until a new company gets the same id.
  bool queda() const;
};

extern const std::vector<Tabla> tablas;         // each after the tables to which it refers
const Tabla* buscar_tabla(const Text& nombre);  // null if the books have no such table
const Tabla& descripcion(const Text& tabla);
Text la_tabla(const Text& nombre);               // for a message: "la tabla de cuentas contables"
std::map<QString, QString> nombres_de_tablas();  // the titles, by table name
// What follows FROM in a query for a table's rows of one company. It joins each table to the one to which its
// rows belong, so that the database searches from the company down. `id` is an SQL expression.
QString de_la_empresa(const Text& tabla, const QString& id);

// The tables in each kind of archive, in the order in which they are written and read.
extern const std::vector<Text> gs_tablasexportables, gs_tablasbackup_v2, gs_tablasbackup_v1;
