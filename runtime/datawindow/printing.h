// Sends a report to a printer or into a PDF file, by the print properties that the DataWindow keeps.
#pragma once

#include "runtime/datawindow/store.h"

struct PrintProperties {
  Text printer;  // empty = default_printer()
  Text document_name;
  int scale = 100;
  enum class Orientation { Printer, Landscape, Upright } orientation = Orientation::Printer;
  Text range;  // "1-3,5", where each sheet of paper is a page; empty = all
  enum class Include { All, Even, Odd } include = Include::All;
  int copies = 0;  // 0 = never set
  bool collate = true;
  Text file;  // empty = to the printer; else a PDF under exactly this name

  // Resets what the user chooses for one print only. Otherwise the next print might lack pages, or overwrite
  // the last PDF.
  void begin_anew() {
    range = file = "";
    include = Include::All;
    copies = 0;
  }
};

// Returns the pages of a list such as "1-3,5" in ascending order; nothing if the text isn't such a list.
std::optional<std::vector<int>> pages_in_range(const Text& range, int page_count);

// Returns the pages that `range` and `include` select.
std::optional<std::vector<int>> chosen_pages(const PrintProperties& properties, int page_count);
inline constexpr const char* no_chosen_page = "El reporte no tiene páginas en el rango que se pidió.";

Fault print(const DataStore& store, const PrintProperties& properties);
