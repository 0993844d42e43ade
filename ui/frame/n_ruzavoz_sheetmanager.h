// Opens the frame's sheets, and labels the items below "Nuevo" with the classes of sheets that they stand
// for.
#pragma once

#include <vector>

#include "runtime/window/frame.h"

class n_ruzavoz_sheetmanager {
 public:
  explicit n_ruzavoz_sheetmanager(Frame& marco) : marco_(marco) {}

  int of_opensheet(const Name& as_sheetname, const Message& mensaje = {}) {
    return marco_.open_sheet(as_sheetname, mensaje);
  }

  int of_registersheets(const std::vector<Text>& as_sheets, const std::vector<Text>& as_displays);

  // An item below "Nuevo" is free while its tag begins with "<".
  int of_resetmenu();
  int of_addtomenu(const Text& as_sheet, const Text& as_display);
  int of_adjustmenu(Menu& am_menu) const;  // another menu shows the same

 private:
  Frame& marco_;
};
