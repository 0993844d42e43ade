// Benchmark for reports: the journal book of a month with 100,000 lines, on the screen and as a PDF.
#include "runtime/datawindow/pages.h"

#include <QImage>
#include <QPdfWriter>
#include <QTemporaryDir>

#include "bench/bare_fetch.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "runtime/drawing/fonts.h"
#include "tests/support/drawn_texts.h"

namespace {

// Compares the journal book with bare counterparts: retrieving it and drawing page 1 into an image
// with a plain fetch of the same query, and printing it to PDF with bare drawing of the same
// texts. Both measurements share one DataStore: the first fills it, and the second prints the rows
// it left there. Each keeps the fastest run of either side and holds their ratio against a limit.
void draw_first_page(const DataStore& book) {
  Pages pages(book);
  const Scale scale;
  QImage screen(scale.across(pages.size().width()), scale.down(pages.size().height()), QImage::Format_RGB32);
  screen.fill(Qt::white);
  QPainter painter(&screen);
  pages.draw(painter, scale, 1);
}

void measure_first_page(DataStore& book, const QString& database, const Text& month) {
  BareFetch bare(database);
  QString rows = book.definition().select;
  // The bare fetch gets plain SQL text, so the arguments become literals: the same month and 1
  // that book.retrieve() gets below.
  rows.replace(":ARG_PERIODO", "'" + month.text() + "'").replace(":ARG_FOLIO", "1");
  double ours = 1e9, beside = 1e9;
  for (int run = 0; run < 5; ++run) {
    // Both sides take turns, so that a slow phase of the machine doesn't hit only one of them.
    beside = std::min(beside, milliseconds([&] { bare.fetch(rows.toUtf8()); }, 1));
    ours = std::min(ours, milliseconds(
                              [&] {
                                if (book.retrieve(month, 1) < 0) std::exit(1);
                                draw_first_page(book);
                              },
                              1));
  }
  std::printf("%d lines on %d pages\n", book.row_count(), Pages(book).count());
  print_ratio("journal book of 100,000 lines, from the command to the first page", ours, beside, 1.5);
  print_time("laying out its pages", milliseconds([&] { Pages pages(book); }), 150);
}

// Draws the texts of every page with a bare QPainter.
void draw_texts(const std::vector<std::vector<DrawnText>>& pages, const QString& file) {
  QPdfWriter writer(file);
  writer.setPageSize(QPageSize(QPageSize::Letter));
  writer.setPageMargins({});
  writer.setResolution(720);
  QPainter painter(&writer);
  for (const std::vector<DrawnText>& page : pages) {
    // A QPdfWriter already starts on its first page, so a new page here would leave a blank one in
    // front.
    if (&page != &pages.front()) writer.newPage();
    for (const DrawnText& text : page) {
      painter.setFont(text.font);
      painter.drawText(text.base, text.text);
    }
  }
}

void measure_pdf(const DataStore& book) {
  Pages pages(book);
  std::vector<std::vector<DrawnText>> texts;
  for (int page = 1; page <= pages.count(); ++page) {
    // Letter paper at 720 dots per inch: 8.5 x 720 = 6120 and 11 x 720 = 7920. The writer in
    // draw_texts() has the same resolution and no margins, so the recorded positions fit there
    // unchanged.
    DrawnTexts surface({6120, 7920});
    QPainter painter(&surface);
    pages.draw(painter, Scale::of(720), page);
    texts.push_back(surface.all());
  }

  const QTemporaryDir folder;
  PrintProperties properties;
  properties.file = folder.filePath("book.pdf");
  Fault fault;
  double ours = 1e9, beside = 1e9;
  for (int run = 0; run < 3; ++run) {
    beside = std::min(beside, milliseconds([&] { draw_texts(texts, folder.filePath("bare.pdf")); }, 1));
    ours = std::min(ours, milliseconds([&] { fault = print(book, properties); }, 1));
  }
  if (fault) std::puts(qUtf8Printable(fault.text().text()));
  print_ratio("the same book, all pages to PDF", ours, beside, 1.3);
}

}  // namespace

void measure_pages(const QString& database) {
  load_fonts();
  Connection bd;
  // Returning here holds no measure, so main() ends the program with an error.
  if (!bd.open(database, "sysdba", "")) return;
  Text month;
  bd.select("SELECT id_periodo_mensual FROM periodos_mensuales WHERE mes = :mes", QDate(2024, 5, 1))
      .into(month);
  DataStore book("dwr_libro_diario");
  book.set_transaction(bd);
  measure_first_page(book, database, month);
  measure_pdf(book);
}
