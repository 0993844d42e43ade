// The printers of this computer: which one reports begin with, and how one takes a PDF.
#pragma once

#include <cups/cups.h>

#include <QPageLayout>
#include <memory>

#include "runtime/values/fault.h"

// The user's choice, else the system's default, else the first; "" when there is none.
Text default_printer();
Fault set_default_printer(const Text& name);

// What the printer said to the document that was sent last; nothing when it took it.
Fault refusal_by(const Text& printer);

class Printer {
 public:
  Printer(const Text& name, const QPageLayout& sheet) : name_(name), sheet_(sheet) {}

  // First of all: why it can't print on such a sheet now.
  Fault find();
  // In inches, at the sides and above and below: the edge that stays blank. The wider one counts for both,
  // since each printer turns a sheet that lies across its own way.
  QSizeF blank_edge() const;
  bool has_colours() const;
  Fault print(const Text& pdf, const Text& title, int copies, bool collate);

 private:
  struct Free {
    void operator()(http_t* server) const { httpClose(server); }
    void operator()(cups_dest_t* queue) const { cupsFreeDests(1, queue); }
    void operator()(cups_dinfo_t* abilities) const { cupsFreeDestInfo(abilities); }
  };
  QByteArray option(const char* name) const {
    return cupsGetOption(name, queue_->num_options, queue_->options);
  }
  bool answers() const;

  Text name_;
  QPageLayout sheet_;
  std::unique_ptr<http_t, Free> server_;
  std::unique_ptr<cups_dest_t, Free> queue_;
  cups_size_t paper_{};  // as the printer calls it, with its edges
};
