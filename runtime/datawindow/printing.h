// Sends a report to a printer or into a PDF file, by the print properties that the DataWindow keeps.
#pragma once

#include "runtime/datawindow/store.h"

struct PrintProperties {
  Text printer;  // empty = the system's default
  Text document_name;
  int scale = 100;
  enum class Orientation { Printer, Landscape, Upright } orientation = Orientation::Printer;
  Text range;  // "1-3,5"; empty = all pages
  enum class Include { All, Even, Odd } include = Include::All;
  int copies = 0;  // 0 = never set
  bool collate = true;
  Text file;  // empty = to the printer; else a PDF under exactly this name

  // Pages, copies and file are chosen for one print: the next one is whole, and replaces no other's PDF.
  void begin_anew() {
    range = file = "";
    include = Include::All;
    copies = 0;
  }
};

// The pages of "1-3,5", in order; nothing when the text is no such list.
std::optional<std::vector<int>> pages_in_range(const Text& range, int page_count);

// Those that the properties ask for, also by being even or odd.
std::optional<std::vector<int>> chosen_pages(const PrintProperties& properties, int page_count);
inline constexpr const char* no_chosen_page = "El reporte no tiene páginas en el rango que se pidió.";

Fault print(const DataStore& store, const PrintProperties& properties);
