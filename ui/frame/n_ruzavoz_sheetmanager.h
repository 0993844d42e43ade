// Opens and counts the frame's sheets. It also registers the classes of sheets that the menu offers below the
// item m_new, each with the name shown there.
#pragma once

#include <vector>

#include "runtime/window/frame.h"

class w_ruzavoz_basesheet;

class n_ruzavoz_sheetmanager {
 public:
  explicit n_ruzavoz_sheetmanager(Frame& marco) : marco_(marco) {}

  int of_opensheet(const Name& as_sheetname, const Message& mensaje = {}) {
    return marco_.open_sheet(as_sheetname, mensaje);
  }
  int of_openallsheets();  // opens one sheet of each registered class; returns 1, or the last error
  int of_sheetcount() const { return int(marco_.sheets().size()); }
  int of_classcount(const w_ruzavoz_basesheet& aw_sheet) const;  // counts the open sheets of the same class
  int of_sheetisclosing(const Sheet& aw_sheet) const;            // counts the other open sheets

  int of_registersheets(const std::vector<Text>& as_sheets, const std::vector<Text>& as_displays);
  int of_registersheet(const Text& as_sheet, const Text& as_display);  // -1 if registered already
  int of_unregistersheet(const Name& as_sheet);

  // Frees all items below m_new for other classes. The tag of a free item begins with "<".
  int of_resetmenu();
  int of_addtomenu(const Text& as_sheet, const Text& as_display);
  int of_adjustmenu(Menu& am_menu) const;  // copies the frame's items below m_new to this menu

 private:
  struct Clase {
    Name clase;
    Text nombre;
  };
  Frame& marco_;
  std::vector<Clase> clases_;
};
