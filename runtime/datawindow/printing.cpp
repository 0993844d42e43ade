// Prints reports.
#include "runtime/datawindow/printing.h"

#include <QPdfWriter>
#include <QPrinter>
#include <algorithm>

#include "runtime/datawindow/pages.h"
#include "runtime/datawindow/painting/paper.h"
#include "runtime/files/files.h"

namespace {

// Every size in points is a whole number of these dots, so that texts need no fractions in the file.
constexpr int pdf_dots_per_inch = 720;

// The pages that the properties ask for.
std::optional<std::vector<int>> chosen_pages(const PrintProperties& properties, int count) {
  auto pages = pages_in_range(properties.range, count);
  if (!pages || properties.include == PrintProperties::Include::All) return pages;
  const int left_out = properties.include == PrintProperties::Include::Even ? 1 : 0;
  std::erase_if(*pages, [&](int page) { return page % 2 == left_out; });
  return pages;
}

bool draw_sheets(QPagedPaintDevice& device, double dots_per_inch, Pages& pages,
                 const std::vector<int>& numbers) {
  QPainter painter;
  if (!painter.begin(&device)) return false;
  const Scale scale = Scale::of(dots_per_inch);
  bool is_first = true;
  for (const int page : numbers) {
    for (int sheet = 0; sheet < pages.sheets(); ++sheet) {
      if (!std::exchange(is_first, false) && !device.newPage()) return false;
      painter.save();
      pages.draw_sheet(painter, scale, page, sheet);
      painter.restore();
    }
  }
  return painter.end();
}

QPageLayout layout_of(const Pages& pages) {
  const bool is_legal = pages.sheet().width() > 5000;
  return {QPageSize(is_legal ? QPageSize::Legal : QPageSize::Letter),
          pages.is_landscape() ? QPageLayout::Landscape : QPageLayout::Portrait, QMarginsF()};
}

Fault write_pdf(Pages& pages, const std::vector<int>& numbers, const PrintProperties& properties) {
  return write_file(properties.file, [&](const Output& output) -> Fault {
    QPdfWriter writer(&output.device());
    writer.setResolution(pdf_dots_per_inch);
    writer.setPageLayout(layout_of(pages));
    writer.setTitle(properties.document_name.text());
    if (draw_sheets(writer, pdf_dots_per_inch, pages, numbers)) return {};
    return "No se pudo escribir el archivo " + properties.file;
  });
}

Fault send_to_printer(Pages& pages, const std::vector<int>& numbers, const PrintProperties& properties) {
  QPrinter printer(QPrinter::HighResolution);
  if (const QString name = properties.printer.text(); !name.isEmpty()) printer.setPrinterName(name);
  if (!printer.isValid() || printer.printerName().isEmpty())
    return properties.printer == "" ? "No hay ninguna impresora instalada"
                                    : "No hay una impresora instalada con ese nombre";
  printer.setFullPage(true);
  printer.setPageLayout(layout_of(pages));
  printer.setDocName(properties.document_name.text());
  printer.setCopyCount(std::max(1, properties.copies));
  printer.setCollateCopies(properties.collate);
  if (!draw_sheets(printer, printer.resolution(), pages, numbers) ||
      printer.printerState() == QPrinter::Error)
    return QString("La impresora %1 no aceptó el documento").arg(printer.printerName());
  return {};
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

Fault print(const DataStore& store, const PrintProperties& properties) {
  Pages pages(store, properties);
  const auto numbers = chosen_pages(properties, pages.count());
  if (!numbers) return "El rango de páginas no es válido: " + properties.range;
  if (numbers->empty()) return "El reporte no tiene páginas en el rango que se pidió";
  return properties.file.text().isEmpty() ? send_to_printer(pages, *numbers, properties)
                                          : write_pdf(pages, *numbers, properties);
}
