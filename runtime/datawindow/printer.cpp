// Asks CUPS about printers, and hands documents over to it.
#include "runtime/datawindow/printer.h"

#include <algorithm>

#include "runtime/files/settings.h"

namespace {

constexpr int per_inch = 2540;  // CUPS measures paper in hundredths of a millimetre
constexpr int patience = 4000;  // milliseconds to connect; even a slow printer accepts a connection at once

http_t* connect_to_server() {
  return httpConnect2(cupsServer(), ippPort(), nullptr, AF_UNSPEC, cupsEncryption(), 1, patience, nullptr);
}

}  // namespace

Text default_printer() {
  if (const Text chosen = user_value("Impresión", "impresora").value_or(""); chosen != "") return chosen;
  const std::unique_ptr<http_t, decltype(&httpClose)> server(connect_to_server(), &httpClose);
  cups_dest_t* queues = nullptr;
  const int count = server ? cupsGetDests2(server.get(), &queues) : 0;
  const cups_dest_t* const of_system = cupsGetDest(nullptr, nullptr, count, queues);
  const Text name = of_system ? of_system->name : count > 0 ? queues->name : "";
  cupsFreeDests(count, queues);
  return name;
}

Fault set_default_printer(const Text& name) { return set_user_value("Impresión", "impresora", name); }

Fault refusal_by(const Text& printer) {
  if (cupsLastError() <= IPP_STATUS_OK_EVENTS_COMPLETE) return {};
  return "La impresora " + printer + " no aceptó el documento:\r\n" +
         QString::fromUtf8(cupsLastErrorString());
}

// Whether a network printer responds. Without this check, CUPS would try for minutes to reach one that is
// switched off. Permanent queues of CUPS need no check: they accept a document and print it as soon as they
// can.
bool Printer::answers() const {
  if (!option("printer-uri-supported").isEmpty() && option("printer-is-temporary") != "true") return true;
  const std::unique_ptr<http_t, Free> printer(
      cupsConnectDest(queue_.get(), CUPS_DEST_FLAGS_DEVICE, patience, nullptr, nullptr, 0, nullptr, nullptr));
  return printer && httpGetFd(printer.get()) >= 0;
}

Fault Printer::find() {
  const Text no_answer =
      "La impresora " + name_ + " no responde. Revise que esté encendida y conectada, o elija otra.";
  server_.reset(connect_to_server());
  if (!server_) return no_answer;
  // The name may end with a preset, as in "printer/preset".
  const QByteArray queue = name_.text().section(u'/', 0, 0).toUtf8(),
                   preset = name_.text().section(u'/', 1).toUtf8();
  queue_.reset(cupsGetNamedDest(server_.get(), queue, preset.isEmpty() ? nullptr : preset.constData()));
  if (!queue_) return "No se encuentra la impresora " + name_ + ". Elija otra.";
  if (!answers()) return no_answer;
  if (option("printer-state") == "5")
    return "La impresora " + name_ + " está en pausa. Reanúdela o elija otra.";

  const std::unique_ptr<cups_dinfo_t, Free> abilities(cupsCopyDestInfo(server_.get(), queue_.get()));
  if (!abilities) return no_answer;
  const QSizeF inches = sheet_.pageSize().size(QPageSize::Inch);
  const bool has_paper =
      cupsGetDestMediaBySize(server_.get(), queue_.get(), abilities.get(), qRound(inches.width() * per_inch),
                             qRound(inches.height() * per_inch), 0, &paper_);
  // A queue without a driver lists no paper sizes and accepts all.
  const int papers = cupsGetDestMediaCount(server_.get(), queue_.get(), abilities.get(), 0);
  if (has_paper || papers == 0) return {};
  return QString("La impresora %1 no tiene papel de %2 × %3 pulgadas. Elija otra.")
      .arg(name_.text())
      .arg(inches.width())
      .arg(inches.height());
}

QSizeF Printer::blank_edge() const {
  const QSizeF edge(std::max(paper_.left, paper_.right), std::max(paper_.top, paper_.bottom));
  return (sheet_.orientation() == QPageLayout::Landscape ? edge.transposed() : edge) / per_inch;
}

bool Printer::has_colours() const { return option("print-color-mode") != "monochrome"; }

Fault Printer::print(const Text& pdf, const Text& title, int copies, bool collate) {
  const auto set = [this](const char* option, const QByteArray& value) {
    queue_->num_options = cupsAddOption(option, value.constData(), queue_->num_options, &queue_->options);
  };
  const QByteArray paper = paper_.media, driver_paper = sheet_.pageSize().key().toUtf8();
  set("media", paper.isEmpty() ? driver_paper : paper);
  // If the queue stores a default paper as PageSize, it would override `media`. So PageSize is set, too.
  if (!option("PageSize").isEmpty()) set("PageSize", driver_paper);
  set("copies", QByteArray::number(copies));
  set("Collate", collate ? "True" : "False");
  cupsPrintFile2(server_.get(), queue_->name, pdf.text().toUtf8().constData(),
                 title.text().toUtf8().constData(), queue_->num_options, queue_->options);
  return refusal_by(name_);
}
