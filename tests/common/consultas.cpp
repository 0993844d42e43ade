// What functions return about accounts, companies and customers.
#include <gtest/gtest.h>

#include "app/conexiones.h"
#include "common/clientes_y_proveedores.h"
#include "common/codigos_de_documentos.h"
#include "common/cuentas.h"
#include "common/empresas.h"
#include "runtime/datawindow/definition.h"
#include "tests/support/books.h"
#include "tests/support/database.h"

namespace {

// Calls the lookup functions for accounts, companies and customers against a test database and
// compares the answers with known rows. The fixture opens a database for each test on the
// connection that conexionbd holds, and the functions reach it without getting it as an argument.
// A test first inserts or alters rows through bd, then asks. Two tests also run SQL conditions
// from Definition::piece and require the same answers as their C++ counterparts.
const char* const roble = "0000000001";

class Consultas : public testing::Test {
 protected:
  // A failed EXPECT_TRUE is recorded but doesn't stop the test, so its body still runs after a
  // failed open.
  Consultas() { EXPECT_TRUE(bd.open(base.path(), "SYSDBA", "")); }
  // The destructor's body runs before the members are destroyed, so the connection is closed while
  // base still exists.
  ~Consultas() override { bd.disconnect(); }

  TestDatabase base;
  Connection& bd = conexionbd.of_bd();
};

TEST_F(Consultas, una_cuenta_en_uso_no_se_borra) {
  write_entry(bd, "PDA", "1", QDate(2024, 5, 3), {{"101001", 100}, {"401001", -100}});
  insert(bd, "saldos_mensuales",
         {{"idf_periodo_mensual", "2024-05"}, {"idf_cuenta_contable", "101002"}, {"saldo", 5}});

  EXPECT_TRUE(f_cuenta_tiene_dependencias("101001", "N")) << "named by a journal line";
  EXPECT_TRUE(f_cuenta_tiene_dependencias("101002", "N")) << "named by a balance";
  EXPECT_FALSE(f_cuenta_tiene_dependencias("101003", "N"));
  // This must come after the other checks, because the function now has no database to ask and
  // answers true even for the unused 101003.
  bd.disconnect();
  EXPECT_TRUE(f_cuenta_tiene_dependencias("101003", "N")) << "what can't be checked is in use";
}

TEST_F(Consultas, la_utilidad_va_a_la_cuenta_de_detalle_mas_baja) {
  EXPECT_EQ(f_cuenta_utilidad(roble), "301003");
  EXPECT_TRUE(f_cuenta_utilidad("otra").is_null());
  bd.execute("UPDATE cuentas_contables SET uso_de_la_cuenta = 'T' WHERE cuenta = '301003'");
  EXPECT_EQ(f_cuenta_utilidad(roble), "301003") << "a title where there is nothing else";
  // Account use is weighed before the code: 301003 is lower but is a title by now, so 601003 wins
  // as soon as it has type 0006.
  bd.execute("UPDATE cuentas_contables SET idf_tipo_de_cuenta = '0006' WHERE cuenta = '601003'");
  EXPECT_EQ(f_cuenta_utilidad(roble), "601003");
}

TEST_F(Consultas, cuentas) {
  EXPECT_EQ(f_nombre_por_cuenta(roble, "101001"), "Caja general");
  // A code too long for its column finds nothing and gives an empty text, while a null code gives
  // null.
  EXPECT_EQ(f_nombre_por_cuenta(roble, "1-01-001 con un texto más largo que la columna"), "");
  EXPECT_TRUE(f_nombre_por_cuenta(roble, null).is_null());
  EXPECT_EQ(f_id_por_cuenta(roble, "101001"), "101001");
  EXPECT_EQ(f_id_por_cuenta("otra", "101001"), "");
  EXPECT_EQ(f_nombre_cuenta_contable("101001"), "Caja general");
  EXPECT_EQ(f_cuenta("101001"), "101001");
  EXPECT_EQ(f_primera_cuenta(roble), "100000");
  EXPECT_EQ(f_ultima_cuenta(roble), "601003");
  EXPECT_EQ(f_primera_cuenta("otra"), "");
  EXPECT_EQ(f_clasificacion_de_un_tipo_de_cuenta("0011"), 4);
  EXPECT_EQ(f_clasificacion_de_un_tipo_de_cuenta("9999"), 0);
}

TEST_F(Consultas, empresas_y_sucursales) {
  Text nit = "a", corto = "b", nombre = "c", largo = "d";
  // The result is 1 whether or not the company exists, so a caller has to look at the four
  // variables to know.
  EXPECT_EQ(f_datos_completos_empresa("otra", nit, corto, nombre, largo), 1);
  EXPECT_EQ(nit + corto + nombre + largo, "abcd") << "what isn't found changes nothing";
  EXPECT_EQ(f_datos_completos_empresa(roble, nit, corto, nombre, largo), 1);
  EXPECT_EQ(nit + "/" + corto + "/" + nombre, "1234567-9/Quetzales/Comercial El Roble");
  EXPECT_EQ(f_nombre_empresa(roble), "Comercial El Roble");
  EXPECT_TRUE(f_existe_id_empresa(roble));
  EXPECT_FALSE(f_existe_id_empresa("una clave mucho más larga"));

  // Two branches are active and VIEJA is not. The count and the search for an active branch leave
  // VIEJA out, but its name can still be looked up.
  for (const char* codigo : {"CENTRO", "NORTE", "VIEJA"})
    insert(bd, "sucursales",
           {{"id_sucursal", codigo},
            {"idf_empresa", roble},
            {"sucursal", codigo},
            {"nombre", "Sucursal"},
            {"activa", qstrcmp(codigo, "VIEJA") == 0 ? "N" : "S"}});
  EXPECT_EQ(f_conteo_sucursales(roble), 2);
  EXPECT_EQ(f_existe_sucursal_activa(roble, "NORTE"), "NORTE");
  EXPECT_TRUE(f_existe_sucursal_activa(roble, "VIEJA").is_null());
  EXPECT_EQ(f_nombre_sucursal("VIEJA"), "Sucursal");
  EXPECT_EQ(f_nombre_sucursal("SUR"), "");
}

// C++ functions and SQL conditions must classify document types alike.
TEST_F(Consultas, cada_relacion_con_el_iva_es_lo_mismo_en_todas_partes) {
  // Each pair joins the name of an SQL condition with the C++ function that must agree with it.
  const std::pair<const char*, bool (*)(const Text&)> preguntas[] = {
      {"es_de_compras", forma::es_de_compras},
      {"es_de_ventas", forma::es_de_ventas},
      {"en_libro_de_ventas", forma::en_libro_de_ventas},
      {"en_libros_de_iva", forma::en_libros_de_iva}};
  // Four conditions with thirteen codes each make 52 comparisons. The one row of rdb$database
  // carries the code under the column name that the condition reads, and IIF turns an unknown
  // condition into 0. Inside the loop the variable forma hides the namespace of that name, so the
  // functions are taken beforehand.
  for (const auto& [pieza, funcion] : preguntas)
    for (const QChar forma : QString("0123456789ABC"))
      EXPECT_EQ(bd.select("SELECT IIF(" + Definition::piece(QString(pieza) + " t") +
                              ", 1, 0) FROM (SELECT CAST(:forma AS CHAR(1)) forma_que_afecta_iva "
                              "FROM rdb$database) t",
                          QString(forma))
                    .value_or(null),
                int(funcion(QString(forma))))
          << pieza << ' ' << forma.toLatin1();
}

TEST_F(Consultas, un_titulo_es_de_la_misma_clase_en_todas_partes) {
  const Text empresa = "0000000001";
  // The null type makes the LEFT JOIN find no row, so the condition must also classify titles
  // without a type.
  for (const Value& tipo : {Value("0004"), Value("0011"), null}) {
    bd.execute("UPDATE cuentas_contables SET idf_tipo_de_cuenta = :tipo WHERE uso_de_la_cuenta = 'T'", tipo);
    std::map<Text, Number> clases;
    Text cuenta;
    Number clase;
    for (auto c = bd.cursor("SELECT c.cuenta, " + Definition::piece("clase_de_cuenta c t") +
                                " FROM cuentas_contables c "
                                "LEFT JOIN tipos_de_cuenta t ON t.id_tipo_de_cuenta = c.idf_tipo_de_cuenta "
                                "WHERE c.idf_empresa = :empresa AND c.uso_de_la_cuenta = 'T'",
                            empresa);
         c.fetch(cuenta, clase);)
      clases[cuenta] = clase;
    // Compare the maps before using clases[...], which would add an entry for a missing account.
    EXPECT_EQ(clases, clases_de_los_titulos(empresa));
    // Class 6 is expected with all three types, so the class of this title can't follow from its
    // own type alone.
    EXPECT_EQ(clases["601000"], 6);
  }
}

TEST_F(Consultas, clientes_y_proveedores) {
  // A supplier whose column is null must answer N, unlike an unknown one, which gives an empty
  // text.
  bd.execute("UPDATE clientes_y_proveedores SET pequeno_contribuyente = NULL WHERE nit = 'CF'");
  // Three of these differ only in a space or hyphen, and 5769-37-K has the same characters as
  // 576937-K apart from its hyphens.
  for (const char* nit : {"5769-37-K", "12 34", "1234", "12-34"})
    insert(bd, "clientes_y_proveedores", {{"nit", nit}, {"razon_social", "Otro"}});
  // Case, spaces and hyphens may differ from the registered number, but a slash may not. An exact
  // match comes before a loose one: 12-34 finds itself and not 1234.
  const struct {
    const char *escrito, *registrado;
  } casos[] = {{"cf", "CF"},
               {"C-f", "CF"},
               {"C/F", ""},
               {"34821576", "3482157-6"},
               {"348 2157-6", "3482157-6"},
               {"576937-k", "576937-K"},
               {"1234", "1234"},
               {"12-34", "12-34"},
               {"34821567", ""},
               {"un NIT que no cabe en su columna", ""}};
  for (const auto& [escrito, registrado] : casos) {
    Text nit = escrito;
    EXPECT_EQ(f_existe_cliente_y_proveedor(nit), *registrado != 0) << escrito;
    // The argument is replaced by the registered spelling, or keeps what was written if nothing is
    // found.
    EXPECT_EQ(nit, *registrado ? registrado : escrito);
  }
  EXPECT_EQ(f_razon_social_proveedor("576937-K"), "Distribuidora La Ceiba, S. A.");
  EXPECT_EQ(f_nombre_comercial_proveedor("576937-k"), "");
  EXPECT_EQ(f_porcentaje_retencion_proveedor("1"), 0);
  EXPECT_EQ(f_es_pequeno_contribuyente("3482157-6"), "S");
  EXPECT_EQ(f_es_pequeno_contribuyente("CF"), "N");
  EXPECT_EQ(f_es_pequeno_contribuyente("1"), "");
}

}  // namespace
