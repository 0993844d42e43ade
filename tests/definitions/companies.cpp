// No definition may show a company the rows of another one.
#include <gtest/gtest.h>

#include "common/funciones_de_expresiones.h"
#include "runtime/datawindow/store.h"
#include "tests/support/books.h"
#include "tests/support/database.h"

namespace {

const char* const roble = "0000000001";

// Returns a value for an argument with which the query finds as many rows of the year as possible.
Value widest(const Definition::Argument& argument, const char* company) {
  // The first part found in the argument's name wins, in upper or lower case, so longer parts must
  // stand before shorter ones. An argument "cuenta_fin" gets 999999, the end of a range; if
  // "cuenta" stood first, it would get 101001 and cut the range short.
  const std::pair<const char*, Value> by_name[] = {{"empresa", company},
                                                   {"mascara", "#-##-###"},
                                                   {"nivel", 3},
                                                   {"nit", "CF"},
                                                   {"usuario", "admin"},
                                                   {"periodo", "2024-01"},
                                                   {"id_inicio", "2024-12"},
                                                   {"cuenta_fin", "999999"},
                                                   {"cuenta", "101001"},
                                                   {"arg_ano", "2024"},
                                                   {"documento", "COM"},
                                                   {"ultimo", 0}};
  for (const auto& [part, value] : by_name)
    if (argument.name.contains(part, Qt::CaseInsensitive)) return value;
  // Other arguments are taken as limits of a range. A name with "inici" is the lower one, so a
  // number becomes 0 and a date January 1, while the rest become 999,999 and December 31.
  const bool is_first = argument.name.contains("inici", Qt::CaseInsensitive);
  if (argument.type == Value::Kind::Number) return is_first ? 0 : 999'999;
  if (argument.type == Value::Kind::Date) return is_first ? QDate(2024, 1, 1) : QDate(2024, 12, 31);
  return "";
}

// Sets the arguments by name, because each definition has its own number and order of them. The
// result is what retrieve() returns, the number of rows found.
int rows_of(const QString& definition, const char* company, Connection& bd) {
  DataStore store(definition);
  store.set_transaction(bd);
  for (const Definition::Argument& argument : store.definition().arguments)
    store.set_argument(argument.name, widest(argument, company));
  return store.retrieve();
}

}  // namespace

TEST(Definitions, that_ask_for_a_company_show_only_its_rows) {
  registrar_funciones_de_expresiones();
  const TestDatabase database;
  Connection bd;
  ASSERT_TRUE(bd.open(database.path(), "SYSDBA", ""));
  write_year_of_business(bd);
  // This company gets no further rows. Those inserted below all belong to `roble`, so that
  // definitions on these tables have something to find as well.
  insert(bd, "empresas", {{"id_empresa", "nueva"}});
  insert(bd, "sucursales", {{"id_sucursal", "C"}, {"idf_empresa", roble}, {"activa", "S"}});
  insert(bd, "notas", {{"id_nota", "1"}, {"idf_empresa", roble}, {"es_aviso", "S"}});
  insert(bd, "origenes_de_los_documentos", {{"id_origen_de_documento", "1"}, {"idf_empresa", roble}});
  insert(bd, "cuentasbancarias",
         {{"id_cuentabancaria", "1"}, {"idf_empresa", roble}, {"idf_cuenta_contable", "101002"}});
  // An entry's id joins its type and its number, so this row relies on write_year_of_business()
  // having written number 105 of the type VEN.
  insert(bd, "empresas_cyp",
         {{"idf_empresa", roble}, {"idf_nit", "CF"}, {"idf_documento_contable", "VEN-105"}});
  // The group comes before its member, whose row refers to it.
  insert(bd, "grupos_de_empresas", {{"id_grupo_de_empresas", "1"}});
  insert(bd, "miembros_grupo_empresas",
         {{"idf_empresa", roble}, {"idf_grupo_de_empresas", "1"}, {"es_miembro", "S"}});
  // Gives a document type the bank account inserted above, so that queries which reach the account
  // through the type find a row.
  bd.execute("UPDATE documentos SET idf_cuentabancaria = '1' WHERE id_documento = 'PDA'");

  // The company "nueva" has no rows, so a definition must find none for it. For `roble` it must find some, or
  // the test would prove nothing.
  for (const QString& name : Definition::names()) {
    // Looks for exactly this text in the query. Definitions that don't compare the company with an
    // argument in this way are skipped.
    if (!Definition::named(name)->select.contains("idf_empresa = :")) continue;
    EXPECT_GT(rows_of(name, roble, bd), 0)
        << name.toStdString() << " needs rows above, or arguments that let them in";
    // The arguments are the same as for `roble` except for the company, so a row found here could
    // only have passed the company's filter wrongly.
    EXPECT_EQ(rows_of(name, "nueva", bd), 0) << name.toStdString();
  }
}
