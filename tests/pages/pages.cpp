// How the bands of a report are divided into pages, and on which paper.
#include "tests/store/sample.h"
#include "tests/support/books.h"
#include "tests/support/database.h"
#include "tests/support/drawn_texts.h"
#include "tests/support/page_text.h"

namespace {

// A report of which four bands fill a page.
const char* const quarters = R"(report
group 1  g
columns
  g  text 1
default  height 52
group 1 header 1000
  compute  -  0 0 500  = upper(g)
detail 1000
  column   g  0 0 500
group 1 trailer 1000
  compute  -  0 0 500  = "/" + g
summary 1000
  text     -  0 0 500  "total"
)";

// A report with one row for each letter.
std::unique_ptr<DataStore> rows(const char* source, const char* letters) {
  auto store = std::make_unique<DataStore>();
  store->set_definition(sample(source));
  // Each letter becomes a row, and an empty string leaves the report without rows.
  for (const char* letter = letters; *letter; ++letter) store->set(store->insert(), "g", QString(*letter));
  return store;
}

// Lists the texts of all pages in the order in which they are drawn, with "|" between two pages.
QStringList texts(const DataStore& report) {
  Pages pages(report);
  QStringList all;
  for (int page = 1; page <= pages.count(); ++page) {
    // Each page has a surface of its own, so that `all()` returns the texts of this page alone.
    DrawnTexts surface({1000, 1000});
    QPainter painter(&surface);
    pages.draw(painter, Scale(), page);
    if (page > 1) all += "|";
    for (const DrawnText& text : surface.all()) all += text.text;
  }
  return all;
}

TEST(Pages, bands_follow_each_other_and_neither_a_title_nor_a_sum_stands_alone) {
  // A capital is a group's header, a small letter a row, and "/a" a trailer. With "aa", the four
  // bands A a a /a would fill page 1 and leave the total alone on page 2, so the last row and its
  // trailer move along with it. With "aaab", B and b would still fit on page 2, but then "/b
  // total" would have no row; b moves to page 3, and its header follows.
  const struct {
    const char *letters, *pages;
  } cases[] = {
      {"", "total"},
      {"a", "A a /a total"},
      {"aa", "A a | a /a total"},
      {"aaa", "A a a | a /a total"},
      {"aaaaa", "A a a a | a a /a total"},  // page 2 doesn't repeat the group's header
      {"ab", "A a /a | B b /b total"},      // the header of "b" isn't left alone at the end of page 1
      {"aba", "A a /a | B b /b | A a /a total"},
      {"aaab", "A a a | a /a | B b /b total"},
  };
  for (const auto& [letters, pages] : cases)
    EXPECT_EQ(texts(*rows(quarters, letters)).join(u' '), QString(pages)) << letters;
}

// A text that wraps pushes down the objects below it. Even then the signatures share their page with a row.
TEST(Pages, signatures_never_stand_alone) {
  // The certificate's text has a width of only 100, so it wraps into many lines and makes the
  // summary higher than the 600 it declares. The division into pages has to count with the real
  // height.
  const char* const statement = R"(report
whole
group 1  g
columns
  g  text 1
default  height 52
detail 300
  column   g  0 0 500
group 1 trailer 100
summary 600
  compute  -  0 0 100  wrap = "a certificate that takes some lines more than it has"
)";
  // Each further row of 300 moves the summary down, so that it meets the end of the page at many
  // different heights.
  for (int lines = 1; lines <= 30; ++lines) {
    const auto report = rows(statement, QByteArray(lines, 'a'));
    const Pages pages(*report);
    // `first_row` is 0 for a page without rows, as the test of rows and places shows for an empty
    // report. A value above 0 therefore means that the last page has a row beside the signatures.
    EXPECT_GT(pages.first_row(pages.count()), 0) << lines;
  }
}

TEST(Pages, a_whole_report_cuts_nothing) {
  const char* const source = R"(report
whole
columns
  g  text
detail 1000
  column   g       0   0 500 52 wrap
  text     below   0  52 500 52  "below"
  text     beside  600 0 500 52  "beside"
summary 1000
  text     -  0 0 500  "signed"
)";
  const auto report = std::make_unique<DataStore>();
  report->set_definition(sample(source));
  const auto add = [&](const char* text) { report->set(report->insert(), "g", text); };
  // Only the middle text needs two lines. The short ones around it show that its neighbours keep
  // their usual places.
  for (const char* text : {"a", "first line of the text and second line", "a"}) add(text);
  EXPECT_EQ(texts(*report).join(u' '),
            "a below beside first line of the text and second line below beside | a below beside signed");
  // The first number is the place down the page, the second the place across. In row 1 "below" is
  // 52 under the row's text (96 and 148). In row 2 the text takes two lines, so it is 104 under it
  // (1096 and 1200). "beside" stays level with the first line, since it isn't underneath the text
  // that grew.
  EXPECT_EQ(page_as_text(*report),
            "  96  110  a\n"
            "  96  709  beside\n"
            " 148  110  below\n"
            "1096  110  first line of the text\n"
            "1096  709  beside\n"
            "1148  110  and second line\n"
            "1200  110  below\n");
  // Finding an object by its place has to use the place to which it was pushed, not the one in the
  // definition.
  EXPECT_EQ(Pages(*report).at(1, {200, 1210}).object->name, "below");
}

TEST(Pages, rows_are_found_by_page_and_by_place) {
  const auto report = rows(quarters, "aaaaab");
  const Pages pages(*report);  // three pages: A a a a | a a /a | B b /b total
  ASSERT_EQ(pages.count(), 3);
  // Rows count from 1 and this array from 0, hence `row - 1` below.
  const int page_of_row[] = {1, 1, 1, 2, 2, 3};
  for (int row = 1; row <= 6; ++row) EXPECT_EQ(pages.page_of(row), page_of_row[row - 1]) << row;
  EXPECT_EQ(pages.first_row(2), 4);
  EXPECT_EQ(pages.last_row(2), 5);
  // A report without rows still has a page 1, whose first row is 0.
  EXPECT_EQ(Pages(*rows(quarters, "")).first_row(1), 0);

  // Page 2 holds the bands a, a and /a, each 1000 high. A height of 1120 falls in the second,
  // which is row 5, and 2120 in the trailer, which belongs to no row and so gives row 0. At 3500
  // there is no band left.
  const Pages::Spot line = pages.at(2, {200, 1120}), trailer = pages.at(2, {200, 2120});
  EXPECT_EQ(line.row, 5);
  ASSERT_TRUE(line.object);
  EXPECT_EQ(line.object->name, "g");
  EXPECT_EQ(trailer.row, 0);
  EXPECT_TRUE(trailer.object);
  EXPECT_FALSE(pages.at(2, {200, 3500}).object);
}

TEST(Pages, the_smallest_paper_that_takes_the_width_is_chosen) {
  using enum PrintProperties::Orientation;
  // Each paper takes 219 less than its width: 3730 takes 3511, 4827 takes 4608 and 6144 takes
  // 5925. One unit more needs the next paper. Past the widest, the report goes on two sheets of
  // 4827, which together take 2 × 4608 = 9216. A fixed orientation wins over the fit, so Upright
  // puts 4608 on two narrow sheets. A scale of 75 makes 4608 into 3456, which the smallest paper
  // takes.
  const struct {
    int width;
    PrintProperties::Orientation orientation;
    int scale, paper_width, sheets;
  } cases[] = {
      {3511, Printer, 100, 3730, 1}, {3512, Printer, 100, 4827, 1},   {4608, Printer, 100, 4827, 1},
      {4609, Printer, 100, 6144, 1}, {5925, Printer, 100, 6144, 1},   {5926, Printer, 100, 4827, 2},
      {9216, Printer, 100, 4827, 2}, {3511, Landscape, 100, 4827, 1}, {4608, Upright, 100, 3730, 2},
      {4608, Printer, 75, 3730, 1},
  };
  for (const auto& [width, orientation, scale, paper_width, sheets] : cases) {
    const QString source =
        QString("report\ncolumns\n  g  text 1\ndetail 60\n  text  -  0 0 %1  \"x\"\n").arg(width);
    PrintProperties properties;
    properties.orientation = orientation;
    properties.scale = scale;
    const Pages pages(*rows(source.toUtf8(), "a"), properties);
    EXPECT_EQ(pages.sheet().width(), paper_width) << width;
    EXPECT_EQ(pages.sheets(), sheets) << width;
  }
}

TEST(Pages, a_wide_report_is_cut_between_its_columns) {
  // The report is 6800 wide, more than any single paper takes. A sheet takes 4608, so the cut
  // falls after "entre", which ends at 4600, and before "final", which starts at 4800.
  const auto report = rows(R"(report
group 1  g
columns
  g  text 1
detail 60
  column   g    0 0 4000
  compute  c 4800 0 2000  = "final"
group 1 trailer 60
  compute  b 4300 0  300  right = "entre"
)",
                           "a");
  Pages pages(*report);
  ASSERT_EQ(pages.sheets(), 2);
  const char* const on_sheet[] = {"a entre", "final"};
  for (int sheet = 0; sheet < 2; ++sheet) {
    DrawnTexts surface({2000, 1000});
    QPainter painter(&surface);
    pages.draw_sheet(painter, Scale(), sheet + 1);
    QStringList texts;
    for (const DrawnText& text : surface.all()) texts += text.text;
    EXPECT_EQ(texts.join(u' '), QString(on_sheet[sheet]));
    // The first text of a sheet may not start further left than 24.
    EXPECT_GE(surface.all().front().base.x(), 24);
  }
}

TEST(Pages, every_sheet_of_paper_has_its_own_number) {
  // The second text ends at 6000, beyond the 5925 that the widest paper takes, so each page needs
  // two sheets. Two pages then make four sheets, and both page() and pagecount() count sheets:
  // page 2 starts with 3/4.
  const auto report = rows(R"(report
columns
  g  text 1
default  height 52
detail 2000
  compute  -     0 0 500  = page() + "/" + pagecount()
  compute  -  5500 0 500  = page() + "/" + pagecount()
)",
                           "ab");
  EXPECT_EQ(texts(*report).join(u' '), "1/4 2/4 | 3/4 4/4");
}

TEST(Pages, the_journal_book_prints_its_entries) {
  const TestDatabase books;
  // The order of declaration matters: locals are destroyed in reverse, so the report goes before
  // the connection it uses, and the connection before its database.
  Connection bd;
  ASSERT_TRUE(bd.open(books.path(), "sysdba", ""));
  write_entry(
      bd, "FAC", "7", {2024, 5, 3}, {{"101001", 1120}, {"401001", -1000}, {"201002", -120}},
      {{"secuencia_mes_fiscal", 1}, {"descripcion", "Venta de mayo"}, {"referencia", "R-9"}, {"serie", "A"}});
  write_entry(bd, "PDA", "1", {2024, 5, 31}, {{"601001", "0.5"}, {"101001", "-0.5"}},
              {{"secuencia_mes_fiscal", 2}});

  DataStore report("dwr_libro_diario");
  report.set_transaction(bd);
  report.column("cuenta").set_mask("#-##-###");
  // `retrieve` returns the number of rows, one for each line of an entry: three of the sale and
  // two of the other.
  EXPECT_EQ(report.retrieve("2024-05", 101), 5);
  EXPECT_PAGE(page_as_text(report), "libro_diario.txt");
  // A month without entries gives no rows, but its page is still drawn and compared.
  EXPECT_EQ(report.retrieve("2024-06", 101), 0);
  EXPECT_PAGE(page_as_text(report), "libro_diario_vacio.txt");
}

}  // namespace
