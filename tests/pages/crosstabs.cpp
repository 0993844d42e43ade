// How a crosstab turns the rows of a query into a matrix, which can then be filtered and sorted.
#include "tests/store/sample.h"
#include "tests/support/books.h"
#include "tests/support/database.h"
#include "tests/support/drawn_texts.h"
#include "tests/support/page_text.h"

namespace {

// What is marked "repeated" is made once for each month, and what is "behind" follows the last
// one. A month's column takes its name from the value, so 2024/03 becomes neto_2024_03. DESDE is
// compared as text: "1" lets all accounts through, "601002" only the last, "602" and "9" none. The
// four parts of neto's format are for positive, negative, zero and missing values.
const char* const net_by_month = R"(crosstab   rows cuenta, nombre
           columns = string(mes,"yyyy/mm")
arguments  DESDE text
select
    SELECT cuentas_contables.cuenta, cuentas_contables.nombre, detalles_de_diario.cantidad, periodos_mensuales.mes
      FROM detalles_de_diario
      JOIN cuentas_contables ON cuentas_contables.id_cuenta_contable = detalles_de_diario.idf_cuenta_contable
      JOIN documentos_contables ON documentos_contables.id_documento_contable = detalles_de_diario.idf_documento_contable
      JOIN periodos_mensuales ON periodos_mensuales.id_periodo_mensual = documentos_contables.idf_periodo_mensual
     WHERE cuentas_contables.cuenta >= :DESDE
default  height 52
header 60
  text     -         0 0 300  "Cuenta"
  text     neto_t  900 0 300  "@col " right repeated
  text     -      1200 0 300  "Total" right behind
  line     -         0 56 1500 0
detail 60
  column   cuenta    0 0 300  mask "#-##-###"
  column   nombre  300 0 600
  compute  neto    900 0 300  right format "0.00;(0.00);0.00;-" repeated = sum(cantidad for crosstab)
  compute  total  1200 0 300  right format "0.00" behind = crosstabsum(1)
summary 60
  text     -         0 0 300  "Gran Total"
  compute  -       900 0 300  right format "0.00" repeated = abs( sum(neto for all) )
  compute  -      1200 0 300  right format "0.00" behind = sum(total for all)
)";

struct Crosstabs : testing::Test {
  // In March, 601001 gets 100 and -100, 601002 gets 50, and 101001 gets -150 and 100, which leaves
  // -50. January has only 0.25 and -0.25.
  Crosstabs() {
    EXPECT_TRUE(bd.open(books.path(), "sysdba", ""));
    write_entry(bd, "PDA", "1", {2024, 3, 5}, {{"601001", 100}, {"601002", 50}, {"101001", -150}});
    write_entry(bd, "PDA", "2", {2024, 3, 9}, {{"601001", -100}, {"101001", 100}});
    write_entry(bd, "PDA", "3", {2024, 1, 9}, {{"601001", "0.25"}, {"101001", "-0.25"}});
    report.set_definition(sample(net_by_month));
    report.set_transaction(bd);
  }
  // The order matters: members are destroyed from the last to the first, so the report goes before
  // its connection, and the connection before the database.
  TestDatabase books;
  Connection bd;
  DataStore report;
};

TEST_F(Crosstabs, one_row_for_each_account_and_one_column_for_each_month_with_lines) {
  // The query returns seven lines; the result counts the three rows of the matrix.
  EXPECT_EQ(report.retrieve("1"), 3);
  EXPECT_PAGE(page_as_text(report), "neto_por_mes.txt");
  // Lines that add up to zero show 0.00. A month without lines shows nothing.
  EXPECT_EQ(column(report, "neto_2024_03"), QString("-50, 0, 50"));
  EXPECT_EQ(column(report, "neto_2024_01"), QString("-0.25, 0.25, -"));
  EXPECT_EQ(column(report, "total"), QString("-50.25, 0.25, 50"));
}

TEST_F(Crosstabs, without_rows_titles_and_totals_remain) {
  EXPECT_EQ(report.retrieve("9"), 0);
  EXPECT_PAGE(page_as_text(report), "neto_por_mes_vacio.txt");
}

TEST_F(Crosstabs, each_sheet_names_its_rows) {
  QByteArray wide = net_by_month;
  // Each month is now 1700 wide, so the three months in which 601002 has lines don't fit on one
  // sheet. The total moves along to 2600, right behind the first month.
  wide.replace("900 0 300", "900 0 1700").replace("1200 0 300", "2600 0 300");
  report.set_definition(sample(wide));
  report.set_transaction(bd);
  write_entry(bd, "PDA", "4", {2024, 4, 9}, {{"601002", 7}, {"101001", -7}});
  write_entry(bd, "PDA", "5", {2024, 5, 9}, {{"601002", 8}, {"101001", -8}});
  EXPECT_EQ(report.retrieve("601002"), 1);
  Pages pages(report);
  ASSERT_EQ(pages.sheets(), 2);
  for (const int sheet : {0, 1}) {
    DrawnTexts surface({2000, 1000});
    QPainter painter(&surface);
    pages.draw_sheet(painter, Scale(), sheet + 1);
    QStringList texts;
    for (const DrawnText& text : surface.all()) texts += text.text;
    // The account and its title must be repeated on the second sheet. The list is searched for
    // whole texts, so the row's total of 65.00 can't pass for a month's amount. April is still on
    // the first sheet, and May is on the second.
    EXPECT_TRUE(texts.contains("6-01-002") && texts.contains("Cuenta")) << qPrintable(texts.join(u'|'));
    EXPECT_EQ(texts.contains("7.00"), sheet == 0) << qPrintable(texts.join(u'|'));
    EXPECT_EQ(texts.contains("8.00"), sheet == 1) << qPrintable(texts.join(u'|'));
  }
}

TEST_F(Crosstabs, filter_sort_find_and_changed_properties_work_on_the_matrix) {
  EXPECT_GE(report.retrieve("1"), 0);
  // Rows count from 1 and begin in the order of the accounts, so 601002 is the third.
  EXPECT_EQ(report.find("cuenta", "601002"), 3);
  EXPECT_TRUE(report.set_sort("total D"));
  report.sort();
  EXPECT_EQ(column(report, "cuenta"), QString("601002, 601001, 101001"));
  // 601002 has no lines in January, and a missing value doesn't pass the comparison. The other two
  // keep the order of the sort.
  EXPECT_TRUE(report.set_filter("neto_2024_01 <> 0"));
  report.filter();
  EXPECT_EQ(column(report, "cuenta"), QString("601001, 101001"));

  // The mask changes only the text shown; the values that column() lists stay the same.
  report.column("cuenta").set_mask("######");
  EXPECT_EQ(report.shown_text(1, *report.column("cuenta").operator->()), "601001");
  EXPECT_EQ(column(report, "cuenta"), QString("601001, 101001"));
}

TEST_F(Crosstabs, the_users_filter_and_sort_survive_a_retrieval_of_other_months) {
  const auto again = [&](const char* from) {
    // Lives until the end of the lambda, so it spans the retrieval that replaces the months'
    // columns.
    const DataStore::SuspendedUserOrder suspended(report);
    EXPECT_GE(report.retrieve(from), 0);
  };
  again("602");  // no account from 602 on has lines, so there are no columns for months
  ASSERT_TRUE(report.set_filter("total > 0"));
  ASSERT_TRUE(report.set_sort("total D"));
  // The filter and sort were set while there were no months. They can name `total` because that
  // column exists without any. Of the totals -50.25, 0.25 and 50, two pass.
  again("1");
  EXPECT_EQ(column(report, "cuenta"), QString("601002, 601001"));
  ASSERT_TRUE(report.set_filter("neto_2024_01 > 0"));
  again("601002");  // only March is left, so the filter on January's column is dropped
  EXPECT_EQ(column(report, "cuenta"), QString("601002"));
  EXPECT_EQ(report.filter_text(), "");
  // The sort stays, because its column is still there.
  EXPECT_EQ(report.sort_text(), "total D");
}

}  // namespace
