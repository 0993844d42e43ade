// Prints reports.
#include "runtime/datawindow/printing.h"

#include <QPdfWriter>
#include <algorithm>

#include "runtime/datawindow/pages.h"
#include "runtime/datawindow/painting/paper.h"
#include "runtime/datawindow/printer.h"
#include "runtime/files/files.h"

namespace {

// 10 dots per point, so that every font size is a whole number of dots, and the file needs no fractions.
constexpr int pdf_dots_per_inch = 720;

bool draw_sheets(QPdfWriter& writer, Pages& pages, const std::vector<int>& numbers, double size) {
  QPainter painter;
  if (!painter.begin(&writer)) return false;
  const QPointF middle(writer.width() / 2.0, writer.height() / 2.0);
  painter.translate(middle * (1 - size));
  painter.scale(size, size);

  const Scale scale = Scale::of(pdf_dots_per_inch);
  bool is_first = true;
  for (const int number : numbers) {
    if (!std::exchange(is_first, false) && !writer.newPage()) return false;
    painter.save();
    pages.draw_sheet(painter, scale, number);
    painter.restore();
    if (DataStore::on_passing) DataStore::on_passing(DataStore::Passing::PagePrinted);
  }
  return painter.end();
}

QPageLayout layout_of(const Pages& pages) {
  const bool is_legal = pages.sheet().width() > 5000;
  return {QPageSize(is_legal ? QPageSize::Legal : QPageSize::Letter),
          pages.is_landscape() ? QPageLayout::Landscape : QPageLayout::Portrait, QMarginsF()};
}

struct Job {
  Text title;
  Pages& pages;
  const std::vector<int>& numbers;  // of the sheets to print
  const Connection* names;          // reads names for headings, such as the company's; may be null
};

// `size` scales the pages; 1 is the size in which the report lays them out.
Fault write_pdf(const Text& file, const Job& job, double size = 1) {
  return write_file(file, [&](const Output& output) -> Fault {
    QPdfWriter writer(&output.device());
    writer.setResolution(pdf_dots_per_inch);
    writer.setPageLayout(layout_of(job.pages));
    writer.setTitle(job.title.text());
    if (!draw_sheets(writer, job.pages, job.numbers, size)) return "No se pudo escribir el archivo " + file;
    const Fault fault = job.names ? job.names->fault() : Fault();
    // Names that couldn't be read are cached as empty, and the screen would then lack them, too.
    if (fault) forget_database_results();
    return fault;
  });
}

// Returns the scale at which the pages fit a printer whose blank edge is wider than their margin.
double size_on(const Printer& printer, const QPageLayout& layout) {
  const QSizeF sheet = layout.fullRect(QPageLayout::Inch).size();
  const QSizeF room = sheet - 2 * printer.blank_edge(),
               used = sheet - 2 * QSizeF(Paper::margin, Paper::margin);
  return std::min({1.0, room.width() / used.width(), room.height() / used.height()});
}

Fault send_to_printer(const Job& job, const PrintProperties& properties) {
  const Text name = properties.printer == "" ? default_printer() : properties.printer;
  if (name == "") return "No hay ninguna impresora instalada en esta computadora.";
  const QPageLayout layout = layout_of(job.pages);
  Printer printer(name, layout);
  if (const Fault fault = printer.find()) return fault;

  if (!printer.has_colours()) job.pages.use_black_ink();
  const TemporaryFolder folder;
  const Text file = folder.file("reporte.pdf");
  if (const Fault fault = write_pdf(file, job, size_on(printer, layout))) return fault;
  return printer.print(file, job.title, std::max(1, properties.copies), properties.collate);
}

}  // namespace

std::optional<std::vector<int>> pages_in_range(const Text& range, int page_count) {
  std::vector<bool> wanted(std::size_t(page_count) + 1);
  const QString list = range.text();
  if (list.trimmed().isEmpty())
    wanted.assign(wanted.size(), true);
  else
    for (const QString& part : list.split(u',')) {
      const QStringList ends = part.split(u'-');
      bool is_first = false, is_last = false;
      const int first = ends.front().trimmed().toInt(&is_first), last = ends.back().trimmed().toInt(&is_last);
      if (!is_first || !is_last || ends.size() > 2 || first < 1 || last < first) return {};
      for (int page = first; page <= std::min(last, page_count); ++page) wanted[std::size_t(page)] = true;
    }
  std::vector<int> pages;
  for (int page = 1; page <= page_count; ++page)
    if (wanted[std::size_t(page)]) pages.push_back(page);
  return pages;
}

std::optional<std::vector<int>> chosen_pages(const PrintProperties& properties, int page_count) {
  auto pages = pages_in_range(properties.range, page_count);
  if (!pages || properties.include == PrintProperties::Include::All) return pages;
  const int left_out = properties.include == PrintProperties::Include::Even ? 1 : 0;
  std::erase_if(*pages, [&](int page) { return page % 2 == left_out; });
  return pages;
}

Fault print(const DataStore& store, const PrintProperties& properties) {
  // Headings on paper need the names of companies and branches, which are empty in the cache if a read has
  // failed. So all names are read again, in one snapshot.
  Connection* const names = store.transaction();
  std::optional<Connection::Snapshot> one_moment;
  if (names) one_moment.emplace(*names);
  forget_database_results();

  Pages pages(store, properties);
  const auto numbers = chosen_pages(properties, pages.sheet_count());
  if (!numbers) return "El rango de páginas no es válido: " + properties.range;
  if (numbers->empty()) return no_chosen_page;
  const Job job{properties.document_name, pages, *numbers, names};
  return properties.file == "" ? send_to_printer(job, properties) : write_pdf(properties.file, job);
}
