// Describes every table of the books. Archives, the deletion of a company and the names in messages use these
// descriptions. A test compares them with the schema, so that no backup lacks a table or refuses an older
// archive.
#pragma once

#include <QString>
#include <map>
#include <vector>

#include "runtime/values/value.h"

struct Tabla {
  // Whether a reference to another table's row may be empty, and what happens if an archive lacks that row.
  enum Vinculo {
    // The reference is never empty. If an archive lacks the other row, the archive is refused. Only rows
    // without data of their own, such as leftovers of a deleted company, are left out instead.
    Necesario,
    // Like `Necesario`, but in a full backup the reference may be empty: after the restore, the program fills
    // it in.
    Reparable,
    // The reference is never empty. A row that refers to a missing row is left out, as if both had been
    // deleted together.
    Parte,
    // The reference may be empty. A reference to a missing row is emptied.
    Opcional,
    // The reference may be empty or refer to a deleted row. It stays as it is.
    Suelto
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
  const char* llave = "";  // the key column; "" if the key consists of references
  const char* titulo;      // what the user calls the table's rows: "cuentas contables"
  // The numbers of columns that the table has had in archives; the last one is today's. After adding a
  // column, append the new number: {24, 25}.
  std::vector<int> columnas;
  // Archives of version 1 contain only this many columns of the table, from the first one on; 0 if they lack
  // the table.
  int columnas_de_version_1 = 0;
  // The first reference leads to the row's owner: from a month to its year, for example.
  std::vector<Referencia> referencias = {};
  Archivos archivos = Todos;  // the archives that contain the table
  // The words with which an import shows its progress while it gives the rows new keys: "Sucursales",
  // "Sucursal 5/12".
  Avance avance = {};

  // Whether the table's rows belong to rows of the table `otra`, directly or through other tables.
  bool es_de(const Text& otra) const;
  // Whether the table's rows stay when their company is deleted, until a new company gets the same id.
  bool queda() const;
};

extern const std::vector<Tabla> tablas;         // all tables, each after those to which it refers
const Tabla* buscar_tabla(const Text& nombre);  // null if the books have no such table
const Tabla& descripcion(const Text& tabla);
Text la_tabla(const Text& nombre);               // for a message: "la tabla de cuentas contables"
std::map<QString, QString> nombres_de_tablas();  // the `titulo` of each table, by the table's name
// Returns the text after FROM in a query for a company's rows in a table. It joins the table to `empresas`
// through the tables between them, such as months and years, so that the database reads only these rows. `id`
// is an SQL expression for the company's key.
QString de_la_empresa(const Text& tabla, const QString& id);

// The tables in each kind of archive, in the order in which they are written and read.
extern const std::vector<Text> gs_tablasexportables, gs_tablasbackup_v2, gs_tablasbackup_v1;
