// Values that are stored and read again: exact amounts, nulls, texts. Also tests each form of statement that
// the program uses.
#include <gtest/gtest.h>

#include "runtime/database/query.h"
#include "tests/support/books.h"
#include "tests/support/database.h"

namespace {

// Each test gets a new fixture, and so its own database and connection. The connection is declared
// after the database, so C++ destroys it first and the database outlives everything that uses it.
struct Queries : testing::Test {
  TestDatabase database;
  Connection bd;

  Queries() { bd.open(database.path(), "SYSDBA", ""); }

  // Gives the first column of the first row. A statement that fails and one that finds nothing
  // both give "no row", so tests that must tell them apart look at sqlcode() or error()
  // afterwards.
  Value one(const QString& sql, const std::vector<Value>& arguments = {}) {
    Query query(bd, sql);
    return query.open(arguments) && query.fetch() ? query.value(0) : Value("no row");
  }
  // Keeps only the first line of the message, so that tests compare the sentence meant for the
  // user and not the details on the lines below.
  QString error() { return bd.sqlerrtext().text().section('\n', 0, 0); }
};

}  // namespace

TEST_F(Queries, Amounts_come_back_to_the_last_place) {
  // The second argument of scaled is the number of decimals: scaled(-1, 2) is -0.01. Zero and null
  // are both in the list because they must stay distinct.
  const Value amounts[] = {Decimal::scaled(1, 2), Decimal::scaled(-1, 2), Decimal::scaled(999999999999999, 2),
                           0, null};
  for (const Value& amount : amounts) {
    bd.execute("UPDATE empresas SET tasa_isr = :x", amount);
    EXPECT_TRUE(one("SELECT tasa_isr FROM empresas").same_as(amount)) << qPrintable(amount.text());
  }
  // 12.345 has one decimal more than the column keeps. It ends in a half, so it shows the
  // direction of rounding.
  bd.execute("UPDATE empresas SET tasa_isr = :x", Decimal::scaled(12345, 3));
  EXPECT_EQ(one("SELECT tasa_isr FROM empresas").text(), "12.35");  // halves are rounded away from zero
  // 12.50 / 100.0000 is 0.125, and 112.50 / 1.125 is exactly 100. The text carries no trailing
  // zeros, whatever scale the division yields.
  EXPECT_EQ(one("SELECT 112.50 / (1 + 12.50 / 100.0000) FROM parametros").text(), "100");
  EXPECT_EQ(one("SELECT CAST(0.1 AS DOUBLE PRECISION) FROM parametros").text(), "0.1");
  // This is 2^53 + 1, the first whole number that a double can't hold. A detour through floating
  // point would give ...992.
  EXPECT_EQ(one("SELECT SUM(CAST(:x AS BIGINT)) FROM parametros", {"9007199254740993"}).text(),
            "9007199254740993");
}

TEST_F(Queries, Every_type_comes_back_as_it_went) {
  // The values sit at edges: a leap day, the last seconds of a century with milliseconds, and
  // letters outside ASCII. The field secuencia_mes_fiscal is left out so that it reads as null
  // below.
  insert(bd, "documentos_contables",
         {{"id_documento_contable", "X"},
          {"fecha", QDate(2024, 2, 29)},
          {"fecha_de_operacion", QDateTime(QDate(1999, 12, 31), QTime(23, 59, 58, 123), Qt::UTC)},
          {"descripcion", "Ñandú – “€”  "},
          {"tasa_de_cambio", Decimal::scaled(7654321, 6)}});
  Query query(bd,
              "SELECT fecha, fecha_de_operacion, descripcion, tasa_de_cambio, secuencia_mes_fiscal, "
              "CAST('12:30' AS TIME) "
              "FROM documentos_contables");
  ASSERT_TRUE(query.open({}) && query.fetch());
  EXPECT_EQ(query.value(0), Value(QDate(2024, 2, 29)));
  EXPECT_EQ(query.value(1), Value(QDateTime(QDate(1999, 12, 31), QTime(23, 59, 58, 123), Qt::UTC)));
  EXPECT_EQ(query.value(2).text(), "Ñandú – “€”");  // spaces at the end are dropped
  EXPECT_EQ(query.value(3).text(), "7.654321");
  EXPECT_TRUE(query.value(4).is_null());
  EXPECT_EQ(query.value(5), Value(QTime(12, 30)));
  // Read as an integer, a date is the number of days since 1 January 1970, here 19782.
  EXPECT_EQ(query.integer(0), QDate(1970, 1, 1).daysTo(QDate(2024, 2, 29)));
  // The only row has been read. The next fetch returns false and sets the code 100, which means
  // the end of the rows and not an error.
  EXPECT_FALSE(query.fetch());
  EXPECT_EQ(bd.sqlcode(), 100);
}

TEST_F(Queries, Columns_tell_their_type_and_where_they_come_from) {
  // The query is never opened: its columns are known as soon as it has been constructed.
  const Query query(
      bd, "SELECT e.tasa_isr tasa, e.nombre, CAST('x' AS CHAR(3)) c, e.regimen_isr + 1 FROM empresas e");
  ASSERT_EQ(query.columns().size(), 4u);
  // The name is the alias from the statement, but table and field are the real ones, not the alias
  // "e". A computed column has an empty table.
  EXPECT_EQ(query.columns()[0].name, "tasa");
  EXPECT_EQ(query.columns()[0].table, "empresas");
  EXPECT_EQ(query.columns()[0].field, "tasa_isr");
  // For a number the last figure is the count of decimals; for a text the second one is its
  // length.
  EXPECT_EQ(query.columns()[0].type, (ColumnType{Value::Kind::Number, 0, 2}));
  EXPECT_EQ(query.columns()[1].type, (ColumnType{Value::Kind::Text, 120}));
  EXPECT_EQ(query.columns()[2].type, (ColumnType{Value::Kind::Text, 3}));
  EXPECT_EQ(query.columns()[3].type, (ColumnType{Value::Kind::Number, 0, 0}));
  EXPECT_EQ(query.columns()[3].table, "");
}

TEST_F(Queries, Arguments_are_named_and_bound) {
  // Colons in comments and in quoted text don't start an argument. Names ignore case and count
  // once, in the order in which they first appear, so :NIT and :nit share one value.
  const char* const sql =
      "SELECT nit FROM clientes_y_proveedores /* :no */ -- :neither\n WHERE nit = :NIT AND ':x' <> :otro "
      "AND :nit = nit";
  EXPECT_EQ(Query(bd, sql).argument_names(), (std::vector<QString>{"nit", "otro"}));

  // The quote and the semicolon would break a statement built by joining strings. As a bound value
  // they are stored and found unchanged.
  const Text name = "O'Higgins; DROP TABLE notas --";
  bd.execute("UPDATE clientes_y_proveedores SET razon_social = :x WHERE nit = :y", name, "CF");
  EXPECT_EQ(one("SELECT razon_social FROM clientes_y_proveedores WHERE nit = :x", {"CF"}), name);
  EXPECT_EQ(one("SELECT nit FROM clientes_y_proveedores WHERE razon_social = :x", {name}), "CF");

  // The statement names two arguments but gets one. It fails with -1 and the message names the one
  // that is absent.
  EXPECT_EQ(bd.execute("UPDATE notas SET texto = :x WHERE id_nota = :y", "x"), -1);
  EXPECT_EQ(error(), "Falta el argumento \"y\".");
}

TEST_F(Queries, Dates_and_numbers_may_be_given_as_the_program_writes_them) {
  write_entry(bd, "FAC", "1", QDate(2024, 5, 3), {});
  // The day comes first: this is 3 May, not 5 March.
  EXPECT_EQ(one("SELECT numero FROM documentos_contables WHERE fecha = :x", {"03/05/2024"}), "1");
  EXPECT_EQ(one("SELECT nombre FROM periodos_mensuales WHERE correlativo = :x", {"5"}), "Mayo de 2024");
  // The result is ignored because opening fails; only the message counts.
  one("SELECT numero FROM documentos_contables WHERE fecha = :x", {"mayo"});
  EXPECT_EQ(error(), "\"mayo\" no es una fecha.");
}

TEST_F(Queries, A_text_too_long_for_a_column_finds_nothing_and_is_never_cut) {
  const QString longer = QString("CF").leftJustified(300, 'x');
  EXPECT_EQ(one("SELECT nit FROM clientes_y_proveedores WHERE nit = :x", {longer}), "no row");
  // The code is 100 and not -1: searching for an overlong text is an ordinary search without a
  // match.
  EXPECT_EQ(bd.sqlcode(), 100);
  EXPECT_EQ(one("SELECT nit FROM clientes_y_proveedores WHERE nit = :x", {"CF"}), "CF");
  // Here the text is compared with one of five letters. Cut to that length, "administradora" would
  // become "admin" and wrongly match, giving 1.
  EXPECT_EQ(one("SELECT COUNT(*) FROM parametros WHERE :x = 'admin'", {"administradora"}), 0);

  // Writing is stricter than searching: an overlong text is refused and the old name stays.
  EXPECT_EQ(bd.execute("UPDATE usuarios SET nombre = :x", QString(61, 'x')), -1);
  EXPECT_EQ(error(), "Un texto es más largo que el espacio que tiene en la base de datos.");
  EXPECT_EQ(one("SELECT nombre FROM usuarios"), "Administrador del sistema");
}

TEST_F(Queries, Many_rows_are_written_at_once) {
  // The values lie in one flat list, three for each row, in the order id, title, text. Every
  // seventh title, starting with row 0, is null.
  std::vector<Value> notes;
  for (int i = 0; i < 500; ++i)
    notes.insert(notes.end(), {i, i % 7 ? Value("O'Higgins; -- " + Text(i)) : null, QString(i, 'x')});
  // The line number in an error tells which row has failed. This must also work for a statement of two lines
  // that uses `:id` twice.
  Query writing(bd, "INSERT INTO notas (id_nota, titulo, texto)\nVALUES (:id, :title || :id, :text)");
  EXPECT_EQ(writing.execute_all(notes), 500);
  // The title already ends in 499 and the statement appends the id again. A null title stays null,
  // since joining anything to null gives null.
  EXPECT_EQ(one("SELECT titulo FROM notas WHERE id_nota = '499'"), "O'Higgins; -- 499499");
  // The text of row i has i letters, so the lengths must add up to the ids. A text stored in the
  // wrong row or shortened would show here.
  EXPECT_EQ(one("SELECT SUM(CHAR_LENGTH(texto)) FROM notas WHERE titulo IS NOT NULL"),
            one("SELECT SUM(CAST(id_nota AS INTEGER)) FROM notas WHERE titulo IS NOT NULL"));
  // The result is the number of rows changed over all the arguments; "none" matches nothing and
  // adds 0. An empty list is no error either.
  EXPECT_EQ(bd.execute_all("UPDATE notas SET titulo = '' WHERE id_nota = :id", {"3", "none", "499"}), 2);
  EXPECT_EQ(bd.execute_all("DELETE FROM notas WHERE id_nota = :id", {}), 0);

  // Without the rollback the ids would still be taken and row 0 would fail already. The prepared
  // query is used again afterwards.
  bd.rollback();
  // Row 321 gets the id of row 320. The earlier one goes in first, so the failure is reported at
  // 321, counted from 0.
  notes[321 * 3] = notes[320 * 3];
  EXPECT_EQ(writing.execute_all(notes), -1);
  EXPECT_EQ(writing.failed_row(), 321);
  EXPECT_EQ(error(), "Ya existe un registro con ese identificador.");
}

TEST_F(Queries, A_single_row_is_read_into_variables) {
  // The starting values differ from the expected ones, so a read that leaves the variables alone
  // can't pass.
  Text name = "before";
  Number rate = 7;
  EXPECT_TRUE(bd.select("SELECT nombre, tasa_isr FROM empresas WHERE id_empresa = :x", "0000000001")
                  .into(name, rate));
  EXPECT_EQ(name, "Comercial El Roble");
  EXPECT_EQ(rate, 5);

  EXPECT_FALSE(bd.select("SELECT nombre FROM empresas WHERE id_empresa = :x", "2").into(name));
  EXPECT_EQ(bd.sqlcode(), 100);
  EXPECT_FALSE(bd.select("SELECT nombre FROM cuentas_contables").into(name));  // fails: several rows fit
  EXPECT_EQ(bd.sqlcode(), -1);
  EXPECT_FALSE(bd.select("SELECT nonsense FROM empresas").into(name));
  EXPECT_EQ(bd.sqlcode(), -1);
  // None of the three failed reads has touched the variable.
  EXPECT_EQ(name, "Comercial El Roble");

  // A null is a successful read, unlike a row that isn't there: the variable becomes null and the
  // code is 0.
  EXPECT_TRUE(bd.select("SELECT representante_es FROM empresas").into(name));
  EXPECT_TRUE(name.is_null());
  EXPECT_EQ(bd.sqlcode(), 0);
}

TEST_F(Queries, Loops_tell_their_end_from_an_error) {
  Text account;
  int count = 0;
  // fetch returns false at the end and on an error alike, so the code must be checked after the
  // loop: 100 means that all rows were read.
  for (auto c = bd.cursor("SELECT cuenta FROM cuentas_contables WHERE nivel_de_la_cuenta = :x", 1);
       c.fetch(account);)
    ++count;
  EXPECT_EQ(count, 6);
  EXPECT_EQ(bd.sqlcode(), 100);

  count = 0;
  // An account of level 1 gives 1 / -1, but one of level 2 divides by zero. The loop then stops
  // early with -1, which must not pass for the end of the rows.
  for (auto c = bd.cursor("SELECT 1 / (nivel_de_la_cuenta - 2) FROM cuentas_contables ORDER BY cuenta");
       c.fetch();)
    ++count;
  EXPECT_LT(count, 30);
  EXPECT_EQ(bd.sqlcode(), -1);
  EXPECT_FALSE(bd.cursor("SELECT nonsense").fetch());
  EXPECT_EQ(bd.sqlcode(), -1);
}

// Every form of statement that the windows and definitions need from this database.
TEST_F(Queries, The_forms_that_the_program_uses_are_understood) {
  // The field first is the text expected in the first column of the first row.
  const struct {
    const char* sql;
    std::vector<Value> arguments;
    const char* first;
  } cases[] = {
      {"SELECT CAST(:mascara AS VARCHAR(20)) mascara FROM parametros", {"#-##-###"}, "#-##-###"},
      {"SELECT CAST(:x AS INTEGER), CAST(:y AS DATE) FROM parametros", {5, QDate(2024, 1, 1)}, "5"},
      {"SELECT CAST(:x AS NUMERIC(18, 2)) FROM parametros", {Decimal::scaled(-150, 2)}, "-1.5"},
      {"SELECT COUNT(*) FROM usuarios WHERE CAST(:u AS VARCHAR(20)) = 'admin' OR EXISTS (SELECT 1 FROM "
       "notas)",
       {"otro"},
       "0"},
      {"SELECT nit FROM clientes_y_proveedores WHERE nit = CAST(:nit AS VARCHAR(255))", {"CF"}, "CF"},
      {"SELECT p.nombre FROM periodos_mensuales p JOIN periodos_anuales a ON a.id_periodo_anual = "
       "p.idf_periodo_anual "
       "LEFT OUTER JOIN saldos_mensuales s ON s.idf_periodo_mensual = p.id_periodo_mensual AND s.saldo > :x "
       "WHERE p.correlativo = 2",
       {0},
       "Febrero de 2024"},
      {"SELECT idf_cuenta_contable, SUM(cantidad) saldo FROM detalles_de_diario GROUP BY idf_cuenta_contable "
       "HAVING SUM(cantidad) <> 0.00 ORDER BY saldo",
       {},
       "201002"},
      {"SELECT COUNT(*) FROM documentos WHERE forma_que_afecta_iva IN ('6', '7', '8')", {}, "1"},
      {"SELECT COALESCE(solo_cierre_y_apertura, 'N') tipo FROM documentos GROUP BY tipo ORDER BY tipo",
       {},
       "A"},
      {"SELECT 112.50 / (1 + tasa_de_iva / 100.0000) FROM periodos_anuales", {}, "100.44642857"},
      {"SELECT CAST(CASE forma_que_afecta_iva WHEN '1' THEN 'Fac' WHEN '2' THEN 'NC' END AS VARCHAR(3)) "
       "FROM documentos WHERE abreviatura = 'VEN'",
       {},
       "Fac"},
      {"SELECT CAST('' AS VARCHAR(15)) dummyfield FROM parametros", {}, ""},
      {"SELECT MAX(CAST(numero AS BIGINT)) FROM documentos_contables", {}, "9876543210"},
      {"SELECT FIRST 1 UPPER(LEFT(nombre, 3)) || abs(sign(-3)) || iif(1 = 1, 'a', 'b') FROM empresas",
       {},
       "COM1a"},
      {"SELECT COUNT(*) FROM empresas e, periodos_anuales a WHERE a.idf_empresa = e.id_empresa", {}, "1"},
      {"SELECT c.cuenta FROM cuentas_contables c LEFT OUTER JOIN (detalles_de_diario d JOIN "
       "documentos_contables h "
       "ON h.id_documento_contable = d.idf_documento_contable AND h.idf_periodo_mensual = :mes) "
       "ON d.idf_cuenta_contable = c.id_cuenta_contable WHERE d.cantidad > 0",
       {"2024-05"},
       "101003"},
      {"SELECT periodo_abierto FROM periodos_mensuales WHERE id_periodo_mensual = :x WITH LOCK",
       {"2024-05"},
       "S"},
      {"SELECT DISTINCT rdb$index_name FROM rdb$indices WHERE rdb$index_name = 'DOCUMENTOS_POR_NIT'",
       {},
       "DOCUMENTOS_POR_NIT"},
  };
  // The two entries leave 12 on 101003, 0 on 401001 and -12 on 201002. The case with HAVING thus
  // drops 401001 and lists 201002 first. The number 9876543210 doesn't fit in 32 bits, which the
  // case with MAX needs.
  write_entry(bd, "VEN", "9876543210", QDate(2024, 5, 3),
              {{"101003", 112}, {"401001", -100}, {"201002", -12}});
  write_entry(bd, "COM", "1", QDate(2024, 5, 3), {{"401001", 100}, {"101003", -100}});
  for (const auto& c : cases)
    EXPECT_EQ(one(c.sql, c.arguments).text(), c.first) << c.sql << "\n" << qPrintable(bd.sqlerrtext().text());

  EXPECT_EQ(bd.execute("SET STATISTICS INDEX documentos_por_nit"), 0);
  // Deleting from an empty table changes 0 rows and leaves the code at 0, not at 100 as a read
  // without rows does.
  EXPECT_EQ(bd.execute("delete from notas"), 0);
  EXPECT_EQ(bd.sqlcode(), 0);
}
