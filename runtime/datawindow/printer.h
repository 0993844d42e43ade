// The printers of this computer: finds the default one, and sends a PDF to a printer.
#pragma once

#include <cups/cups.h>

#include <QPageLayout>
#include <memory>

#include "runtime/values/fault.h"

// Returns the user's choice, else the system's default, else the first one; "" if there is none.
Text default_printer();
Fault set_default_printer(const Text& name);

// Returns why the printer refused the last document; nothing if it accepted it.
Fault refusal_by(const Text& printer);

class Printer {
 public:
  Printer(const Text& name, const QPageLayout& sheet) : name_(name), sheet_(sheet) {}

  // Call this first. Returns why the printer can't print on this paper now, or nothing.
  Fault find();
  // Returns the edge that stays blank, in inches: at the sides, and above and below. Of opposite edges the
  // wider one counts, because some printers turn a landscape sheet to the left and some to the right.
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
  cups_size_t paper_{};  // the printer's name for the paper, and its blank edges
};
