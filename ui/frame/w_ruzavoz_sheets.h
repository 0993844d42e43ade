// Empty sheets from which new ones can be derived: three lists without a definition, one below the other.
#pragma once

#include "runtime/window/datawindow.h"
#include "ui/frame/w_ruzavoz_basesheet.h"

class w_ruzavoz_sheet1 : public w_ruzavoz_basesheet {
  Q_OBJECT

 public:
  w_ruzavoz_sheet1() : w_ruzavoz_sheet1("Untitled for Sheet 1", 2830, 1820) {}

 protected:
  w_ruzavoz_sheet1(const Text& titulo, int ancho, int alto) : w_ruzavoz_basesheet(titulo, ancho, alto) {}

  DataWindow dw_1{*this, "dw_1", "", {5, 4, 2862, 436}};
  DataWindow dw_2{*this, "dw_2", "", {5, 448, 2862, 644}};
  DataWindow dw_3{*this, "dw_3", "", {5, 1100, 2862, 436}};
};

class w_ruzavoz_sheet2 : public w_ruzavoz_sheet1 {
  Q_OBJECT

 public:
  w_ruzavoz_sheet2() : w_ruzavoz_sheet1("Untitled for Sheet 2", 2926, 1732) {}
};

class w_ruzavoz_sheet3 : public w_ruzavoz_sheet1 {
  Q_OBJECT

 public:
  w_ruzavoz_sheet3() : w_ruzavoz_sheet1("Untitled for Sheet 3", 2926, 1732) {}
};
