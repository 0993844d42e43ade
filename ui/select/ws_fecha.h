// Lets the user choose a day from a calendar. The window is opened with its title and the day shown at first,
// such as "Fecha de inicio;03/05/2024", and returns the chosen day, such as "04/05/2024". An optional third
// part is the latest day that a date typed without its year can mean. `Message::number` is 1 if the user has
// typed the date without its year.
#pragma once

#include "runtime/window/controls.h"

class ws_fecha : public Window {
  Q_OBJECT

 public:
  ws_fecha();

 public slots:
  void on_open() override;
  void mc_1_doubleclicked() { pb_1_clicked(); }
  void pb_1_clicked() {
    Message respuesta = Value(mc_1.date());
    respuesta.number = mc_1.lacks_year() ? 1 : 0;
    close_with(respuesta);
  }
  void pb_cerrar_clicked() { close_window(); }

 private:
  MonthCalendar mc_1{*this, "mc_1", {32, 28, 1064, 688}};
  PictureButton pb_1{*this, "pb_1", "Accept.jpg", "Aceptar", {735, 736, 174, 152}};
  PictureButton pb_cerrar{*this, "pb_cerrar", "Cancel.jpg", "Cancelar", {922, 736, 174, 152}};
};
