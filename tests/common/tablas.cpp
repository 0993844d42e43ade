// Whatever forbids a deletion has a name.
#include "common/nombres_de_tablas.h"

#include <gtest/gtest.h>

#include "tests/support/books.h"
#include "tests/support/database.h"

TEST(NombresDeTablas, cada_tabla_que_usa_filas_de_otra_tiene_uno) {
  const TestDatabase datos;
  Connection bd;
  ASSERT_TRUE(bd.open(datos.path(), "SYSDBA", ""));
  Text tabla;
  int tablas = 0;
  for (auto c = bd.cursor("SELECT DISTINCT LOWER(TRIM(rdb$relation_name)) FROM rdb$relation_constraints "
                          "WHERE rdb$constraint_type = 'FOREIGN KEY'");
       c.fetch(tabla); ++tablas)
    EXPECT_TRUE(nombres_de_tablas().contains(tabla.text())) << qPrintable(tabla.text());
  EXPECT_GT(tablas, 5);
}
