// How reports are printed and saved as PDF files.
#include "runtime/datawindow/printing.h"

#include <sys/resource.h>

#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <csignal>

#include "tests/store/sample.h"
#include "tests/support/printer.h"

namespace {

TEST(PageRanges, name_pages) {
  // A range that can be read but names no existing page, such as "9", gives an empty list and
  // isn't refused. The end of a range is cut to the last page, and a page that is named twice is
  // printed once.
  const struct {
    // What the user types, and which pages of a report with six pages are printed.
    const char *range, *pages;
  } cases[] = {
      {"", "1 2 3 4 5 6"}, {"1-3,5", "1 2 3 5"},   {" 5 , 2 - 3 ", "2 3 5"},
      {"4-4,4", "4"},      {"5-999999999", "5 6"}, {"9", ""},
      {"3-1", "refused"},  {"0", "refused"},       {"1-", "refused"},
      {"a", "refused"},    {"1,,2", "refused"},    {"1-2-3", "refused"},
  };
  for (const auto& [range, expected] : cases) {
    QStringList pages;
    if (const auto found = pages_in_range(range, 6))
      for (const int page : *found) pages += QString::number(page);
    else
      pages += "refused";
    EXPECT_EQ(pages.join(u' '), QString(expected)) << range;
  }
}

// Gives each test a report of its own, which is saved to a file in a temporary folder unless the
// test chooses a printer.
struct Printing : testing::Test {
  Printing() {
    report.set_definition(sample("report\ncolumns\n  n  number\ndetail 2000\n  column  n  0 0 500\n"));
    for (int i = 1; i <= 12; ++i) report.set(report.insert(), "n", i);  // six pages with two rows each
    properties.file = folder.filePath("libro.prn");
  }
  // Returns nothing if the file can't be opened, so a test that expects contents fails at its own
  // comparison.
  QByteArray written() const {
    QFile file(properties.file.text());
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
  }

  QTemporaryDir folder;
  DataStore report;
  PrintProperties properties;
  QString printed() { return print(report, properties).text().text(); }  // returns the error
};

TEST_F(Printing, a_file_is_a_pdf_with_the_chosen_pages_whatever_its_name) {
  using enum PrintProperties::Include;
  const struct {
    int x;  // the number's left edge; at 6000, each page needs two sheets of paper
    const char* range;
    PrintProperties::Include include;
    // At 6000 the twelve rows need 24 sheets, and the range and the choice of odd or even count
    // sheets: of 22 to 24, the even ones are 22 and 24. Of the pages 1, 2, 3 and 5, three are odd
    // and one is even.
    int pages;
  } cases[] = {{0, "", All, 6},       {0, "1-3,5", All, 4}, {0, "1-3,5", Odd, 3},
               {0, "1-3,5", Even, 1}, {6000, "", All, 24},  {6000, "22-24", Even, 2}};
  for (const auto& [x, range, include, pages] : cases) {
    report.object("n").set_x(x);
    properties.range = range;
    properties.include = include;
    ASSERT_EQ(printed(), "");
    const QString pdf = QString::fromLatin1(written());
    EXPECT_TRUE(pdf.startsWith("%PDF"));
    // The \b keeps "/Type /Pages", the node that lists the pages, from being counted as a page.
    EXPECT_EQ(pdf.count(QRegularExpression("/Type\\s*/Page\\b")), pages) << range;
  }
}

// Returns the drawing commands of the first page of a PDF.
QByteArray drawn_on(const QByteArray& pdf) {
  // The 7 skips the word "stream" and its line break, after which the compressed data begin.
  const qsizetype start = pdf.indexOf("stream\n") + 7;
  // qUncompress expects the length of the result in four bytes before the data, which a PDF
  // doesn't have. Four bytes of 1 announce some 16.8 million bytes, ample for a page.
  return qUncompress(QByteArray(4, 1) + pdf.mid(start, pdf.indexOf("endstream") - start));
}

TEST_F(Printing, a_printer_gets_the_paper_of_the_report_and_what_it_can_reach_of_it) {
  // A sheet is given in points, 72 to the inch: Letter is 612 by 792. A report of 4500 turns the
  // same paper on its side, and one of 5500 needs Legal, whose long side of 14 inches is 1008
  // points.
  const struct {
    int width;
    const char *paper, *driver_paper, *sheet, *size;
  } cases[] = {{500, "na_letter_8.5x11in", "Letter", "612.000000 792.000000", "0.952380952"},
               {4500, "na_letter_8.5x11in", "Letter", "792.000000 612.000000", "0.952380952"},
               {5500, "na_legal_8.5x14in", "Legal", "1008.000000 612.000000", "0.962962962"}};
  const TestPrinter printer;
  properties.file = "";
  properties.printer = "Oficina";
  for (const auto& [width, paper, driver_paper, sheet, size] : cases) {
    // The column is 500 wide, so this makes the report exactly `width` wide.
    report.object("n").set_x(width - 500);
    // The width also serves as the number of copies, which differs in each case and so can't be
    // left over from the one before.
    properties.copies = width;
    ASSERT_EQ(printed(), "");
    EXPECT_EQ(printer.paper, paper);
    EXPECT_EQ(printer.driver_paper, driver_paper);
    EXPECT_EQ(printer.copies, width);
    EXPECT_TRUE(printer.pdf.contains(sheet)) << sheet;
    EXPECT_TRUE(drawn_on(printer.pdf).contains(size)) << size;
  }
}

TEST_F(Printing, grey_letters_are_black_where_a_printer_would_make_them_of_dots) {
  // Each part of this grey is 128 of 255, which a PDF writes as 0.50196.
  report.object("n").set_colour(0x808080);
  properties.file = "";
  for (const bool lacks_colours : {false, true}) {
    TestPrinter printer;
    printer.lacks_colours = lacks_colours;
    properties.printer = "Oficina";
    ASSERT_EQ(printed(), "");
    // Exactly one of the two has to be true: the grey is in the page, or the printer lacks
    // colours.
    EXPECT_NE(drawn_on(printer.pdf).contains("0.50196"), lacks_colours);
  }
}

TEST_F(Printing, a_printer_that_prints_nothing_says_why) {
  const struct {
    const char* name;
    // Points to the flag of TestPrinter that causes the trouble. It is null for Bodega, whose
    // trouble is that no such printer is found.
    bool TestPrinter::*trouble;
    const char* told;
  } cases[] = {
      {"Bodega", nullptr, "No se encuentra la impresora Bodega. Elija otra."},
      {"Oficina", &TestPrinter::is_off,
       "La impresora Oficina no responde. Revise que esté encendida y conectada, o elija otra."},
      {"Oficina", &TestPrinter::is_paused, "La impresora Oficina está en pausa. Reanúdela o elija otra."},
      {"Oficina", &TestPrinter::lacks_legal,
       "La impresora Oficina no tiene papel de 8.5 × 14 pulgadas. Elija otra."},
      {"Oficina", &TestPrinter::refuses, "La impresora Oficina no aceptó el documento:"}};
  // The report becomes 5500 wide and needs Legal paper; on Letter, the case of the missing paper
  // would print without complaint.
  report.object("n").set_x(5000);
  properties.file = "";
  for (const auto& [name, trouble, told] : cases) {
    TestPrinter printer;
    if (trouble) printer.*trouble = true;
    properties.printer = name;
    // Only the first line is compared, because details may follow it.
    EXPECT_EQ(printed().section("\r\n", 0, 0), told);
    EXPECT_TRUE(printer.pdf.isEmpty());
  }
}

TEST_F(Printing, what_cannot_be_printed_is_told) {
  properties.range = "x";
  EXPECT_EQ(printed(), "El rango de páginas no es válido: x");
  // This range can be read, but the report has only six pages, so the message differs from the one
  // above.
  properties.range = "70-80";
  EXPECT_EQ(printed(), "El reporte no tiene páginas en el rango que se pidió.");
  properties.range = "";
  properties.file = folder.filePath("no/existe/libro.pdf");
  EXPECT_TRUE(printed().startsWith("No se pudo escribir el archivo " + properties.file.text()));
}

TEST_F(Printing, a_full_disk_leaves_the_former_file_whole) {
  // The first printing makes the file that the failed one has to leave as it is.
  ASSERT_EQ(printed(), "");
  const QByteArray former = written();

  rlimit room;
  getrlimit(RLIMIT_FSIZE, &room);
  // Only the soft limit is lowered. The hard one stays, because a process without privileges
  // couldn't raise it again afterwards.
  const rlimit hardly_any{2048, room.rlim_max};
  // A write past the limit sends SIGXFSZ, which would end the test program. When it is ignored,
  // the write fails with an error, much as on a full disk.
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &hardly_any);
  const QString fault = printed();
  // The limit holds for the whole process, so it is lifted before anything else is written, and
  // before the checks.
  setrlimit(RLIMIT_FSIZE, &room);
  std::signal(SIGXFSZ, handler);

  EXPECT_TRUE(fault.startsWith("No se pudo escribir")) << qPrintable(fault);
  EXPECT_EQ(written(), former);
  // A single file means that the failed printing left no half-written one beside it.
  EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files).size(), 1);
}

}  // namespace
