// How definition files are read, and how their mistakes are reported.
#include <gtest/gtest.h>

#include <QRect>

#include "runtime/datawindow/definition.h"
#include "tests/support/database.h"

namespace {

// Cases that need no database pass no connection, and complete() then gets null. If parse() fails,
// there is nothing to complete and its message is returned. An empty result means that neither
// step reported a fault.
QString fault_of(const char* source, Connection* bd = nullptr) {
  QString fault;
  const auto definition = Definition::parse("d", source, &fault);
  if (definition) definition->complete(bd, &fault);
  return fault;
}

const DrawingObject& object(const Definition& definition, const char* name) {
  const int index = definition.object_index(name);
  // ADD_FAILURE marks the test as failed but goes on, and a reference must still be returned, so
  // the first object takes the place of a missing one. The definition therefore needs at least one
  // object.
  if (index < 0) ADD_FAILURE() << "there is no object " << name;
  return definition.objects[std::max(0, index)];
}

}  // namespace

// Lines and columns count from 1. What is missing is placed just behind the text: `detail` has six
// characters, so its height is missing at 1:7. Inside `each`, the message shows the replaced name
// but the place is that of the file: `x_$c` is reported in column 24, although with `a` for `$c`
// it would begin in column 23.
TEST(DefinitionFiles, mistakes_are_told_with_their_place) {
  struct {
    // An empty fault means that the source must be accepted. What a piece lacks is reported at its
    // `take` line, as with arg_folio.
    const char *source, *fault;
  } const cases[] = {
      {"form\nlist form", "d:2:6: \"form\" has no meaning here"},
      {"formm", "d:1:1: there is no statement \"formm\""},
      {"detail", "d:1:7: the band's height is missing"},
      {"detail 60\n\n  txt t 1 2 3", "d:3:3: an object is expected here"},
      {"detail 60\n  text t_1 1 2", "d:2:15: the width is missing"},
      {"detail 60\n  text t_1 1 two 3", "d:2:14: y is a whole number"},
      {"detail 60\n  text t_1 1 2 3 blod", "d:2:18: there is no property \"blod\""},
      {"detail 60\n  text t_1 1 2 3 \"Total", "d:2:18: this text has no end"},
      {"detail 60\n  text t 1 2 3\n  text T 1 2 3", "d:3:8: there already is a \"t\""},
      {"detail 60\n  compute c 1 2 3", "d:2:18: an expression is missing: \" = \" and its text"},
      {"detail 60\n  compute c 1 2 3 = 1 +\n    | nombre", "d:3:7: nothing here is called \"nombre\""},
      {"detail 60\n  text t 1 2 3\n    colour = rgb(0,0", "d:3:21: \")\" is missing"},
      {"detail 60\n  column c 1 2 3", "d:2:10: there is no such column"},
      {"columns\n  c txt", "d:2:5: there is no type \"txt\""},
      {"columns\n  c text\ndetail 60\n  column c 1 2 3 list si", "d:4:23: there are no codes \"si\" above"},
      {"detail 60\n  value a = b\n  value b = a + 1", "d:2:9: this field is computed from itself"},
      {"detail 60\n  value a = sum( a for all)", "d:2:9: this field is computed from itself"},
      {"detail 60\n  each $c $x\n         t 1 2\n    text $c $x", "d:4:15: the width is missing"},
      {"detail 60\n  each meses\n    text t 1 2 3", "d:2:3: there is no table \"meses\" above"},
      {"detail 60\n  each $c a, b\n    compute $c 0 0 9 = x_$c", "d:3:24: nothing here is called \"x_a\""},
      {"like dwr_libro_diario\ndetail\n  change nada 1 2 3", "d:3:10: there is no \"nada\" to change"},
      {"like dwr_libro_diario\ndetail\n  column cuenta 1 2 3", "d:3:10: there already is a \"cuenta\""},
      {"like nada", "d:1:6: there is no definition \"nada\""},
      {"detail 60\n  compute c 1 2 3 \"Total\" = 1",
       "d:2:19: no line \"titles\" above tells where it stands"},
      {"header 60\n  titles 0\n  text t_c 1 2 3\ndetail 60\n  compute c 1 2 3 \"Total\" = 1",
       "d:5:11: there already is a \"t_c\""},
      {"detail 60\n  take nada 1 2", "d:2:3: there is no piece \"nada\""},
      {"arguments ARG_FOLIO number\ncolumns\n  nombre_moneda text\nfooter 60\n  take pie 9\n  take folio a 1 "
       "2 3"
       "\n  take pagina b 1 2 3\n  take fecha c 1 2 3\n  take expresado_en d 1 2 3",
       ""},
      {"footer 60\n  take folio pagina 1 2 3", "d:2:3: nothing here is called \"arg_folio\""},
      {"group 3 cuenta", "d:1:7: a group is 1 or 2"},
      {"group 1 cuenta", "d:1:9: there is no such column"},
      {"sort fecha,", "d:1:12: something is missing at the end"},
  };
  for (const auto& [source, fault] : cases) EXPECT_EQ(fault_of(source).toStdString(), fault) << source;
}

TEST(DefinitionFiles, queries_must_fit) {
  // Declared before the connection, so that it is destroyed after it.
  const TestDatabase database;
  Connection bd;
  ASSERT_TRUE(bd.open(database.path(), "SYSDBA", ""));
  struct {
    const char *source, *fault;
  } const cases[] = {
      {"select\n  SELECT nombre FROM empresas WHERE id_empresa = :ARG",
       "d:2:51: this argument is not declared"},
      {"select\n  SELECT nombre FROM empresas\ncolumns\n  nit initial 1",
       "d:4:3: the query has no such column"},
      {"select\n  SELECT nit FROM empresas\ncolumns\n  nit text",
       "d:4:3: the query gives the column its type"},
      {"update empresas key id_empresa\nselect\n  SELECT nombre FROM empresas",
       "d:1:21: the query doesn't take this column"},
  };
  for (const auto& [source, fault] : cases) EXPECT_EQ(fault_of(source, &bd).toStdString(), fault) << source;

  // The database's errors are reported with their place in the file, although `:A` and `each` were replaced.
  struct {
    // The wording after the place is the database's own, so only the start of the message is
    // compared. `nada_$c` must be reported in column 13, where it is written; with `nombre` in
    // place of `$c` it would begin in column 17.
    const char *source, *place;
  } const places[] = {
      {"\nselect\n  SELECT nada FROM empresas", "d:3:10: "},
      {"select\n  SELECT nit,\n         nombre FRO empresas", "d:3:21: "},
      {"arguments A text\nselect\n  SELECT nit FROM empresas\n   WHERE nit = :A AND nada = 1", "d:4:23: "},
      {"select\n  SELECT nit\n    each $c nombre, ciudad\n      , $c, nada_$c\n  FROM empresas", "d:4:13: "},
  };
  for (const auto& [source, place] : places) {
    const QString fault = fault_of(source, &bd);
    EXPECT_TRUE(fault.startsWith(place)) << source << "\n" << fault.toStdString();
  }
}

TEST(DefinitionFiles, columns_come_from_the_query) {
  const TestDatabase database;
  Connection bd;
  ASSERT_TRUE(bd.open(database.path(), "SYSDBA", ""));
  QString fault;
  // The query gives two columns the name nombre, so the second becomes nombre_2. Under `columns`,
  // tasa is found by its alias and the fifth column by its number, which lets the file give it
  // another name than the query's clave.
  const auto definition = Definition::parse("d", R"(form
update  periodos_anuales  key id_periodo_anual
select
    SELECT periodos_anuales.id_periodo_anual, periodos_anuales.nombre, periodos_anuales.tasa_de_iva tasa,
           empresas.nombre, periodos_anuales.ano_fiscal_legal * 100 clave
      FROM periodos_anuales JOIN empresas ON empresas.id_empresa = periodos_anuales.idf_empresa
columns
  tasa  initial 12
  5     la_clave_numerica_de_este_periodo_anual
detail 60
  column  tasa  9 0 300  mask "##0.00"
)",
                                            &fault);
  ASSERT_TRUE(definition && definition->complete(&bd, &fault)) << fault.toStdString();

  struct {
    // The name is what the definition calls a column, and the field is the column of the updated
    // table behind it: the alias tasa still leads to tasa_de_iva. The nombre of empresas and the
    // product with 100 have an empty field, because they aren't columns of periodos_anuales.
    const char *name, *field;
    ColumnType type;
    bool key;
  } const expected[] = {
      {"id_periodo_anual", "id_periodo_anual", {Value::Kind::Text, 32, -1}, true},
      {"nombre", "nombre", {Value::Kind::Text, 120, -1}, false},
      {"tasa", "tasa_de_iva", {Value::Kind::Number, 0, 2}, false},
      {"nombre_2", "", {Value::Kind::Text, 120, -1}, false},
      {"la_clave_numerica_de_este_periodo_anual", "", {Value::Kind::Number, 0, 0}, false},
  };
  // Must stop the test on a mismatch, because the loop uses the same index for both lists.
  ASSERT_EQ(definition->columns.size(), std::size(expected));
  for (std::size_t i = 0; i < std::size(expected); ++i) {
    const Definition::Column& column = definition->columns[i];
    EXPECT_EQ(column.name, expected[i].name);
    EXPECT_EQ(column.field, expected[i].field) << expected[i].name;
    EXPECT_EQ(column.type, expected[i].type) << expected[i].name;
    EXPECT_EQ(column.key, expected[i].key) << expected[i].name;
  }
  EXPECT_EQ(definition->columns[2].initial, "12");
  EXPECT_EQ(object(*definition, "tasa").format.source(), "##0.00")
      << "a masked number prints through its mask";
}

TEST(DefinitionFiles, one_like_another_states_what_differs) {
  QString fault;
  const auto definition = Definition::parse("d", R"(like d_titulo_mb
detail 60
  column  titulo  5 0  900)",
                                            &fault);
  ASSERT_TRUE(definition) << fault.toStdString();
  // The file above declares no columns, so the column and its initial text come from d_titulo_mb,
  // while the object and its width are stated in the file itself.
  ASSERT_EQ(definition->objects.size(), 1u);
  EXPECT_EQ(definition->objects.front().width, 900);
  EXPECT_EQ(definition->columns.front().initial, "Título va aqui");
}

TEST(DefinitionFiles, what_repeats_is_written_once) {
  QString fault;
  // The table campos has two rows, and for each of them the inner `each` makes two texts before
  // the column follows: 2 * (2 + 1) = 6 objects. The range 09..11 adds three values and keeps the
  // leading zero. The row serie is one cell short, which leaves `$como` empty.
  const auto definition = Definition::parse("d", R"(form
columns
  each $c  nit, serie
    $c  text
table campos  $c     $x   $como
              nit    100  "N""I-T:" bold
              serie  200  "Serie:"
detail 60
  each campos
    each  $n   $y
          uno  0
          dos  60
      text  $c_$n  $x $y 380  $como
    column  $c  $x 120 380  tab   # a remark
      visible = if( $c = "",0,1)
  each $m 09..11
    value  mes_$m = $m
)",
                                            &fault);
  ASSERT_TRUE(definition) << fault.toStdString();
  QStringList names;
  for (const DrawingObject& object : definition->objects) names << object.name;
  EXPECT_EQ(names.join(" ").toStdString(),
            "nit_uno nit_dos nit serie_uno serie_dos serie mes_09 mes_10 mes_11");

  const DrawingObject& text = object(*definition, "nit_dos");
  // A doubled quote inside a quoted text stands for one quote, in a table's cell too.
  EXPECT_EQ(text.text, "N\"I-T:");
  // x comes from the row nit of campos, y from the row dos of the inner table.
  EXPECT_EQ(QPoint(text.x, text.y), QPoint(100, 60));
  EXPECT_EQ(text.weight.fixed, 700);
  const DrawingObject& column = object(*definition, "serie");
  // `$c` is replaced inside expressions as well, and the more deeply indented line belongs to the
  // object above it.
  EXPECT_EQ(column.visible.rule.source(), "if( serie = \"\",0,1)");
  // The file writes `tab` without a number; serie is the second column that has it and gets 20.
  EXPECT_EQ(column.tab, 20);
}

TEST(DefinitionFiles, a_field_has_a_height_whatever_the_default_says) {
  QString fault;
  // The text states just x, y and width, so its height must be the default of 52. The `default
  // font 8` that follows mustn't change this.
  const auto definition =
      Definition::parse("d", "default height 52\ndefault font 8\ndetail 60\n  text t 1 2 3", &fault);
  ASSERT_TRUE(definition) << qPrintable(fault);
  EXPECT_EQ(object(*definition, "t").height, 52);
}

TEST(DefinitionFiles, titles_stand_above_their_columns) {
  QString fault;
  // In a raw string, `\n` reaches the parser as a backslash and an n, and the parser makes the
  // line break from it. A `titles` line holds for what follows until another one replaces it, so
  // the title of total stands in the summary. With `as t_7` a title gets this name instead of t_
  // and the column's name.
  const auto definition = Definition::parse("d", R"(report
columns
  cuenta  text
  saldo   decimal 2
  neto    decimal 2
header 120
  titles  60 bold
detail 60
  column   cuenta   9 0  400  "Cuenta"
  column   saldo  500 0  300  "Saldo\nanterior" right
  column   neto   900 0  300  "Neto" as t_7 monto
summary 120
  titles  0
  compute  total  900 60 300  "Total" = sum(neto for all)
)",
                                            &fault);
  ASSERT_TRUE(definition) << fault.toStdString();
  struct {
    const char* name;
    Band::Kind band;
    // A title takes x and width from its column. Two lines are 2 * 52 = 104 high and grow upwards:
    // the title of saldo begins at 60 + 52 - 104 = 8 and so ends at 112, like its neighbours.
    QRect place;
    Qt::Alignment alignment;
    // 700 is bold, which the `titles` line of the header asks for and that of the summary doesn't.
    int weight;
  } const expected[] = {
      {"t_cuenta", Band::Header, {9, 60, 400, 52}, Qt::AlignLeft, 700},
      {"t_saldo", Band::Header, {500, 8, 300, 104}, Qt::AlignRight, 700},
      {"t_7", Band::Header, {900, 60, 300, 52}, Qt::AlignRight, 700},
      {"t_total", Band::Summary, {900, 0, 300, 52}, Qt::AlignLeft, 400},
  };
  for (const auto& [name, band, place, alignment, weight] : expected) {
    const DrawingObject& title = object(*definition, name);
    EXPECT_EQ(title.kind, DrawingObject::Kind::Text) << name;
    EXPECT_EQ(title.band, band) << name;
    EXPECT_EQ(QRect(title.x, title.y, title.width, title.height), place) << name;
    EXPECT_EQ(title.alignment, alignment) << name;
    EXPECT_EQ(title.weight.fixed, weight) << name;
  }
}

TEST(DefinitionFiles, a_query_becomes_a_plain_table) {
  const TestDatabase database;
  Connection bd;
  ASSERT_TRUE(bd.open(database.path(), "SYSDBA", ""));
  QString fault;

  const auto whole = Definition::from_query(bd, "SELECT * FROM saldos_mensuales", &fault);
  ASSERT_TRUE(whole) << fault.toStdString();
  EXPECT_EQ(whole->update_table, "saldos_mensuales");
  // The query doesn't say which columns are the key, so from_query() has to find out through the
  // connection.
  EXPECT_TRUE(whole->columns[0].key && whole->columns[1].key && !whole->columns[2].key);
  EXPECT_EQ(whole->columns[2].field, "saldo");

  const auto part = Definition::from_query(bd, "SELECT '1' fijo, saldo FROM saldos_mensuales", &fault);
  ASSERT_TRUE(part) << fault.toStdString();
  EXPECT_EQ(part->columns[1].field, "") << "without its key the table can't be written back";

  EXPECT_FALSE(Definition::from_query(bd, "SELECT * FROM nada", &fault));
  EXPECT_FALSE(fault.isEmpty());
}
