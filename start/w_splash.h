// Shows the program's picture for six seconds, above all other windows.
#pragma once

#include "runtime/window/controls.h"

class w_splash : public Window {
  Q_OBJECT

 public:
  w_splash() : Window(Kind::Response, "", 1326, 1428, Centred) {}

 public slots:
  void on_open() override { set_timer(1); }
  void on_timer() override;

 private:
  Picture p_1{*this, "p_1", "Splashv2.JPG", {0, 0, 1298, 1404}};
  int il_tiempo = 0;
};
