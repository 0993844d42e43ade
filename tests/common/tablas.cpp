// Compares the description of the tables with the database. Whatever the description lacks would silently be
// missing in every backup.
#include "common/tablas.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <set>

#include "runtime/database/connection.h"
#include "tests/support/database.h"

// Lets GoogleTest print names in place of numbers.
static void PrintTo(Tabla::Vinculo vinculo, std::ostream* out) {
  constexpr const char* nombres[] = {"Necesario", "Reparable", "Parte", "Opcional", "Suelto"};
  *out << nombres[vinculo];
}

namespace {

class Tablas : public testing::Test {
 protected:
  Tablas() { EXPECT_TRUE(bd.open(datos.path(), "SYSDBA", "")); }

  using Pares = std::multiset<std::string>;

  // Runs a query with two columns, such as the name of a table and that of its column. Returns each row as
  // one text: "empresas.nombre".
  Pares pares(const char* sql) {
    Pares pares;
    Text uno, otro;
    for (auto c = bd.cursor(sql); c.fetch(uno, otro);)
      pares.insert((uno.text() + '.' + otro.text()).toStdString());
    EXPECT_GT(pares.size(), 5);
    return pares;
  }

  // Fails if the two sets differ, and prints only the names that one of them lacks.
  static void comparar(const Pares& descritos, const Pares& en_la_base) {
    const auto sin = [](const Pares& unos, const Pares& otros) {
      Pares faltan;
      std::ranges::set_difference(unos, otros, std::inserter(faltan, faltan.end()));
      return faltan;
    };
    EXPECT_EQ(sin(descritos, en_la_base), sin(en_la_base, descritos))
        << "The first are only in common/tablas.cpp, the others only in the database.";
  }

  const TestDatabase datos;
  Connection bd;
};

}  // namespace

TEST_F(Tablas, son_las_de_la_base_de_datos_con_sus_llaves_y_columnas) {
  Pares columnas, llaves, referencias;
  for (const Tabla& tabla : tablas) {
    const std::string nombre = tabla.nombre;
    columnas.insert(nombre + '.' + std::to_string(tabla.columnas.back()));
    if (*tabla.llave) llaves.insert(nombre + '.' + tabla.llave);
    for (const Tabla::Referencia& referencia : tabla.referencias)
      referencias.insert(nombre + '.' + referencia.columna);
  }
  // For a new column, add a number to `columnas`, so that archives with fewer columns can still be read.
  comparar(columnas, pares("SELECT LOWER(TRIM(rdb$relation_name)), COUNT(*) FROM rdb$relation_fields "
                           "WHERE rdb$system_flag = 0 GROUP BY rdb$relation_name"));
  comparar(llaves, pares(R"(
      SELECT LOWER(TRIM(c.rdb$relation_name)), LOWER(TRIM(MAX(s.rdb$field_name)))
        FROM rdb$relation_constraints c JOIN rdb$index_segments s ON s.rdb$index_name = c.rdb$index_name
       WHERE c.rdb$constraint_type = 'PRIMARY KEY' GROUP BY c.rdb$relation_name HAVING COUNT(*) = 1)"));
  comparar(referencias, pares("SELECT LOWER(TRIM(rdb$relation_name)), LOWER(TRIM(rdb$field_name)) "
                              "FROM rdb$relation_fields WHERE rdb$field_name STARTING WITH 'IDF_'"));
}

// A table must come after the tables to which it refers, because rows are written in this order. If an
// archive lacks a row, references to it are treated as if the row had been deleted. Branches are an
// exception: the database deletes no branch in use, but if an archive lacks one, its references are emptied.
TEST_F(Tablas, van_detras_de_las_que_nombran) {
  std::map<Text, Text> reglas;
  Text tabla, columna, otra, al_borrar;
  for (auto c = bd.cursor(R"(
           SELECT LOWER(TRIM(c.rdb$relation_name)), LOWER(TRIM(s.rdb$field_name)), LOWER(TRIM(o.rdb$relation_name)),
                  TRIM(r.rdb$delete_rule)
             FROM rdb$relation_constraints c
             JOIN rdb$index_segments s         ON s.rdb$index_name = c.rdb$index_name
             JOIN rdb$ref_constraints r        ON r.rdb$constraint_name = c.rdb$constraint_name
             JOIN rdb$relation_constraints o   ON o.rdb$constraint_name = r.rdb$const_name_uq)");
       c.fetch(tabla, columna, otra, al_borrar);) {
    EXPECT_LT(&descripcion(otra), &descripcion(tabla)) << tabla.text().toStdString();
    reglas[tabla + "." + columna + " > " + otra] = al_borrar;
  }
  std::size_t firmes = 0;
  for (const Tabla& suya : tablas)
    for (const auto& [columna, otra, vinculo] : suya.referencias) {
      const Text nombre = Text(suya.nombre) + "." + columna + " > " + otra;
      const auto regla = reglas.find(nombre);
      if (regla != reglas.end()) ++firmes;
      const Tabla::Vinculo al_faltar = vinculo == Tabla::Reparable ? Tabla::Necesario : vinculo;
      EXPECT_EQ(al_faltar, regla == reglas.end()        ? Tabla::Suelto
                           : regla->second == "CASCADE" ? Tabla::Parte
                           : regla->second == "SET NULL" || Text(otra) == Text("sucursales")
                               ? Tabla::Opcional
                               : Tabla::Necesario)
          << nombre.text().toStdString();
      // Deleting a company deletes its documents, and the database must then delete their rows in this table.
      if (suya.es_de("documentos_contables") && columna == suya.referencias.front().columna) {
        EXPECT_EQ(vinculo, Tabla::Parte) << suya.nombre;
      }
    }
  EXPECT_EQ(firmes, reglas.size());
}

TEST_F(Tablas, viajan_con_la_empresa_las_que_son_de_ella) {
  for (const Text& tabla : gs_tablasexportables)
    EXPECT_TRUE(descripcion(tabla).es_de("empresas") || tabla == "empresas" ||
                tabla == "clientes_y_proveedores")
        << tabla.text().toStdString() << " is no company's: SoloBackups";
}
